namespace zorv.utils;

public partial class ChineseNameGenerator
{
    internal static string GenerateNeutralName(SeededRandom random)
    {
        return random.Draw(100) switch
        {
            < 48 => random.Pick(Neutral.neutralPhrases),
            < 60 => Mood() + Nature(),
            < 70 => Verb() + Nature(),
            < 78 => Time() + Nature(),
            < 85 => Measure() + Mood() + Nature(),
            < 91 => Mood() + Nature() + Nature(),
            < 96 => TwoNatures(),
            _ => random.Draw(5) switch
            {
                0 => Verb() + Time() + Nature(),
                1 => Measure() + Nature() + Mood(),
                2 => Time() + Mood() + Nature(),
                3 => Nature() + Verb() + Nature(),
                _ => Mood() + Verb() + Nature(),
            },
        };

        string Nature() => random.Pick(Neutral.neutralNatureChars);
        string Mood() => random.Pick(Neutral.neutralMoodChars);
        string Verb() => random.Pick(Neutral.neutralVerbChars);
        string Time() => random.Pick(Neutral.neutralTimeChars);
        string Measure() => random.Pick(Neutral.neutralMeasureChars);

        string TwoNatures()
        {
            string first = Nature();
            string second;
            do
            {
                second = Nature();
            }
            while (second == first);
            return first + second;
        }
    }

    private static class Neutral
    {
        public static readonly string[] neutralPhrases = WordTable.Load(nameof(neutralPhrases));
        public static readonly string[] neutralNatureChars = WordTable.Load(nameof(neutralNatureChars));
        public static readonly string[] neutralMoodChars = WordTable.Load(nameof(neutralMoodChars));
        public static readonly string[] neutralVerbChars = WordTable.Load(nameof(neutralVerbChars));
        public static readonly string[] neutralTimeChars = WordTable.Load(nameof(neutralTimeChars));
        public static readonly string[] neutralMeasureChars = WordTable.Load(nameof(neutralMeasureChars));
    }
}
