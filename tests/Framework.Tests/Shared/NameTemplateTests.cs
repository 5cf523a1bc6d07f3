/*
 * Runs the name builders of ChineseNameGenerator on scripted draws and compares the names with
 * those described in Templates. Builders feeds the test one key of the builders map at a time; the
 * test finds the section of that name, turns each row into a script for ScriptedRandom, and calls
 * the builder once for each end of the row's range. Resolve translates one draw of a row into a
 * script step and the word it yields. The draws must match in order and bound as well as in
 * outcome, so a change to a table, a limit or the sequence of draws shows up here.
 */
using System.Globalization;
using zorv.utils;

namespace Framework.Tests.Shared;

/// <summary>Holds every pattern, at both ends of its range, against the draws and the name that belong to it.</summary>
public class NameTemplateTests
{
    // A headline names a builder, the folder of its tables and its first draws; "*" is the roll that chooses the line.
    // A line gives the rolls, the further draws in their order and the name; {0} is the first of these draws.
    // A draw is a table ("<" and ">" pick its shortest and longest word) or a bound, as "100=44" with the value drawn.
    private const string Templates = """
        Tradition . 360=0
        -        2=0 firstNames                            赵{1}
        -        2=1 firstNames firstNames<                赵{1}{2}

        Interest . 5=*
        0-0      adjectives nouns                          {0}{1}
        1-1      nouns nouns<                              {0}的{1}
        2-2      shortAdjectives adjectives shortNouns     {0}{1}{2}
        3-3      adjectives surnames careers               {0}{1}{2}
        4-4      surnames careers nouns                    {0}{1}的{2}

        Quildor quildor 8=*
        0-0      3=0 Adjectives Nouns                      {1}的{2}
        1-1      3=1 Verbs Nouns                           {1}之{2}
        2-2      3=2 Locations Nouns                       {1}与{2}
        3-3      3=0 Nouns Nouns<                          {1}的{2}
        4-4      3=0 Helpers Nouns                         {1}{2}
        5-5      3=0 Helpers Adjectives Nouns              {1}{2}{3}
        6-6      3=1 Adjectives Verbs Nouns                {1}之{2}{3}
        7-7      3=2 Locations Adjectives Nouns            {1}与{2}{3}

        Neutral neutral 100=*
        0-47     Phrases                                   {0}
        48-59    MoodChars NatureChars                     {0}{1}
        60-69    VerbChars NatureChars                     {0}{1}
        70-77    TimeChars NatureChars                     {0}{1}
        78-84    MeasureChars MoodChars NatureChars        {0}{1}{2}
        85-90    MoodChars NatureChars NatureChars         {0}{1}{1}
        91-95    NatureChars NatureChars NatureChars<      {0}{2}
        96-99    5=0 VerbChars TimeChars NatureChars       {1}{2}{3}
        96-99    5=1 MeasureChars NatureChars MoodChars    {1}{2}{3}
        96-99    5=2 TimeChars MoodChars NatureChars       {1}{2}{3}
        96-99    5=3 NatureChars VerbChars NatureChars<    {1}{2}{3}
        96-99    5=4 MoodChars VerbChars NatureChars       {1}{2}{3}

        Female female. 1000=*
        0-249    10 100=0 cute.whole                       {2}
        250-419  10 100=0 literary.phrase                  {2}
        420-559  10 100=0 daily.status                     {2}
        560-679  10 100=0 funny.joke                       {2}
        680-779  10 100=34 english.name 100=45             {2}
        780-859  10 100=0 ancient.phrase                   {2}
        860-919  10 100=0 fandom.trope                     {2}
        920-999  10 100=0 random.lazy                      {2}

        Male male. 1000=*
        0-219    10 100=0 masculine.strong                 {2}
        220-399  10 100=0 gamer.title                      {2}
        400-539  10 100=0 funny.joke                       {2}
        540-659  10 100=0 daily.worker                     {2}
        660-759  10 100=0 literary.phrase                  {2}
        760-849  10 100=0 trendy.trend                     {2}
        850-919  10 100=37 english.name 100=40             {2}
        920-999  10 100=0 random.extra                     {2}

        Woman . 100=*
        0-84     1000=0 10 100=0 female.cute.whole> 100 100 100         {3}
        85-94    100=0 neutralPhrases> 100 100 100                      {1}
        95-99    1000=0 10 100=0 male.masculine.strong> 100 100 100     {3}

        Man . 100=*
        0-59     1000=0 10 100=0 male.masculine.strong> 100 100 100     {3}
        60-79    100=0 neutralPhrases> 100 100 100                      {1}
        80-99    1000=0 10 100=0 female.cute.whole> 100 100 100         {3}

        Cute female.cute. 10 100=*
        0-51     whole                                     {0}
        52-64    lead whole                                {0}{1}
        65-77    mod animal tail                           {0}{1}{2}
        78-87    animal tail                               {0}{0}{1}
        88-94    mod fruit fruit<                          {0}{1}{2}
        95-99    fruit tail                                {0}{0}{1}

        Literary female.literary. 10 100=*
        0-59     phrase                                    {0}
        60-74    adj nature                                {0}{1}
        75-87    verb nature                               {0}{1}
        88-95    adj nature nature<                        {0}{1}{2}
        96-99    nature                                    {0}{0}

        Daily female.daily. 10 100=*
        0-64     status                                    {0}
        65-79    adverb act                                {0}{1}
        80-91    thing who                                 爱{0}{1}
        92-99    act who                                   {0}{1}

        Funny female.funny. 10 100=*
        0-69     joke                                      {0}
        70-84    super person                              {0}{1}
        85-99    super mod person                          {0}{1}{2}

        EnglishMix female.english. 10 100=*
        0-34     name 100=45                               {0}
        0-34     name 100=44 20=16                         {0}520
        35-54    mixed                                     {0}
        55-74    name< tail                                {0}{1}
        55-74    name> tail>                               {0}
        75-89    name< lead                                {1}{0}
        75-89    name> lead>                               {0}
        90-99    word< word<                               {0}{1}
        90-99    word> word>                               {0}

        Ancient female.ancient. 10 100=*
        0-64     phrase                                    {0}
        65-79    adj nature                                {0}{1}
        80-93    adj nature nature<                        {0}{1}{2}
        94-99    nature                                    {0}{0}

        Fandom female.fandom. 10 100=*
        0-59     trope                                     {0}
        60-75    super role                                {0}{1}
        76-89    role honorific                            {0}{1}
        90-99    super mod role                            {0}{1}{2}

        RandomMix female.random. 10 100=*
        0-47     lazy                                      {0}
        48-59    which thing                               {0}{1}
        60-71    dunno                                     {0}
        72-83    daze                                      {0}
        84-93    interj 3=0                                {0}{0}
        84-93    interj 3=2                                {0}{0}{0}{0}
        94-99    4=0 36=0 36=25 36=26                      az0
        94-99    4=3 36=0 36=1 36=2 36=33 36=34 36=35      abc789

        Masculine male.masculine. 10 100=*
        0-49     strong                                    {0}
        50-61    core suffix                               {0}{1}
        62-72    pre core                                  {0}{1}
        73-81    pre core suffix                           {0}{1}{2}
        82-89    core                                      {0}{0}
        90-95    title suffix                              {0}{1}
        96-99    core                                      是{0}是{0}

        Gamer male.gamer. 10 100=*
        0-47     title                                     {0}
        48-59    super player                              {0}{1}
        60-69    player arrive                             {0}{1}
        70-79    english 17=11                             {0}100
        80-87    role skill                                {0}{1}
        88-94    english suffix                            {0}{1}
        95-99    player super                              {1}无敌{0}

        MaleFunny male.funny. 10 100=*
        0-51     joke                                      {0}
        52-64    super guy                                 {0}{1}
        65-75    mod guy                                   {0}{1}
        76-84    verb chore                                不{0}{1}
        85-92    12=0                                      帅哥本帅
        93-99    flaw virtue                               {0}但{1}

        MaleDaily male.daily. 10 100=*
        0-49     worker                                    {0}
        50-61    lead job                                  {0}{1}
        62-72    mood who                                  {0}{1}
        73-82    love hobby                                {0}{1}
        83-90    hobby who                                 {0}{1}
        91-96    when do                                   {0}{1}
        97-99    hobby                                     不{0}会死

        MaleLiterary male.literary. 10 100=*
        0-47     phrase                                    {0}
        48-59    adj nature                                {0}{1}
        60-69    verb nature                               {0}{1}
        70-78    adj nature nature<                        {0}{1}{2}
        79-86    place verb                                {0}{1}
        87-93    nature                                    {0}{0}
        94-99    verb place nature                         {0}{1}{2}

        Trendy male.trendy. 10 100=*
        0-44     trend                                     {0}
        45-57    english guy                               {0}{1}
        58-69    mod guy                                   {0}{1}
        70-79    99=98 guy                                 {1}99
        80-87    english tail                              {0}{1}
        88-94    guy                                       是{0}没错了
        95-99    english english<                          {0}{1}

        MaleEnglish male.english. 10 100=*
        0-37     name 100=40                               {0}
        0-37     name 100=39 16=10                         {0}7
        38-51    name honor                                {0}{1}
        52-64    pre name                                  {0}{1}
        65-75    name name name<                           {0}{2}
        76-84    rank name                                 {0}{1}
        85-92    name< status<                             {0}
        93-99    adj name                                  {0}{1}

        MaleRandom male.random. 10 100=*
        0-54     extra                                     {0}
        55-69    4=0 36=35 36=0 36=1 36=2                  9abc
        70-81    interj 3=1                                {0}{0}{0}
        82-90    9999=9998 account                         {1}9999
        91-99    who                                       {0}
        """;

