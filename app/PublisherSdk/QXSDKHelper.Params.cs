public partial class QXSDKHelper
{
    private const string NoBuilder = "Builder() comes first.";

    /// <summary>Builds a string dictionary. One chain of calls must end before the next begins, as with the other builders.</summary>
    public class QXParam
    {
        private static readonly QXParam param = new();
        private Dictionary<string, string>? paramsDic;

        public static QXParam Builder()
        {
            param.paramsDic = [];
            return param;
        }

        /// <exception cref="ArgumentException">The key is there already.</exception>
        public QXParam put(string key, string value)
        {
            (paramsDic ?? throw new InvalidOperationException(NoBuilder)).Add(key, value);
            return this;
        }

        public Dictionary<string, string>? toDictionary() => paramsDic;
    }

    /// <summary>Builds the text of a JSON object whose values are all texts.</summary>
    public class QXJsonParam
    {
        private static readonly QXJsonParam param = new();
        private OrderedDictionary<string, string?>? json;

        public static QXJsonParam Builder()
        {
            param.json = [];
            return param;
        }

        /// <summary>A key that is there already gets the new value; without a key the member is named by a new GUID.</summary>
        public QXJsonParam put(string? key, string? value)
        {
            (json ?? throw new InvalidOperationException(NoBuilder))[string.IsNullOrEmpty(key) ? Guid.NewGuid().ToString() : key] = value;
            return this;
        }

        public QXJsonParam put(string? key, int value) => put(key, JsonText.Number(value));

        public string toJson() => JsonText.Object(json ?? throw new InvalidOperationException(NoBuilder));
    }

    /// <summary>Builds the text of a JSON array of texts; without items it is empty.</summary>
    public class QXArrayParam
    {
        private static readonly QXArrayParam param = new();
        private List<string?>? list;

        public static QXArrayParam Builder()
        {
            param.list = [];
            return param;
        }

        public QXArrayParam put(string? value)
        {
            (list ?? throw new InvalidOperationException(NoBuilder)).Add(value);
            return this;
        }

        public string toJson()
        {
            List<string?> items = list ?? throw new InvalidOperationException(NoBuilder);
            return items.Count == 0 ? "" : $"[{string.Join(",", items.Select(JsonText.Item))}]";
        }
    }
}
