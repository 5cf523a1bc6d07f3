using System.Collections.Immutable;
using System.Text;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Text;
using Tavu.Generator.Code;
using Tavu.Generator.Schema;

namespace Tavu.Generator;

/// <summary>Makes the messages, serializers, stubs and the codec's registrations from the .proto files.</summary>
[Generator]
public sealed class SchemaGenerator : IIncrementalGenerator
{
    private const string PathMetadata = "build_metadata.AdditionalFiles.SchemaPath";

    private static readonly DiagnosticDescriptor schemaFault = new(
        "TAVU001", "Fault in the message schema", "{0}", "Schema", DiagnosticSeverity.Error, isEnabledByDefault: true);

    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        IncrementalValueProvider<ImmutableArray<Source>> sources = context.AdditionalTextsProvider
            .Combine(context.AnalyzerConfigOptionsProvider)
            .Select((pair, cancel) => new Source(
                pair.Right.GetOptions(pair.Left).TryGetValue(PathMetadata, out string? path) ? path.Replace('\\', '/') : "",
                pair.Left.Path,
                pair.Left.GetText(cancel)?.ToString() ?? ""))
            .Where(source => source.SchemaPath.Length > 0)
            .Collect();
        context.RegisterSourceOutput(sources, (output, all) => Generate(output, [.. all]));
    }

    private static void Generate(SourceProductionContext output, IReadOnlyList<Source> sources)
    {
        var reader = new SchemaReader();
        IReadOnlyList<SchemaFile> files = reader.Read(sources.Select(source =>
            new KeyValuePair<string, string>(source.SchemaPath, source.Text)));
        foreach (SchemaError error in reader.Errors)
        {
            output.ReportDiagnostic(Diagnostic.Create(schemaFault, Locate(error, sources), error.Message));
        }

        if (reader.Errors.Count > 0)
        {
            return;
        }

        foreach (SchemaFile file in files)
        {
            output.AddSource($"{file.Path.Replace('/', '.')}.cs", SourceText.From(FileCode.Write(file), Encoding.UTF8));
        }

        output.AddSource("MessageCodec.cs", SourceText.From(RegistrationCode.Write(files), Encoding.UTF8));
    }

    private static Location Locate(SchemaError error, IEnumerable<Source> sources)
    {
        var place = new LinePosition(Math.Max(0, error.Line - 1), Math.Max(0, error.Column - 1));
        string file = sources.FirstOrDefault(source => source.SchemaPath == error.Path)?.FilePath ?? error.Path;
        return Location.Create(file, default, new LinePositionSpan(place, place));
    }

    private sealed record Source(string SchemaPath, string FilePath, string Text);
}