    /// <summary>
    /// Ties the headline names in Templates to the methods under test. A key needs a section of the
    /// same name, and a section without a key is never run, so the two have to be extended
    /// together. The keys are labels and need not match the method: Trendy calls
    /// GenerateMaleTrendyName. Woman and Man are the same method with the second argument fixed to
    /// 1 and 0, which shifts the shares of the female, neutral and male names.
    /// </summary>
    private static readonly Dictionary<string, Func<SeededRandom, string>> builders = new()
    {
        ["Tradition"] = ChineseNameGenerator.GenerateTraditionName,
        ["Interest"] = ChineseNameGenerator.GenerateInterestName,
        ["Quildor"] = ChineseNameGenerator.GenerateQuildorName,
        ["Neutral"] = ChineseNameGenerator.GenerateNeutralName,
        ["Female"] = ChineseNameGenerator.GenerateFemaleName,
        ["Male"] = ChineseNameGenerator.GenerateMaleName,
        ["Woman"] = random => ChineseNameGenerator.GenerateSimilarRealPlayerName(random, 1),
        ["Man"] = random => ChineseNameGenerator.GenerateSimilarRealPlayerName(random, 0),
        ["Cute"] = ChineseNameGenerator.GenerateCuteName,
        ["Literary"] = ChineseNameGenerator.GenerateLiteraryName,
        ["Daily"] = ChineseNameGenerator.GenerateDailyName,
        ["Funny"] = ChineseNameGenerator.GenerateFunnyName,
        ["EnglishMix"] = ChineseNameGenerator.GenerateEnglishMixName,
        ["Ancient"] = ChineseNameGenerator.GenerateAncientName,
        ["Fandom"] = ChineseNameGenerator.GenerateFandomStyleName,
        ["RandomMix"] = ChineseNameGenerator.GenerateRandomMixName,
        ["Masculine"] = ChineseNameGenerator.GenerateMasculineName,
        ["Gamer"] = ChineseNameGenerator.GenerateGamerName,
        ["MaleFunny"] = ChineseNameGenerator.GenerateMaleFunnyName,
        ["MaleDaily"] = ChineseNameGenerator.GenerateMaleDailyName,
        ["MaleLiterary"] = ChineseNameGenerator.GenerateMaleLiteraryName,
        ["Trendy"] = ChineseNameGenerator.GenerateMaleTrendyName,
        ["MaleEnglish"] = ChineseNameGenerator.GenerateMaleEnglishName,
        ["MaleRandom"] = ChineseNameGenerator.GenerateMaleRandomName,
    };

