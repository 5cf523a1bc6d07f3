/*
 * Checks a message that isn't an IValidator, after SchemaValidation has confirmed its class.
 */
namespace zorv.codec;

public delegate bool Validater(object obj);
