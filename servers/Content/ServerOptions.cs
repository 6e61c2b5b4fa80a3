/*
 * Turns the command line into one immutable record that Server.Start works from. Read begins with
 * the defaults held by the properties and lays each recognised argument over them, so an argument
 * that is left out keeps its default. The result is either a complete set of options or null,
 * never a partly read one. Help is the text for people and stands apart from the parsing, so a
 * changed default or option has to be changed in both.
 */
namespace Lumavo.ContentServer;

internal sealed record ServerOptions
{
    /// <summary>
    /// The defaults in brackets are plain text, not taken from the properties: 8055 and data/server
    /// must be kept equal to Port and Data by hand.
    /// </summary>
    public const string Help = """
        Serves tours, media and accounts to guides on this machine.

          --port N       where it answers (8055); 0 takes any free port
          --data DIR     where it keeps everything (data/server); terms.csv there has the texts of its tours
          --network      phones in the same network can open pictures and films by their links; nothing else
          --open-tour    lets everybody change the tour that visitors without an account see
          --edition NAME|DIR   the edition whose tour and media it begins with and publishes: a folder of editions/ or your own (demo)
          --empty        begins without any content
          --add-login EMAIL PASSWORD   makes an account, or gives it another password, and ends
        """;

    public int Port { get; init; } = 8055;
    public string Data { get; init; } = Path.Combine("data", "server");
    /// <summary>
    /// Server.Start hands this to BackendApi and uses it nowhere else.
    /// </summary>
    public bool MayChangeTourOfAll { get; init; }
    public string Edition { get; init; } = "";
    /// <summary>
    /// Keeps a first start from filling in the edition's texts, tour and accounts. The edition is
    /// still looked up, so its link scheme, packages and named files are served all the same.
    /// </summary>
    public bool IsEmpty { get; init; }
    /// <summary>
    /// Decides between listening on IPAddress.Any and on loopback only.
    /// </summary>
    public bool IsForNetwork { get; init; }
    /// <summary>
    /// Null unless --add-login was read with both of its values.
    /// </summary>
    public (string Login, string Password)? NewLogin { get; init; }

    /// <summary>None when the arguments make no sense.</summary>
    public static ServerOptions? Read(string[] arguments)
    {
        // Each option replaces this record by a changed copy, so of a repeated option the last one
        // counts: --port 80 --port 90 gives 90.
        var options = new ServerOptions();
        // A queue lets an option take its own values off the front, so that the loop next sees the
        // following option's name.
        var left = new Queue<string>(arguments);
        while (left.TryDequeue(out var name))
            switch (name)
            {
                // The guard already takes the value away, even when it then fails. That does no
                // harm, because no other case matches the same name and the switch ends in
                // default. As a ushort the port stays within 0 to 65535: --port 70000 makes Read
                // return null.
                case "--port" when left.TryDequeue(out var text) && ushort.TryParse(text, out ushort port): options = options with { Port = port }; break;
                case "--data" when left.TryDequeue(out var folder) && folder != "": options = options with { Data = folder }; break;
                case "--edition" when left.TryDequeue(out var folder): options = options with { Edition = folder }; break;
                case "--network": options = options with { IsForNetwork = true }; break;
                case "--open-tour": options = options with { MayChangeTourOfAll = true }; break;
                case "--empty": options = options with { IsEmpty = true }; break;
                // Takes the login first and then the password, as && goes from left to right. Only
                // the login loses its white space, "a b@c" becoming "ab@c"; the password stays as
                // typed.
                case "--add-login" when left.TryDequeue(out var login) && left.TryDequeue(out var password):
                    // The guide's form takes no spaces, so a name with some could never log in.
                    options = options with { NewLogin = (string.Concat(login.Where(letter => !char.IsWhiteSpace(letter))), password) };
                    break;
                // Reached by unknown names and also by known ones whose value is missing or unfit.
                // What was read before is dropped with it.
                default: return null;
            }
        return options;
    }
}
