/*
 * Checks the short way of writing a bundle by hand: plain names as references, wirings written
 * like calls, and warnings that name the line and a likely word. Build writes bundle.json into a
 * temporary folder of the test's own, opens that folder and creates the room template. What is
 * logged on the way gathers in warnings, which the tests hold against an expected hint or expect
 * to be empty. Others pack the folder, clone the room or write it back and compare what comes out.
 */
using System.Numerics;
using System.Text;

namespace Lumavo.Engine.Tests;

/// <summary>What authors write by hand, in a folder of their own.</summary>
public sealed class BundleShortFormTests : HostTest
{
    private readonly string folder = Directory.CreateTempSubdirectory("lumavo-bundle-").FullName;
    private readonly List<string> warnings = [];

    /// <summary>
    /// Lines are taken whatever their kind, so an empty list means that nothing at all was logged.
    /// </summary>
    public BundleShortFormTests() => Log.Written += line => warnings.Add(line.Text);

    public override void Dispose()
    {
        Directory.Delete(folder, recursive: true);
        base.Dispose();
    }

    private Node Build(string components, string more = "", string nodes = "")
    {
        File.WriteAllText(Path.Combine(folder, "bundle.json"), $$"""
            {"format": 1, "templates": ["room"], {{more}}
             "nodes": [
              {"id": "room", "components": [{{components}}]},   // comments are welcome
              {"id": "lamp", "parent": "room", "components": [{"type": "TestSwitch"}]},{{nodes}}
              {"id": "stool", "position": [0, 0.4, 0]}]}
            """);
        return ContentBundle.OpenNow(folder).Templates[0].Create();
    }

    /// <summary>
    /// Quoted text is taken whole, with its dots and brackets, and goes to Play(string). Numbers go
    /// to Play(float), which doubles them, and event hands on the raised 7, heard as 14. The last
    /// case sets a setting instead of calling an operation.
    /// </summary>
    [Theory]
    [InlineData("lamp.Play('a.b(c)')", "a.b(c);")]
    [InlineData("lamp.Play(1.5)", "3;")]
    [InlineData("lamp.Play(2)", "4;")]
    [InlineData("lamp.Play(event)", "14;")]
    [InlineData("  lamp.distance(4) ", "")]
    public void A_wiring_is_written_like_a_call(string call, string heard)
    {
        var room = Build($$"""{"type": "TestSwitch", "onSpeed": "{{call}}"}""");
        var lamp = room.FindNode("lamp")!.Get<TestSwitch>()!;
        room.Get<TestSwitch>()!.SpeedChanged.Raise(7);
        Assert.Equal((heard, call.Contains("distance") ? 4 : 0), (lamp.Heard, lamp.Distance));
        Assert.Empty(warnings);
    }

    [Fact]
    public void Plain_names_refer_to_nodes_components_media_and_templates()
    {
        Directory.CreateDirectory(Path.Combine(folder, "media"));
        File.Copy(Path.Combine(AppContext.BaseDirectory, "Files", "tone.ogg"), Path.Combine(folder, "media", "tone.ogg"));
        // The type of the setting decides what a plain name finds: lamp is a component for partner
        // but a node for hinge. The sound is found in the media folder by its file name alone.
        var room = Build("""{"type": "TestSwitch", "partner": "lamp", "hinge": "lamp", "sound": "tone.ogg", "stool": "stool", "layers": ["Default"]}""");
        var test = room.Get<TestSwitch>()!;
        Assert.Equal((room.FindNode("lamp"), "lamp", "tone"), (test.Hinge, test.Partner!.Node.Name, test.Sound!.Name));
        Assert.Equal(new Vector3(0, 0.4f, 0), test.Stool!.Create().LocalPosition);
        // Default is the first layer, so only the lowest bit is set.
        Assert.Equal(1, (int)test.Layers);
        Assert.Empty(warnings);
    }

