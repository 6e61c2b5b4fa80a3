/*
 * Checks bundles in their full written form, packed as zip archives in memory. Zip packs a
 * description with its files, Open does so for the large Description with a model and a sound, and
 * the tests create templates from the result and inspect the nodes, settings and wirings. The
 * later tests hand in hostile, oversized or damaged bundles, which must end in
 * InvalidDataException or in a bundle built as far as possible. TestSwitch and TestStep are the
 * targets that settings, references and calls are written to.
 */
using System.IO.Compression;
using System.Numerics;
using System.Text;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine.Tests;

/// <summary>
/// The attribute gives the name by which a description asks for this component; the members below
/// differ in which names and calls they let through.
/// </summary>
[Content("TestSwitch")]
public sealed class TestSwitch : Component
{
    [Setting("onEnter")] public Wired Entered { get; } = new();
    [Setting("onSpeed")] public Wired<int> SpeedChanged { get; } = new();
    /// <summary>
    /// Either name sets the same value: Description writes radius, the short forms write distance.
    /// </summary>
    [Setting("distance", "radius")] public float Distance { get; set; }
    [Setting("partner")] public TestSwitch? Partner { get; set; }
    [Setting("stops")] public Vector3[] Stops { get; set; } = [];
    [Setting("colour")] public Colour Colour { get; set; }
    [Setting("hinge")] public Node? Hinge { get; set; }
    [Setting("sound")] public AudioClip? Sound { get; set; }
    [Setting("step")] public TestStep? Step { get; set; }
    /// <summary>
    /// Without a name of its own the setting goes by the property's name with a small first letter,
    /// as in stool and layers.
    /// </summary>
    [Setting] public Template? Stool { get; set; }
    [Setting] public LayerMask Layers { get; set; }
    /// <summary>
    /// Without the attribute a description can't reach it: one that writes Secret gets a warning,
    /// and the value stays.
    /// </summary>
    public string Secret { get; set; } = "untouched";

    public string Heard { get; private set; } = "";

    /// <summary>
    /// Heard grows with each call, so tests see both which calls came and in what order.
    /// </summary>
    [Operation] public void Play(string name) => Heard += $"{name};";
    /// <summary>
    /// Doubling shows that this overload was taken: 1.5 is heard as 3, while text would be heard
    /// unchanged.
    /// </summary>
    [Operation] public void Play(float speed) => Heard += $"{speed * 2};";
    /// <summary>
    /// Not marked as an operation, so a wiring that names it is refused with a warning.
    /// </summary>
    public void Hidden() => Heard += "hidden;";

    public int Entries { get; private set; }

    /// <summary>
    /// Counts before it raises the event, so that entries are complete even when a wiring calls
    /// Enter again from within.
    /// </summary>
    [Operation] public void Enter()
    {
        Entries++;
        Entered.Raise();
    }
}

/// <summary>
/// No component but a plain object, filled from a named entry under tweens or from an object
/// written in place.
/// </summary>
public sealed class TestStep
{
    [Setting("length")] public float Length { get; set; }
    [Setting("names")] public List<string> Names { get; set; } = [];
}

public sealed class ContentBundleTests : HostTest
{
    /// <summary>
    /// Some of this is wrong on purpose to the tests: lost.png is not packed, Teleport is no known
    /// type, Secret is no setting and Hidden no operation. All the rest must still be built. A
    /// reference such as door.glb#Leaf leads to a node inside the model.
    /// </summary>
    private const string Description = """
        {"format":1,"version":"1","templates":["room"],
         "assets":{"click":{"file":"media/click.ogg","kind":"audio"},"lost":{"file":"media/lost.png","kind":"texture"}},
         "materials":{"steel":{"shader":"Lit","properties":{"_Color":[1,0,0],"_Metallic":1,"_EmissionColor":"#100000"}}},
         "tweens":{"slow":{"length":3.5,"names":["a","b"]}},
         "nodes":[
          {"id":"room","active":true,"tag":"place","position":[0,1,2],"rotation":[0,90,0]},
          {"id":"door","parent":"room","model":"door.glb","materials":{"Oak":"steel"},
           "components":[
            {"id":"near","type":"TestSwitch","settings":{"radius":1.5,"partner":{"ref":"far"},"stops":[[1,2,3],[4,5,6]],"colour":"#FF0000","Secret":"read",
              "hinge":{"ref":"door.glb#Leaf"},"sound":{"ref":"click"},"step":{"ref":"slow"}},
             "events":{"onEnter":[{"target":"far","call":"Play(string)","value":"Open"},{"target":"far","call":"Hidden()"},{"target":"lamp","call":"Active(bool)","value":true},{"target":"app","call":"Play(string)","value":"hello"}],
              "onSpeed":[{"target":"far","call":"Play(float)","pass":true}]}},
            {"id":"far","type":"TestSwitch","enabled":false},
            {"id":"odd","type":"Teleport"}]},
          {"id":"knob","parent":"door.glb#Leaf","position":[0.5,0,0]},
          {"id":"lamp","parent":"room","active":false}]}
        """;

