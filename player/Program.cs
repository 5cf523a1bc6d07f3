namespace Player;

internal static class Program
{
    private static void Main() => Console.WriteLine("There is no game to play yet; ./test runs what works so far.");
}
