using Engine;

namespace Demo;

/// <summary>One thing to do about an answer. False ends the row.</summary>
public delegate bool ResultStep(AnswerData data);

/// <summary>What is done about the answers to one kind of request, when it has succeeded and when it has failed.</summary>
public sealed record ResultRow(ResultStep[] Ok, ResultStep[] Fail)
{
    public static ResultStep Log(string line) => Do(_ => EngineConsole.Info(line));

    public static ResultStep LogData(string label = "") => Do(data => EngineConsole.Info(label + data.Shown));

    /// <summary>Data that is no JSON object ends the row here.</summary>
    public static ResultStep LogJson(string label) => data => data.ShownAsJson is { } json && Log(label + json)(data);

    /// <summary>Logs the line for the data's "action", if there is one.</summary>
    public static ResultStep LogAction(Dictionary<string, string> lines) =>
        data => !lines.TryGetValue(data.Member("action"), out string? line) || Log(line)(data);

    public static ResultStep Do(Action<AnswerData> act) => data =>
    {
        act(data);
        return true;
    };

    /// <summary>The row that logs the data whatever the result.</summary>
    public static ResultRow Always(string label) => new([LogData(label)], [LogData(label)]);

    /// <summary>The row that says how it went, and then logs the data as JSON.</summary>
    public static ResultRow Report(string ok, string fail, string label, params ResultStep[] afterOk) =>
        new([Log(ok), LogJson(label), .. afterOk], [Log(fail), LogJson(label)]);

    public void Run(int resultCode, AnswerData data)
    {
        ResultStep[] steps = resultCode switch
        {
            QXSDKHelper.QXSDKConst.RET_OK => Ok,
            QXSDKHelper.QXSDKConst.RET_FAIL => Fail,
            _ => [],
        };
        _ = steps.All(step => step(data));
    }
}