    [Theory]
    [InlineData("""{"type": "TestSwich"}""", "line 3", "Is it \"TestSwitch\"?")]
    [InlineData("""{"type": "TestSwitch", "distanse": 1}""", "line 3", "Is it \"distance\"?")]
    [InlineData("""{"type": "TestSwitch", "distance": "far"}""", "line 3", "expected a number")]
    [InlineData("""{"type": "TestSwitch", "distance": "2,7"}""", "line 3", "expected a number")]
    [InlineData("""{"type": "TestSwitch", "distance": 1e60}""", "line 3", "no finite number")]
    [InlineData("""{"type": "TestSwitch", "partner": "lmp"}""", "line 3", "Is it \"lamp\"?")]
    [InlineData("""{"type": "MeshRenderer", "mesh": "cube"}""", "line 3", "There is quad, ball, box, plane.")]
    [InlineData("""{"type": "TestSwitch", "onEnter": "lamb.Play('x')"}""", "line 3", "Is it \"lamp\"?")]
    [InlineData("""{"type": "TestSwitch", "onEnter": "lamp.Pley('x')"}""", "line 3", "Is it \"Play\"?")]
    [InlineData("""{"type": "TestSwitch", "onEnter": "lamp.Play(event)"}""", "line 3", "tells nothing")]
    [InlineData("""{"type": "TestSwitch", "onEnter": "go!"}""", "line 3", "written like")]
    [InlineData("""{"type": "TestSwitch", "layers": ["Defualt"]}""", "line 3", "Is it \"Default\"?")]
    public void Mistakes_are_told_with_their_line_and_what_would_fit(string component, string line, string hint)
    {
        Build(component);
        // Exactly one warning: a mistake must not draw others after it, and the room is still
        // built.
        string warning = Assert.Single(warnings);
        Assert.Contains(line, warning);
        Assert.Contains(hint, warning);
    }

    /// <summary>
    /// In the second case the node names itself as its parent; the hint must be the similar lamp
    /// and not the node's own id.
    /// </summary>
    [Theory]
    [InlineData("""{"id": "shade", "parent": "lmp"}""", "Is it \"lamp\"?")]
    [InlineData("""{"id": "lamb", "parent": "lamb"}""", "Is it \"lamp\"?")]
    [InlineData("""{"id": "shade", "parnet": "lamp"}""", "Is it \"parent\"?")]
    public void A_thing_that_hangs_on_nothing_is_named(string node, string hint)
    {
        Build("", nodes: $"\n{node},");
        string warning = Assert.Single(warnings);
        Assert.Contains("line 5", warning);
        Assert.Contains(hint, warning);
    }

    [Theory]
    [InlineData(""" "template": ["room"], """, "Is it \"templates\"?")]
    [InlineData(""" "materials": {"oak": {"shadr": "Lit"}}, """, "Is it \"shader\"?")]
    [InlineData(""" "controllers": {"leaf": {"states": [{"name": "Open", "sped": 2}]}}, """, "Is it \"speed\"?")]
    [InlineData(""" "nodes": [{"id": "sign", "rect": {"sizeDleta": [2, 1]}}], """, "Is it \"sizeDelta\"?")]
    public void A_mistyped_name_is_told_wherever_it_stands(string part, string hint)
    {
        File.WriteAllText(Path.Combine(folder, "bundle.json"), $$"""
            {"format": 1,
             {{part}}
             "tweens": {}
            }
            """);
        // Opening may fail, as most of these descriptions lack what a bundle needs; only the
        // warning counts, so the exception is dropped.
        Record.Exception(() => ContentBundle.OpenNow(folder));
        Assert.Contains(warnings, warning => warning.Contains("line 2") && warning.Contains(hint));
    }

    [Fact]
    public void Things_that_call_each_other_without_end_are_stopped_and_named()
    {
        // Enter raises the event that calls Enter twice, so the calls would double with each
        // level.
        var room = Build("""{"type": "TestSwitch", "onEnter": ["room.Enter()", "room.Enter()"]}""");
        room.Get<TestSwitch>()!.Entered.Raise();
        Assert.Equal(2, warnings.Count(warning => warning.Contains("room.Enter")));
        // 64 entries for each of the two wirings. A limit on depth alone would not do, since
        // doubling 64 times never comes to an end in practice. The first Raise is no entry and is
        // not counted.
        Assert.Equal(2 * 64, room.Get<TestSwitch>()!.Entries);
    }

