/*
 * Shows how a ParseLocalJsons component turns three JSON files in the data folder into the one
 * shared DataConfig.main. The constructor adds the reader to a node and takes over Http.Handler,
 * so that file addresses are answered from disk and the others with made-up content. Read then
 * sets the state of all three files, waits for the parser, and the test looks at the result
 * through Stone. Since that object is reached through a static member, a second Read within one
 * test shows what the stone before leaves behind.
 */
namespace Lumavo.Tests.Editions;

/// <summary>What the guide learns of a stone from the files that its host has written.</summary>
public sealed class StoneTests : HostTest
{
    private readonly ParseLocalJsons reader = new();
    /// <summary>
    /// Holds the addresses requested outside the disk, in the order they came in. The handler adds
    /// to it under a lock; tests look at it only once Read has waited for the parser.
    /// </summary>
    private readonly List<string> asked = [];

    public StoneTests()
    {
        LeaveTestRunner();
        new Node("Reader").Add(reader);
        Host.Run(0.1);
        // Unequal sides let a test recognise this picture by its size and notice if width and
        // height were swapped.
        byte[] picture = new Texture(4, 3).EncodePng();
        Http.Handler = async (call, _) =>
        {
            // Files are answered before the address is noted, so the reader's own three files
            // never show up in asked.
            if (call.Address.StartsWith("file:", StringComparison.Ordinal)) return await ReadFile(new Uri(call.Address).LocalPath);
            lock (asked) asked.Add(call.Address);
            // The address decides the answer: "missing" gives a 404, an ending in "text" gives a
            // success whose bytes are no picture, and the rest gets the PNG, even where a sound
            // was wanted.
            return call.Address.Contains("missing")
                ? new(HttpOutcome.HttpError, 404, [], "Not found", null)
                : new(HttpOutcome.Success, 200, call.Address.EndsWith("text") ? "Hello"u8.ToArray() : picture, null, null);
        };
    }

    private static DataConfig Stone => DataConfig.main!;

    /// <summary>
    /// A file that isn't there becomes a connection error with status 0, so the reader meets it as
    /// a failed request and not as an exception.
    /// </summary>
    private static Task<HttpAnswer> ReadFile(string path) => Task.FromResult(File.Exists(path)
        ? new HttpAnswer(HttpOutcome.Success, 200, File.ReadAllBytes(path), null, null)
        : new HttpAnswer(HttpOutcome.ConnectionError, 0, [], "No such file", null));

    /// <summary>
    /// Null stands for a file that doesn't exist: an earlier one is deleted, so nothing from a
    /// previous call can leak into this one.
    /// </summary>
    private void Read(string? settings = null, string? person = null, string? place = null, bool needsFacadeOnly = false)
    {
        Write("tmp_settings.json", settings);
        Write("tmp_stone.json", person);
        Write("tmp_firebase.json", place);
        Await(needsFacadeOnly ? reader.ParseForFacade() : reader.ParseJsons());

        static void Write(string name, string? text)
        {
            string path = Path.Combine(Files.DataFolder, name);
            if (text is null) File.Delete(path);
            else File.WriteAllText(path, text);
        }
    }

    /// <summary>
    /// The fallback "en" applies only to a file that could be parsed, be the entry unknown, as "DE"
    /// is, or left out. A broken or absent file leaves the language null.
    /// </summary>
    [Theory]
    [InlineData("""{"language": "de"}""", "de")]
    [InlineData("""{"language": "DE"}""", "en")]
    [InlineData("{}", "en")]
    [InlineData("{broken", null)]
    [InlineData(null, null)]
    public void The_language_is_German_only_by_its_exact_name(string? settings, string? language)
    {
        Read(settings);
        Assert.Equal(language, Stone.myglobalvariables.language);
    }

    [Fact]
    public void Where_the_facade_stands_is_known_only_with_an_anchor()
    {
        const string overlays = """ "overlays": [{"position": [1, 2], "quaternion": [0, 0.5, 0, 1], "scale": [2, 2, 2]}] """;
        // With two dollar signs, two braces enclose a value; the third brace on each side is text
        // and makes the JSON object.
        Read(place: $$"""{{{overlays}}}""");
        Assert.Null(Stone.myfassadeImage.spatialanchorid);
        Assert.Null(Stone.myfassadeImage.position);

        // An empty anchor still counts, as it is the presence of the key that decides. The two
        // coordinates are filled up to 1, 2, 0; 12.9 is cut to 12, not rounded to 13; and the
        // quoted "7" is read as a number.
        Read(place: $$"""{"spatial_anchor_id": "", {{overlays}}, "counter_condulences": 12.9, "stone_id": "7"}""");
        Assert.Equal("", Stone.myfassadeImage.spatialanchorid);
        Assert.Equal([1, 2, 0], Stone.myfassadeImage.position!);
        Assert.Equal([0, 0.5f, 0, 1], Stone.myfassadeImage.rotation!);
        Assert.Equal((12, 7), (Stone.myglobalvariables.candlecounter, Stone.myglobalvariables.stoneID));
    }