    /// <summary>
    /// Hands over the keys and not the delegates, so a failing case is reported under a readable
    /// name.
    /// </summary>
    public static TheoryData<string> Builders() => [.. builders.Keys];

    /// <summary>
    /// For the Literary row "75-87 verb nature" the folder is female.literary. and the headline
    /// gives "10 100=75" for the lower end. The steps for the last word of female.literary.verb and
    /// of female.literary.nature follow, and the name must be those two words joined. The row is
    /// then run again with 100=87.
    /// </summary>
    [Theory]
    [MemberData(nameof(Builders))]
    public void PatternsDrawAndJoinTheirParts(string builder)
    {
        // Sections are separated by an empty line, and line endings are unified first because the
        // literal takes over those of the source text. The space after the name keeps Male from
        // also matching MaleFunny or MaleDaily. Single makes a missing or repeated section an
        // error instead of a test that checks nothing.
        string section = Templates.ReplaceLineEndings("\n").Split("\n\n")
            .Single(text => text.StartsWith(builder + " ", StringComparison.Ordinal));
        string[] lines = section.Split('\n', StringSplitOptions.RemoveEmptyEntries);
        // At most three pieces, so the first draws stay together with the spaces between them:
        // "Cute female.cute. 10 100=*" gives the name, the folder and "10 100=*".
        string[] headline = lines[0].Split(' ', 3);
        // The folder is put directly before the table name, so it carries its own separator where
        // one is needed: "female." and "cute.whole" give female.cute.whole, while "neutral" and
        // "Phrases" give neutralPhrases. A dot alone stands for no folder, and the rows then name
        // their tables in full.
        string folder = headline[1] == "." ? "" : headline[1];
        foreach (string line in lines.Skip(1))
        {
            // The columns are padded with runs of spaces, which would otherwise yield empty parts.
            // The first part is the range, the last the name and those between are the draws, so
            // an expected name cannot contain a space.
            string[] parts = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            // Resolved once and kept as a list, because the words go into the expected name and
            // the steps into the script, and both must come from the same draws.
            var draws = parts[1..^1].Select(draw => Resolve(draw, folder)).ToList();
            // Placeholders count the row's draws from zero, bounds included, and leave out those
            // of the headline. A bound contributes an empty word, so in the Quildor row "3=0
            // Adjectives Nouns" the name begins at {1}. A word that is drawn but not used simply
            // has no placeholder.
            string expected = string.Format(CultureInfo.InvariantCulture, parts[^1], [.. draws.Select(draw => draw.Word)]);
            // Both ends are tried because a shifted limit shows there first: 47 must still give
            // the pattern of its row and 48 that of the next. A dash stands for a headline without
            // a roll; it runs once with an empty roll, which replaces nothing.
            foreach (string roll in parts[0] == "-" ? [""] : parts[0].Split('-'))
            {
                // The headline's draws come first, with the roll in place of the star. Where one
                // builder calls another, the row goes on with the inner builder's own opening
                // draws: the first Female row rolls 1000=0 or 1000=249 and continues with "10
                // 100=0", which is how the Cute headline begins with a roll of 0.
                var random = new ScriptedRandom(
                    headline[2].Replace("*", roll) + " " + string.Join(' ', draws.Select(draw => draw.Step)));
                // The row is compared along with the name only so that a failure shows which row
                // it was.
                Assert.Equal((line, expected), (line, builders[builder](random)));
                // A builder that reached the right name with fewer draws would pass the
                // comparison, so leftover steps are an error too.
                random.AssertAllDrawn();
            }
        }
    }