    [Fact]
    public void Links_in_a_folder_lead_nowhere()
    {
        Directory.CreateDirectory(Path.Combine(folder, "media"));
        // The file lies outside the bundle's folder; the process id keeps test runs at the same
        // time from sharing it.
        string secret = Path.Combine(Path.GetTempPath(), $"lumavo-secret-{Environment.ProcessId}.txt");
        File.WriteAllText(secret, "secret");
        File.CreateSymbolicLink(Path.Combine(folder, "media", "note.txt"), secret);
        Build("", """ "assets": {"note": {"file": "media/note.txt", "kind": "text"}}, """);
        // Deleted before the check, so that it is gone even if the check fails.
        File.Delete(secret);
        Assert.Contains("there is no file", Assert.Single(warnings));
    }

    [Fact]
    public void What_a_file_takes_once_it_is_decoded_counts_towards_the_limit()
    {
        var source = new BundleFolder(folder, most: 1 << 20);
        // Filling the limit to the last byte is allowed, and one byte more throws.
        source.Use(1 << 20);
        Assert.Throws<InvalidDataException>(() => source.Use(1));
    }

    [Fact]
    public void A_packed_folder_reads_like_the_folder()
    {
        // Called for the bundle.json it leaves in the folder; the room it returns is not needed.
        Build("""{"type": "TestSwitch", "distance": 3}""");
        using var packed = new MemoryStream();
        ContentBundle.Pack(folder, packed);
        Assert.Equal(3, ContentBundle.OpenNow(packed.ToArray(), "room").Templates[0].Create().Get<TestSwitch>()!.Distance);
    }

    [Fact]
    public void A_copy_refers_to_its_own_parts_and_keeps_its_wirings()
    {
        var room = Build("""{"type": "TestSwitch", "partner": "lamp", "onEnter": "lamp.Play('hello')", "stops": [[1, 2, 3]], "step": {"length": 2}}""");
        room.Get<TestSwitch>()!.Entered.Add(() => room.Get<TestSwitch>()!.Play("in code"));
        var copy = room.Clone();
        var test = copy.Get<TestSwitch>()!;
        test.Entered.Raise();
        Assert.Equal((copy.FindNode("lamp"), 2f, new Vector3(1, 2, 3)), (test.Partner!.Node, test.Step!.Length, test.Stops[0]));
        // Only the lamp in the copy has heard the call. Had the wiring kept its old target, the
        // lamp of the first room would have heard it.
        Assert.Equal(("hello;", "", ""), (test.Partner.Heard, test.Heard, room.FindNode("lamp")!.Get<TestSwitch>()!.Heard));
    }

    [Fact]
    public void A_thing_written_back_reads_as_it_was_left()
    {
        Directory.CreateDirectory(Path.Combine(folder, "media"));
        File.Copy(Path.Combine(AppContext.BaseDirectory, "Files", "tone.ogg"), Path.Combine(folder, "media", "tone.ogg"));
        var room = Build("""{"type": "TestSwitch", "partner": "lamp", "onEnter": "lamp.Play('hello')", "sound": "tone.ogg", "stool": "stool"}""");
        // Changes made after building, which the written file has to hold in place of what
        // bundle.json says.
        room.FindNode("lamp")!.LocalPosition = new(0, 2, 0);
        room.Get<TestSwitch>()!.Distance = 7;

        string copy = Path.Combine(folder, "copy.bundle");
        new BundleWriter(folder).Write(room, copy);
        // Opened from the single written file this time and not from the folder, so sound and
        // stool must have come along.
        var again = ContentBundle.OpenNow(copy).Templates[0].Create().Get<TestSwitch>()!;
        again.Entered.Raise();
        Assert.Equal((7f, "hello;", new Vector3(0, 2, 0)), (again.Distance, again.Partner!.Heard, again.Partner.Node.LocalPosition));
        Assert.Equal(("tone", new Vector3(0, 0.4f, 0)), (again.Sound!.Name, again.Stool!.Create().LocalPosition));
        Assert.Empty(warnings);
    }
}
