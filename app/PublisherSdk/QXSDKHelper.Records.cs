public partial class QXSDKHelper
{
    /// <summary>
    /// The private fields' names become the JSON keys through nameof, so renaming a field changes
    /// what the receiver reads; renaming a property doesn't.
    /// </summary>
    public class QXSDKAdInfo
    {
        private string? uid = "";
        private int adType;

        public string? Uid { get => uid; set => uid = value; }

        public int AdType { get => adType; set => adType = value; }

        /// <summary>
        /// A record with uid u1 and type 2 gives {"uid":"u1", "adType":"2"}. With the uid null or
        /// empty only adType remains.
        /// </summary>
        public string toJson() => RecordJson((nameof(uid), uid), (nameof(adType), JsonText.Number(adType)));
    }

    /// <summary>
    /// A plain record whose properties check nothing: numbers outside the two lists of constants
    /// are written as they are. As in QXSDKAdInfo, the field names are the JSON keys, and the
    /// desktop's share looks up title, desc and linkUrl by exactly these names.
    /// </summary>
    public class QXSDKShareContent
    {
        private string? title = "";
        private string? desc = "";
        private string? image = "";
        private string? imageUrl = "";
        private string? thumbImage = "";
        private string? thumbImageUrl = "";
        private string? linkUrl = "";
        private string? imageUrlId = "";
        private string? imagePreviewUrl = "";
        private string? imagePreviewUrlId = "";
        private string? path = "";
        private string? query = "";
        private string? channel = "";
        private string? extra = "";
        private string? templateId = "";
        /// <summary>
        /// Platform and type are written even when they are 0, because their text is "0" and so
        /// never empty.
        /// </summary>
        private int platform = QXSDKSharePlatform.Platform_None;
        private int type = QXSDKShareType.shareType_link;

        public string? Title { get => title; set => title = value; }

        public string? Desc { get => desc; set => desc = value; }

        public string? Image { get => image; set => image = value; }

        public string? ImageUrl { get => imageUrl; set => imageUrl = value; }

        public string? ThumbImage { get => thumbImage; set => thumbImage = value; }

        public string? ThumbImageUrl { get => thumbImageUrl; set => thumbImageUrl = value; }

        public string? LinkUrl { get => linkUrl; set => linkUrl = value; }

        public string? ImageUrlId { get => imageUrlId; set => imageUrlId = value; }

        public string? ImagePreviewUrl { get => imagePreviewUrl; set => imagePreviewUrl = value; }

        public string? ImagePreviewUrlId { get => imagePreviewUrlId; set => imagePreviewUrlId = value; }

        public string? Path { get => path; set => path = value; }

        public string? Query { get => query; set => query = value; }

        public string? Channel { get => channel; set => channel = value; }

        public string? Extra { get => extra; set => extra = value; }

        public string? TemplateId { get => templateId; set => templateId = value; }

        /// <summary>One of <see cref="QXSDKSharePlatform"/>.</summary>
        public int Platform { get => platform; set => platform = value; }

        /// <summary>One of <see cref="QXSDKShareType"/>.</summary>
        public int Type { get => type; set => type = value; }

        /// <summary>
        /// Members come in the order listed here. A new record gives {"platform":"0", "type":"0"},
        /// since its other fields are still empty. A field added to the class reaches the SDK only
        /// if it is listed here too.
        /// </summary>
        public string toJson() => RecordJson(
            (nameof(title), title),
            (nameof(desc), desc),
            (nameof(image), image),
            (nameof(imageUrl), imageUrl),
            (nameof(thumbImage), thumbImage),
            (nameof(thumbImageUrl), thumbImageUrl),
            (nameof(linkUrl), linkUrl),
            (nameof(imageUrlId), imageUrlId),
            (nameof(imagePreviewUrl), imagePreviewUrl),
            (nameof(imagePreviewUrlId), imagePreviewUrlId),
            (nameof(path), path),
            (nameof(query), query),
            (nameof(channel), channel),
            (nameof(extra), extra),
            (nameof(templateId), templateId),
            (nameof(platform), JsonText.Number(platform)),
            (nameof(type), JsonText.Number(type)));
    }

    /// <summary>
    /// Leaves out null and empty values before the JSON is made. The filter is needed for null,
    /// which JsonText.Object answers with an exception. A receiver can't tell an empty field from
    /// one that was never set, and the desktop's share reads a missing one as empty text.
    /// </summary>
    private static string RecordJson(params IEnumerable<(string Name, string? Value)> fields) =>
        JsonText.Object(fields.Where(f => !string.IsNullOrEmpty(f.Value)).Select(f => KeyValuePair.Create(f.Name, f.Value)));
}
