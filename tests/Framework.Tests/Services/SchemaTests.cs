/*
 * Checks how CodegenProtoSchemaBuild turns an enumeration of message ids into schemas inside a
 * ProtoSchemaGroup, and how the group keeps ids and types unique. A well-formed member is the
 * letter E followed by a class name in the message namespace, and its value is the id, so EPing =
 * 3 registers Ping under 3. The faulty enumerations break different steps of that path and are
 * told apart by the error message. Hand-made ProtobufNetSchema objects test the group without the
 * builder.
 */
using System.Reflection;
using Framework.Tests.Core;
using Framework.Tests.Services.Messages;
using zorv.codec;

namespace Framework.Tests.Services;

public class SchemaTests
{
    private const string Package = "Framework.Tests.Services.Messages";

    [Fact]
    public void GeneratedMessagesGetTheirIdsFromAnEnumeration()
    {
        var group = new ProtoSchemaGroup();
        CodegenProtoSchemaBuild.CodegenSchemaBuild(group, Package, typeof(Ids));
        IProtoSchema schema = group.GetProtoSchema(3)!;
        Assert.Same(schema, group.GetProtoSchema(typeof(Ping)));
        Assert.Equal([9], schema.Serialize(new Ping { Number = 9 }));
        Assert.Equal(1, schema.Serialize(new Ping { Number = 9 }, new MemoryStream()));
        Assert.Equal(9, ((Ping)schema.Deserialize([9])).Number);
        // Null bytes give a message with its default values instead of an exception.
        Assert.Equal(0, ((Ping)schema.Deserialize((byte[])null!)).Number);

        Assert.True(schema.Validate(new Ping { Number = 1 }));
        Assert.False(schema.Validate(new Ping()));
        // The same number passed for Ping, so here it is the type that is refused.
        Assert.False(schema.Validate(new LoudPing { Number = 1 }));
        Assert.False(schema.Validate(null));
        Assert.False(new ProtobufNetSchema(1, typeof(Move), _ => false).Validate(new Move()));
    }

    [Theory]
    [InlineData(typeof(int), "param error")]
    [InlineData(typeof(Nameless), "enum id format error Framework.Tests.Services.SchemaTests+Nameless.Ping")]
    [InlineData(typeof(Zero), "param error")]
    [InlineData(typeof(Ghost), "proto missing type define: Ghost")]
    [InlineData(typeof(Faulty), "proto missing deserialize method: Broken")]
    public void AFaultyEnumerationIsRefused(Type ids, string message) =>
        Assert.Equal(
            message,
            Assert.ThrowsAny<Exception>(
                () => CodegenProtoSchemaBuild.CodegenSchemaBuild(new ProtoSchemaGroup(), Package, ids)).Message);

    [Theory]
    [InlineData(typeof(Ids))]
    [InlineData(typeof(WithMarked))]
    public void AClassWhoseAttributeCannotBeLoadedIsSkippedWithAWarning(Type ids)
    {
        // The assembly has to be loaded before the build so that the build can meet its class. Ids
        // does not name Marked and WithMarked does, yet both must end with Ping alone.
        Assembly module = DynamicModule.LoadWithMissingAttribute($"{Package}.Marked");
        var group = new ProtoSchemaGroup();
        CodegenProtoSchemaBuild.CodegenSchemaBuild(group, Package, ids);
        // Keeps the assembly reachable until the build is over.
        GC.KeepAlive(module);
        Assert.Equal(typeof(Ping), Assert.Single(group.Schemas).Clz);
        Assert.StartsWith("Warn", LogRecorder.Find($"{Package}.Marked")[0]);
    }

    [Fact]
    public void ARefusedSchemaLeavesNoTrace()
    {
        var group = new ProtoSchemaGroup();
        var move = new ProtobufNetSchema(1, typeof(Move), null);
        group.AddSchema(move);
        Assert.Throws<ArgumentException>(() => group.AddSchema(new ProtobufNetSchema(1, typeof(Moved), null)));
        Assert.Throws<ArgumentException>(() => group.AddSchema(new ProtobufNetSchema(2, typeof(Move), null)));
        // The first refusal was over the id, so its type must stay unknown; the second was over
        // the type, so id 2 must stay free.
        Assert.Equal((null, null, 1), (group.GetProtoSchema(typeof(Moved)), group.GetProtoSchema(2), group.Schemas.Count));
        // Joining a group with itself repeats id 1 and Move, which a compound refuses as a single
        // group does.
        Assert.Throws<ArgumentException>(() => new ProtoSchemaGroupCompound(group, group));
        Assert.Equal([move], new ProtoSchemaGroupCompound(group, new ProtoSchemaGroup()).GetSchemas());
        group.RemoveSchema(move);
        Assert.Null(group.GetProtoSchema(1));
    }

    private enum Ids
    {
        EPing = 3,
    }

    private enum WithMarked
    {
        EMarked = 1,
        EPing = 3,
    }

    private enum Nameless
    {
        Ping = 1,
    }

    private enum Zero
    {
        EPing = 0,
    }

    private enum Ghost
    {
        EGhost = 1,
    }

    private enum Faulty
    {
        EBroken = 1,
    }
}
