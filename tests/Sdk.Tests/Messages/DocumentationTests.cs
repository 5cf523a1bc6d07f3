/*
 * Reads the XML documentation built with three assemblies and checks that comments reach the right
 * declarations. Find selects members by their documentation name, and the tests expect either
 * exactly one entry with a given text or none.
 */
using System.Xml.Linq;
using Tavu;
using Tavu.Scheme;

namespace Sdk.Tests.Messages;

/// <summary>What an editor shows: the XML file beside each assembly.</summary>
public class DocumentationTests
{
    /// <summary>
    /// Loaded once for all tests. The three types must come from different assemblies, since a file
    /// read twice would double its members and break Assert.Single.
    /// </summary>
    private static readonly XElement[] members =
    [
        .. new[] { typeof(CallOptions), typeof(MessageCodec), typeof(TavuManager) }
            .SelectMany(type => XDocument.Load(Path.ChangeExtension(type.Assembly.Location, "xml")).Descendants("member")),
    ];

    /// <summary>
    /// The letter before the colon gives the kind: T for a type, F a field, P a property and M a
    /// method. The text is sought in the whole entry, so the description of a parameter, such as
    /// "The chat's id.", is found too.
    /// </summary>
    [Theory]
    [InlineData("T:Tavu.Scheme.HandshakeAck", "Answers the handshake.")]
    [InlineData("T:Tavu.Scheme.AdminService", "other resource. Each call takes")]
    [InlineData("T:Tavu.Scheme.Err", "a block of a hundred numbers")]
    [InlineData("F:Tavu.Scheme.Err.RankingMemberNotExists", "Outside its block")]
    [InlineData("P:Tavu.Scheme.Message.DataType", "such as \"OnChatEvent\".")]
    [InlineData("P:Tavu.Scheme.UpdateClubArgs.Icon", "Null leaves it out")]
    [InlineData("M:Tavu.Scheme.ChattingService.AckChatVer", "Marks messages as read. Await it")]
    [InlineData("M:Tavu.Scheme.ChattingService.AckChatVer", "The chat's id.")]
    [InlineData("M:Tavu.Scheme.FileService.StatFile", "file.FileService.StatFile/ and a resource id")]
    [InlineData("M:Tavu.Scheme.FileService.GetEndpointAsync", "file.FileService.GetEndpoint, without a resource id")]
    [InlineData("M:Tavu.Scheme.FileService.GetEndpointAsync", "not awaitable")]
    public void SaysWhatTheSchemaSays(string name, string text) => Assert.Contains(text, Assert.Single(Find(name)).Value);

    [Theory]
    [InlineData("P:Tavu.Scheme.HandshakeAck.Token")]
    [InlineData("T:Tavu.Scheme.GetBotArgs")]
    public void ACommentDoesNotPassOnToTheNextDeclaration(string name) => Assert.Empty(Find(name));

    /// <summary>
    /// Cuts off the parameter list, so a method is found without its signature:
    /// "M:A.B(System.String)" matches "M:A.B". Overloads would all match.
    /// </summary>
    private static IEnumerable<XElement> Find(string name) =>
        members.Where(member => member.Attribute("name")!.Value.Split('(')[0] == name);
}
