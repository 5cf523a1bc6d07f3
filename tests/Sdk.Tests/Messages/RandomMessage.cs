/*
 * Builds test messages by reflection, with each choice drawn from one seeded Random. Fill creates
 * a message and gives most of its properties a value from Value, which goes by the property's type
 * and calls Fill again for a nested message. The draws depend on every draw before them, so a
 * message can be repeated only by making the same calls in the same order from the same seed.
 */
using System.Collections;
using System.Reflection;
using Tavu;

namespace Sdk.Tests.Messages;

/// <summary>Fills messages at random, mostly with the values at which encodings change.</summary>
internal sealed class RandomMessage(int seed)
{
    /// <summary>
    /// A varint holds seven bits a byte, so 127/128 and 16383/16384 lie on either side of a step to
    /// one more byte.
    /// </summary>
    private static readonly long[] integers =
        [0, 1, -1, 127, 128, 16383, 16384, int.MaxValue, int.MinValue, uint.MaxValue, long.MaxValue, long.MinValue];

    private static readonly double[] doubles = [0, 1.5, -0.25, double.MaxValue, double.NegativeInfinity, double.Epsilon];

    /// <summary>
    /// The lengths straddle the one-byte limit of a length prefix: 127 of 'y' still fit, while 43
    /// of '界' are 43 × 3 = 129 bytes in UTF-8 and need two.
    /// </summary>
    private static readonly string[] texts =
        ["", "a", "über", "群聊 🎲", "2026-12-26T09:30:00Z", new('x', 42), new('界', 43), new('y', 127), new('z', 2000)];

    private readonly Random random = new(seed);

    public object Fill(Type type)
    {
        object message = Activator.CreateInstance(type)!;
        foreach (PropertyInfo property in type.GetProperties())
        {
            // One property in four keeps what the constructor gave it, so unset fields are covered
            // too.
            if (random.Next(4) != 0)
            {
                property.SetValue(message, Value(property.PropertyType));
            }
        }

        return message;
    }

    private object Value(Type type)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type.IsEnum)
        {
            return Enum.ToObject(type, (int)Pick(integers));
        }

        // Must come before the general array case, which would also match byte[].
        if (type == typeof(byte[]))
        {
            byte[] bytes = new byte[random.Next(200)];
            random.NextBytes(bytes);
            return bytes;
        }

        if (type.IsArray)
        {
            var array = Array.CreateInstance(type.GetElementType()!, random.Next(4));
            for (int i = 0; i < array.Length; i++)
            {
                array.SetValue(Value(type.GetElementType()!), i);
            }

            return array;
        }

        if (type.IsGenericType)
        {
            var map = (IDictionary)Activator.CreateInstance(type)!;
            for (int i = random.Next(4); i > 0; i--)
            {
                // The indexer replaces on a repeated key, where Add would throw, so a map may end
                // up smaller than the number drawn.
                map[Value(type.GetGenericArguments()[0])] = Value(type.GetGenericArguments()[1]);
            }

            return map;
        }

        return Type.GetTypeCode(type) switch
        {
            TypeCode.Int32 => (int)Pick(integers),
            TypeCode.Int64 => Pick(integers),
            TypeCode.UInt32 => (uint)Pick(integers),
            TypeCode.UInt64 => (ulong)Pick(integers),
            TypeCode.Boolean => random.Next(2) == 0,
            TypeCode.Double => Pick(doubles),
            TypeCode.String => Pick(texts),
            _ when typeof(IMessage).IsAssignableFrom(type) => Fill(type),
            _ => throw new NotSupportedException(type.FullName),
        };
    }

    private T Pick<T>(T[] values) => values[random.Next(values.Length)];
}
