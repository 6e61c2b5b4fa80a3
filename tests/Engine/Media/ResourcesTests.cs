/*
 * Loads texts, sounds, settings and models by path through Resources from two folders that the
 * constructor fills and registers. Some names occur in both folders or with several endings, so
 * the tests can tell which file is chosen. Others check that loaded objects are shared, that
 * broken settings are reported, and that freeing spares what is held. Loading later and freeing
 * need the host to run before they end.
 */
namespace Lumavo.Engine.Tests;

public sealed class ResourcesTests : HostTest
{
    private sealed class Settings : ConfigurationObject
    {
        public string Colour { get; set; } = "";
        /// <summary>
        /// Set by OnLoaded alone, so true proves that the call was made.
        /// </summary>
        public bool IsReady { get; private set; }
        protected internal override void OnLoaded() => IsReady = true;
    }

    public ResourcesTests()
    {
        var (first, second) = (Path.Combine(Files.DataFolder, "first"), Path.Combine(Files.DataFolder, "second"));
        (string Folder, string Name, string Text)[] written =
        [
            (first, "Texts/Hello.txt", "hello"), (second, "Texts/Hello.txt", "hidden"), (second, "Texts/Other.txt", "other"),
            (first, "Settings.json", """{"Colour":"red"}"""), (first, "Broken.json", "{"),
            (first, "Models/Chair.bin", "raw"), (first, "Models/Chair.gltf", "{}"), (first, "Models/Notes.xyz", ""),
        ];
        foreach (var (folder, name, text) in written)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(folder, name))!);
            File.WriteAllText(Path.Combine(folder, name), text);
        }
        // Comes after the loop, which creates the folder Texts. "Hello" is now both a text and a
        // sound.
        File.Copy(Path.Combine(AppContext.BaseDirectory, "Files", "tone.ogg"), Path.Combine(first, "Texts", "Hello.ogg"));
        // The order is the order of search: "first" hides what has the same name in "second".
        Resources.Folders.AddRange([first, second]);
    }

    [Fact]
    public void The_first_folder_wins_and_the_kind_picks_the_file()
    {
        Assert.Equal("hello", Resources.Load<string>("Texts/Hello"));
        Assert.Equal(0.5f, Resources.Load<AudioClip>("Texts/Hello")!.Length, 0.1f);
        // Upper and lower case must match, even where the disk would not care.
        Assert.Null(Resources.Load<string>("texts/hello"));
        Assert.Null(Resources.Load<string>("../Texts/Hello"));
        // Both folders are gathered, but "Hello" appears once, from the first.
        Assert.Equal(["hello", "other"], Resources.LoadAll<string>("Texts"));
    }

    [Fact]
    public void What_lies_beside_a_model_does_not_hide_it()
    {
        // The list leaves out Chair.bin and Notes.xyz. FindFile prefers the model to the raw data
        // beside it, yet still finds a file of unknown kind when it is the only one of that name.
        Assert.Equal([("Models/Chair", typeof(Template))], Resources.List("Models"));
        Assert.Equal("Chair.gltf", Path.GetFileName(Resources.FindFile("Models/Chair")));
        Assert.Equal("Notes.xyz", Path.GetFileName(Resources.FindFile("Models/Notes")));
    }

    [Fact]
    public void The_same_path_gives_the_same_object_at_once_and_later()
    {
        var clip = Resources.Load<AudioClip>("Texts/Hello");
        AudioClip? later = null;
        async void Load() => later = await Resources.LoadLater<AudioClip>("Texts/Hello");
        Load();
        Host.Run(0.1);
        Assert.Same(clip, later);
    }

    [Fact]
    public void What_nobody_else_holds_is_found_though_memory_is_tidied_meanwhile()
    {
        // The clip is not kept, so the collection forced during the second load may take it away;
        // that load must bring a usable clip all the same.
        Resources.Load<AudioClip>("Texts/Hello");
        var later = Await(Resources.LoadLater<AudioClip>("Texts/Hello", _ => GC.Collect()));
        Assert.Equal(0.5f, later!.Length, 0.1f);
    }

    [Fact]
    public void Settings_hear_that_they_were_read_and_broken_ones_are_reported()
    {
        var settings = Resources.Load<Settings>("Settings")!;
        Assert.Equal(("red", true), (settings.Colour, settings.IsReady));

        // A lone "{" is no complete JSON. The caller gets null and no exception, and the reported
        // error names the file.
        Assert.Null(Resources.Load<Settings>("Broken"));
        Assert.Contains("Broken", TakeErrors());
    }

    [Fact]
    public void Freeing_takes_a_frame_and_spares_what_is_used()
    {
        var clip = Resources.Load<AudioClip>("Texts/Hello");
        var freeing = Resources.FreeUnused();
        Assert.False(freeing.IsCompleted);
        Host.Run(0.1);
        Assert.True(freeing.IsCompleted);
        // Using the clip here also keeps it reachable while the freeing runs.
        Assert.Same(clip, Resources.Load<AudioClip>("Texts/Hello"));
    }
}