    /// <summary>
    /// The name hides System.IO.File within this class, hence the full name in the call.
    /// </summary>
    private static byte[] File(string name) => System.IO.File.ReadAllBytes(Path.Combine(AppContext.BaseDirectory, "Files", name));

    private static byte[] Zip(string description, params (string Name, byte[] Data)[] files)
    {
        using var stream = new MemoryStream();
        // The archive writes its directory when it is disposed, so this block must close before
        // the stream is turned into an array.
        using (var archive = new ZipArchive(stream, ZipArchiveMode.Create))
        {
            foreach (var (name, data) in files.Prepend(("bundle.json", Encoding.UTF8.GetBytes(description))))
            {
                // An archive being created takes one open entry at a time; the using closes it
                // before the next one begins.
                using var entry = archive.CreateEntry(name).Open();
                entry.Write(data);
            }
        }
        return stream.ToArray();
    }

    /// <summary>
    /// The model is packed under models although Description names it door.glb alone.
    /// </summary>
    private static ContentBundle Open() =>
        ContentBundle.OpenNow(Zip(Description, ("models/door.glb", File("door.glb")), ("media/click.ogg", File("tone.ogg"))), "Test");

    [Fact]
    public void Nodes_settings_and_references_are_as_written()
    {
        var warnings = new List<string>();
        Log.Written += line => warnings.Add(line.Text);
        var room = Open().Templates[0].Create();
        var near = room.FindAll<TestSwitch>()[0];

        Assert.Equal(("room(Clone)", "place", new Vector3(0, 1, 2)), (room.Name, room.Tag, room.LocalPosition));
        // The sound's length is only about half a second, so the differences are added up and held
        // against a tolerance.
        Assert.Equal((1.5f, 0.5f, "untouched"), (near.Distance, near.Sound!.Length, near.Secret),
            (a, b) => MathF.Abs(a.Item1 - b.Item1) + MathF.Abs(a.Item2 - b.Item2) < 0.1f && a.Item3 == b.Item3);
        Assert.Equal([new Vector3(1, 2, 3), new Vector3(4, 5, 6)], near.Stops);
        Assert.Equal(new Colour(1, 0, 0), near.Colour);
        Assert.Equal((3.5f, "b"), (near.Step!.Length, near.Step.Names[1]));
        Assert.Equal("Leaf", near.Hinge!.Name);
        // The knob was hung on the model's own Leaf, the very node the hinge refers to and not a
        // second one like it.
        Assert.Same(near.Hinge, room.FindNode("knob")!.Parent);
        var steel = near.Hinge.Get<MeshRenderer>()!.SharedMaterial!;
        // Setting an emission colour must also switch on the shader keyword that makes it count.
        Assert.Equal(("steel", true), (steel.Name, steel.HasKeyword("_EMISSION")));
        Assert.Equal((false, false), (near.Partner!.Enabled, room.FindNode("lamp")!.Active));
        string[] named = ["lost", "Teleport", "Secret", "Hidden()", "app"];
        // Keeps the words found in some warning; the lists match only if none is missing, and a
        // failure shows which one is.
        Assert.Equal(named, named.Where(word => warnings.Exists(line => line.Contains(word))));
        Assert.DoesNotContain(warnings, line => line.Contains("has no parent") || line.Contains("A bundle has no"));
    }

    [Fact]
    public void Wirings_reach_operations_of_the_same_copy_and_the_app_s_services()
    {
        var service = new TestSwitch();
        // The name app in a wiring is no node of the bundle but is looked up among these services,
        // so it is registered before the bundle is opened.
        ContentBundle.Services["app"] = service;
        var template = Open().Templates[0];
        var (room, other) = (template.Create(), template.Create());
        var near = room.FindAll<TestSwitch>()[0];

        near.Entered.Raise();
        // The wiring has pass set, so the raised 4 reaches Play(float) and is heard as 8.
        near.SpeedChanged.Raise(4);

        Assert.Equal("Open;8;", near.Partner!.Heard);
        Assert.True(room.FindNode("lamp")!.Active);
        Assert.Equal("hello;", service.Heard);
        Assert.Equal("", other.FindAll<TestSwitch>()[0].Partner!.Heard);
    }

    [Fact]
    public void Unloading_takes_the_copies_along_if_asked()
    {
        var bundle = Open();
        // The first value is a copy from the first bundle, the second a whole new bundle, so both
        // ways of unloading can be compared.
        var (kept, taken) = (bundle.Templates[0].Create(), Open());
        bundle.Unload(withObjects: false);
        var room = taken.Templates[0].Create();
        taken.Unload(withObjects: true);
        Host.Run(0.1);
        Assert.Equal((true, false, false), (kept.Exists(), room.Exists(), bundle.Exists()));
    }