    [Fact]
    public void A_candle_burns_only_at_the_stone_where_it_was_lit()
    {
        Read(place: """{"candleLighted": true}""");
        Assert.True(Stone.myglobalvariables.candlestatus);
        // The key is absent now, which has to put the status back to false instead of leaving the
        // true of the stone before.
        Read(place: "{}");
        Assert.False(Stone.myglobalvariables.candlestatus);
    }

    [Fact]
    public void What_cannot_be_had_leaves_its_place_empty_and_an_empty_address_has_none()
    {
        // Mixes usable addresses with empty, absent and failing ones, so that one read shows for
        // each section whether an entry is dropped or kept without its picture or sound.
        Read(person: """
            {"meta": {"person": {"vorname": "Hanna", "portrait_bild": "https://stones.example/portrait"}},
             "adresse": {"adresse": {"verlegestellenbild": {"url": "https://stones.example/pavement"}, "fassaden_bilder": [{"url": "https://stones.example/old"}, {"url": "https://stones.example/older"}]}},
             "basale_info": {"gallerie_elemente": []},
             "swipestory": {"titel": "Rolls", "gallerie_elemente": [
               {"bild": {"url": "https://stones.example/1"}, "audio": {}}, {"bild": {"url": ""}, "audio": {"url": "https://stones.example/missing"}},
               {"bild": {"url": "https://stones.example/3"}, "audio": {"url": "https://stones.example/missing"}}]},
             "bilder_gallerie": {"gallerie_elemente": [{"bild": {"url": ""}}, {"bild": {"beschreibung": "Lost"}}, {"bild": {"url": "https://stones.example/missing", "beschreibung": "Gone"}},
               {"bild": {"url": "https://stones.example/text", "beschreibung": "No picture"}}]},
             "audio_story": {"url": "https://stones.example/picture", "titel": "No sound"}}
            """);
        // The space after the first name stays even though the file gives nothing to follow it.
        Assert.Equal("Hanna ", Stone.basicInfo.stonename);
        Assert.Equal((4, 3), (Stone.basicInfo.portraitTexture!.Width, Stone.basicInfo.portraitTexture.Height));
        // An empty list gives one entry with empty text, not an empty array.
        Assert.Equal([""], Stone.arrayBasaleInfo!.Select(info => info.basaletext));
        var page = Assert.Single(Stone.arraySwipeStory!);
        Assert.NotNull(page.swipestoryImage);
        Assert.Null(page.swipestoryAudio);
        Assert.Equal("Rolls", Stone.contenttitles.swipestoryTitle);
        // The entry with neither address nor description is dropped. The other three keep their
        // order and their text, with a null picture, whether the address was absent, answered with
        // 404 or led to bytes that are no picture.
        Assert.Equal([("Lost", null), ("Gone", null), ("No picture", null)], Stone.arrayBildGallery!.Select(item => (item.descriptionText, item.bildGalleryImage)));
        // The request succeeds but delivers a PNG, so there is no sound, while the title is kept.
        Assert.Equal(("No sound", null), (Stone.contenttitles.audiostoryTitle, Stone.AS.audiostoryAudio));
        Assert.NotNull(Stone.myfassadeImage.fassadeImage);
        Assert.DoesNotContain("https://stones.example/older", asked);
    }

    [Fact]
    public void Who_puts_up_the_facade_waits_for_no_other_picture()
    {
        Read(
            person: """
                {"meta": {"person": {"vorname": "Hanna", "portrait_bild": "https://stones.example/portrait"}},
                 "adresse": {"adresse": {"fassaden_bilder": [{"url": "https://stones.example/old"}]}}, "audio_story": {"url": "https://stones.example/voice"}}
                """,
            place: """{"spatial_anchor_id": "street"}""",
            needsFacadeOnly: true);
        // Comparing the whole list proves that neither portrait nor voice had been requested by
        // the time the parser was done.
        Assert.Equal(["https://stones.example/old"], asked);
        Assert.Equal((true, "street"), (Stone.myfassadeImage.fassadeImage.Exists(), Stone.myfassadeImage.spatialanchorid));
    }

    [Fact]
    public void A_broken_file_keeps_nothing_from_the_next()
    {
        // The person file breaks off in the middle; settings and place must arrive all the same.
        Read("""{"language": "de"}""", """{"meta": {"person": """, """{"stone_id": 3}""");
        Assert.Equal(("de", 3), (Stone.myglobalvariables.language, Stone.myglobalvariables.stoneID));
    }

    [Fact]
    public void The_next_stone_frees_the_pictures_of_the_last_and_knows_nothing_of_it()
    {
        Read(person: """{"meta": {"person": {"vorname": "Hanna", "portrait_bild": "https://stones.example/portrait"}}}""");
        // Taken before the next read, which replaces the field; otherwise there would be no way to
        // ask the old texture whether it was destroyed.
        var portrait = Stone.basicInfo.portraitTexture!;
        Read();
        Host.Run(0.1);
        Assert.True(portrait.IsDestroyed);
        Assert.Null(Stone.basicInfo.stonename);
    }
}
