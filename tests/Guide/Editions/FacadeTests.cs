/*
 * Checks three things the façade scenes lean on: the text tables behind `LocalizeVardu`, the form
 * that `SQLDataUpdater` posts, and the finger gestures that move a `PrecisePosition`. The table
 * tests write a real file into a temporary folder and make it the sole resource folder before they
 * ask for a language. The gesture tests put up a camera and a house, then feed touches and step
 * the host by hand, so that the pose can be compared with exact numbers.
 */
using System.Numerics;

namespace Lumavo.Tests.Editions;

/// <summary>What the scenes of the old façades rest on; a whole visit to them plays tests/visits/facade.txt.</summary>
public sealed class FacadeTests : HostTest
{
    private readonly string folder = Directory.CreateTempSubdirectory("lumavo-tables-").FullName;

    public override void Dispose()
    {
        Directory.Delete(folder, recursive: true);
        base.Dispose();
    }

    /// <summary>
    /// Emptying the static folder list first keeps tables from elsewhere out of the lookup. Call it
    /// before choosing a language, as both table tests do.
    /// </summary>
    private void WriteTable(string language, string text)
    {
        Files.Write(Path.Combine(folder, "Localization", $"{language}.txt"), text);
        Resources.Folders.Clear();
        Resources.Folders.Add(folder);
    }

    /// <summary>
    /// The first separator parts a line, be it "=" or a tab, so "sum = 1 = 1" gives "1 = 1". Blanks
    /// at the ends go, those inside a value stay. A line without a separator is passed over, the
    /// later of two equal keys wins, and an unknown key gives an empty text.
    /// </summary>
    [Theory]
    [InlineData("sum = 1 = 1", "sum", "1 = 1")]
    [InlineData("sum\t1=1", "sum", "1=1")]
    [InlineData("first = 1\n\r  wide  =  two  words \r\n", "wide", "two  words")]
    [InlineData("nothing to part\nkey = one\nkey = two", "key", "two")]
    [InlineData("key = value", "another", "")]
    public void A_table_parts_keys_from_values(string table, string key, string value)
    {
        WriteTable("English", table);
        LocalizeVardu.CurrentLanguage = "English";
        Assert.Equal(value, LocalizeVardu.GetLocalizedString(key));
    }

    [Fact]
    public void A_label_follows_the_language_and_keeps_its_text_where_the_table_has_none()
    {
        // The file holds a backslash and an "n", which the lookup has to turn into a real line
        // break.
        WriteTable("English", "door = The\\ndoor");
        var label = new Node("Label").Add(new RichLabel { Text = "…" });
        var other = new Node("Other").Add(new RichLabel { Text = "as it was" });
        label.Node.Add(new LocalizeVardu { localizationKey = "door" });
        other.Node.Add(new LocalizeVardu { localizationKey = "window" });
        // There is no German table, and no stone that would ask for English.
        LocalizeVardu.ChooseStonesLanguage();
        Assert.Equal(("The\ndoor", "as it was", "English"), (label.Text, other.Text, LocalizeVardu.CurrentLanguage));
    }

    /// <summary>
    /// The caller hands over "a b" alone; the "1" comes from the component. Status 500 must end in
    /// false and not in an exception.
    /// </summary>
    [Theory]
    [InlineData(200, true)]
    [InlineData(500, false)]
    public void An_anchors_id_is_posted_as_a_form(int status, bool isTaken)
    {
        HttpCall? posted = null;
        Http.Handler = (call, _) =>
        {
            posted = call;
            return Task.FromResult(new HttpAnswer(status == 200 ? HttpOutcome.Success : HttpOutcome.HttpError, status, [], status == 200 ? null : "HTTP 500", null));
        };
        SQLConfig.header = "https://stones.example";
        Assert.Equal(isTaken, Await(new Node("Server").Add(new SQLDataUpdater()).DataUpdater("a b")));
        Assert.Equal(("POST", "https://stones.example/DataUpdater.php"), (posted!.Method, posted.Address));
        Assert.Equal([new("UniqueID_Post", "1"), new("SensorValue_Post", "a b")], posted.Form!);
    }

    /// <summary>
    /// A hundred pixels move the house 0.0417 whichever way they go. With a level camera, up on the
    /// screen becomes depth along z; with the camera looking straight down (pitch 90) the same
    /// stroke moves nothing.
    /// </summary>
    [Theory]
    [InlineData(0, 100, 0, 0.0417f, 0)]
    [InlineData(0, 0, 100, 0, 0.0417f)]
    [InlineData(90, 0, 100, 0, 0)]
    [InlineData(90, 100, 0, 0.0417f, 0)]
    public void One_finger_moves_a_facade_along_the_floor(float pitch, float right, float up, float x, float z)
    {
        var house = PutUpHouse(pitch);
        var at = Screen.Size / 2;
        InputFeed.Press(0, at);
        // The press needs a frame of its own, or there would be no earlier point to measure the
        // move from.
        Host.Step(1 / 30.0);
        InputFeed.Move(0, at + new Vector2(right, up));
        Host.Step(1 / 30.0);
        Assert.Equal((x, 0, z), (MathF.Round(house.Position.X, 4), MathF.Round(house.Position.Y, 4), MathF.Round(house.Position.Z, 4)));
    }

    /// <summary>
    /// The second finger circles the first from -5 to 5 degrees, across the place where an angle
    /// counted from 0 to 360 jumps. The house turns by 10 × π/2, about 15.7 degrees, the other way:
    /// 360 - 15.7 = 344.3. A mishandled jump would count 350 degrees instead of 10.
    /// </summary>
    [Fact]
    public void Two_fingers_turn_a_facade_also_across_the_screens_x_axis()
    {
        var house = PutUpHouse(pitch: 0);
        var at = Screen.Size / 2;
        InputFeed.Press(0, at);
        InputFeed.Press(1, at + Turned(-5));
        Host.Step(1 / 60.0);
        InputFeed.Move(1, at + Turned(5));
        Host.Step(1 / 60.0);
        Assert.Equal(360 - 10 * MathF.PI / 2, house.LocalAngles.Y, 0.1);

        static Vector2 Turned(float degrees) => new Vector2(MathF.Cos(degrees * MathF.PI / 180), MathF.Sin(degrees * MathF.PI / 180)) * 300;
    }

    /// <summary>
    /// The house is its own indicator, so the node that the gesture moves is the one the tests
    /// read. The step lets the new components begin before the first touch.
    /// </summary>
    private static Node PutUpHouse(float pitch)
    {
        new Node("Eye") { LocalAngles = new(pitch, 0, 0) }.Add(new Camera { IsMain = true });
        var house = new Node("House");
        house.Add(new PrecisePosition { Indicator = house });
        Host.Step(1 / 60.0);
        return house;
    }
}