    /// <summary>
    /// Returns the step for the script and the word for the expected name. A step for a table is
    /// its length and an index, so the rows need no change when words are added to a table.
    /// </summary>
    private static (string Step, string Word) Resolve(string draw, string folder)
    {
        // A leading digit marks a bound, which is passed on unchanged, with or without a value;
        // table names therefore must not begin with one.
        if (char.IsAsciiDigit(draw[0]))
        {
            // What such a draw produces is spelled out in the row's name. In RandomMix 4=0 asks
            // for three characters and 4=3 for six, whereas in MaleRandom 4=0 asks for four. The
            // 36 symbols are the letters and then the digits, so 25 is z, 26 is 0 and 35 is 9.
            return (draw, "");
        }

        // The marks only select a word and are not part of the table's name.
        string[] table = WordTable.Load(folder + draw.TrimEnd('<', '>'));
        // Without a mark the last word is taken, which also shows that the draw reaches the end of
        // the table. The shortest word serves as a second pick from the same table, as in "nouns
        // nouns<", where swapped or reused draws would show if the two words differ. It also keeps
        // a joined name within a length limit, while the longest goes beyond it: EnglishMix joins
        // "name< tail" but drops the tail from "name> tail>", though it is still drawn. Woman and
        // Man use the longest word because a short name would take extra rolls to grow.
        string word = draw[^1] switch
        {
            '<' => table.MinBy(word => word.Length)!,
            '>' => table.MaxBy(word => word.Length)!,
            _ => table[^1],
        };
        // For a table of 40 words and its last one this is "40=39". If the word occurs twice the
        // index is that of the first, which yields the same word.
        return ($"{table.Length}={Array.IndexOf(table, word)}", word);
    }
}
