/*
 * Checks what the album keeps and what the picker answers, on real files in the host's data
 * folder. Taken writes a source file, Album.Keep moves it into the album, and a tap, Escape or a
 * choice made beforehand ends the picker's task. The host has to be stepped before a tap, so that
 * the tiles are there to be found.
 */
namespace Lumavo.Engine.Tests.Device;

public sealed class AlbumTests : HostTest
{
    [Fact]
    public void What_is_kept_never_takes_the_place_of_another()
    {
        var (first, second) = (Taken("first"), Taken("second"));
        var place = Album.Keep(first, "Vedir.mp4");
        var other = Album.Keep(second, "Vedir.mp4");

        Assert.Equal(("first", "second"), (File.ReadAllText(place), File.ReadAllText(other)));
        // In ordinal order the space sorts before the dot, so the numbered name comes first.
        Assert.Equal(["Vedir (2).mp4", "Vedir.mp4"], Album.Entries.Select(Path.GetFileName).Order(StringComparer.Ordinal));
        Assert.False(File.Exists(first) || File.Exists(second));
    }

    [Fact]
    public void What_the_album_refuses_stays_where_it_was()
    {
        var taken = Taken("picture");
        // A plain file takes the place of the album's folder, so nothing can be moved into it.
        File.WriteAllText(Album.Folder, "no folder at all");
        Assert.ThrowsAny<IOException>(() => Album.Keep(taken, "Vedir.jpg"));
        Assert.Equal("picture", File.ReadAllText(taken));
    }

    [Fact]
    public void A_tap_chooses_and_Escape_chooses_nothing_and_reaches_nobody_else()
    {
        var place = Album.Keep(Taken("picture"), "Ship.jpg");
        var choice = Picker.FromAlbum();
        Host.Run(0.5);
        var tile = Pointer.ScreenPoint(Canvas.All.Select(canvas => canvas.Node.FindNode("Ship.jpg")).OfType<Node>().First());
        InputFeed.Press(0, tile);
        Host.Run(0.1);
        InputFeed.Release(0);
        Assert.Equal(place, Await(choice));

        choice = Picker.FromAlbum("video/*");
        Host.Run(0.5);
        InputFeed.KeyDown(Key.Escape);
        Host.Step(1 / 60.0);
        Assert.False(Keys.IsPressed(Key.Escape));
        Assert.Null(Await(choice));

        // Chosen before the question, this answers the next FromFiles without a picker opening.
        Picker.Choose(place);
        Assert.Equal(place, Await(Picker.FromFiles()));
        Assert.False(Picker.IsOpen);
    }

    private static string Taken(string content)
    {
        var file = Path.Combine(Files.DataFolder, content);
        File.WriteAllText(file, content);
        return file;
    }
}