    /// <summary>
    /// The name alone decides, by climbing out, by starting at the root or by climbing with
    /// backslashes.
    /// </summary>
    [Theory]
    [InlineData("outside itself", "../evil.png")]
    [InlineData("outside itself", "/etc/evil.png")]
    [InlineData("outside itself", "media\\..\\..\\evil.png")]
    public void Entries_outside_the_archive_are_refused(string reason, string name) =>
        Assert.Contains(reason, Assert.Throws<InvalidDataException>(() => ContentBundle.OpenNow(Zip(Description, (name, [1])), "")).Message);

    /// <summary>
    /// No format, no object at the top, an unknown format, and a text that breaks off.
    /// </summary>
    [Theory]
    [InlineData("{}")]
    [InlineData("[1]")]
    [InlineData("""{"format":2}""")]
    [InlineData("{\"format\":1,")]
    public void Unreadable_descriptions_are_refused(string description) =>
        Assert.Throws<InvalidDataException>(() => ContentBundle.OpenNow(Zip(description), ""));

    [Fact]
    public void Endlessly_nested_nodes_end_somewhere()
    {
        // Each node hangs on the one before, 20,000 deep. Building must stop early, since a stack
        // overflow can't be caught in .NET and would end the whole test run.
        var nodes = string.Join(",", Enumerable.Range(1, 20_000).Select(i => $"{{\"id\":\"{i}\",\"parent\":\"{i - 1}\"}}"));
        var template = ContentBundle.OpenNow(Zip("{\"format\":1,\"templates\":[\"1\"],\"nodes\":[" + nodes + "]}"), "").Templates[0];
        Assert.Equal(257, template.Create().Below().Count());
    }

    [Fact]
    public void Archives_that_swell_without_end_are_refused()
    {
        // Zeros pack very small, so what counts is the size once unpacked. Reading the same entry
        // again counts again: 3 and 6 MB fit into 8, the third reading makes 9.
        using var archive = new BundleArchive(new MemoryStream(Zip(Description, ("media/zeros", new byte[3 << 20]))), most: 8 << 20);
        archive.Read("media/zeros");
        archive.Read("media/zeros");
        Assert.Contains("more than 8 MB", Assert.Throws<InvalidDataException>(() => archive.Read("media/zeros")).Message);
        byte[] packedInBadFaith = Zip(Description, ("media/zeros.txt", new byte[101 << 20]));
        Assert.Contains("more than 100 MB", Assert.Throws<InvalidDataException>(() => ContentBundle.OpenNow(packedInBadFaith, "zeros")).Message);
    }

    [Fact]
    public void Damaged_bundles_fail_with_a_reason_and_never_crash()
    {
        // The fixed seed makes the same damage in each run, so a failure can be repeated.
        var random = new Random(3);
        var whole = Zip(Description, ("models/door.glb", File("door.glb")));
        for (var round = 0; round < 200; round++)
        {
            var file = (byte[])whole.Clone();
            // Overwrites one to nine bytes, the number going up with the round, in a fresh clone
            // of the whole file.
            for (var i = 0; i <= round % 9; i++) file[random.Next(file.Length)] = (byte)random.Next(256);
            // Damage may go unnoticed, and then the templates must also build. Any other exception
            // type leaves the test and fails it.
            try { foreach (var template in ContentBundle.OpenNow(file, "").Templates) template.Create().DestroyNow(); }
            catch (InvalidDataException error) { Assert.StartsWith("The bundle can't be opened", error.Message); }
        }
    }

    [Fact]
    public void Descriptions_with_wrong_values_are_refused_or_built_as_far_as_they_go()
    {
        var random = new Random(11);
        JToken[] wrong = [JValue.CreateNull(), 5, "x", -1e30, new JArray(), new JObject(), new JArray(1, "a"), true];
        for (var round = 0; round < 600; round++)
        {
            var description = JObject.Parse(Description);
            // Leaves out the properties themselves, whose parent is an object and which can't give
            // way to a bare value. What remains are property values and array items.
            var values = description.Descendants().Where(token => token.Parent is not null and not JObject).ToArray();
            var value = values[random.Next(values.Length)];
            // Noted before the replacement, because a token taken out of the tree no longer knows
            // its path there.
            var where = $"{value.Path} = {wrong[round % wrong.Length]}";
            // A clone goes in, so the samples stay out of the tree and serve again; 600 rounds use
            // each of the eight 75 times.
            value.Replace(wrong[round % wrong.Length].DeepClone());
            try
            {
                foreach (var template in ContentBundle.OpenNow(Zip(description.ToString(), ("models/door.glb", File("door.glb"))), "").Templates)
                    template.Create().DestroyNow();
            }
            catch (InvalidDataException) { }
            catch (Exception error) { Assert.Fail($"{where}: {error}"); }
        }
    }
}
