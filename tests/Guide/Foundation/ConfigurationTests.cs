/*
 * Checks how an edition is loaded from a folder: what its files leave out is taken from the
 * editions it is based on or from defaults, mistakes are reported with file and key, and each
 * folder gets its own name on the device. Each test works in a temporary folder that Dispose
 * removes. Read writes the configuration there and loads that folder as the edition, while Make
 * and Write lay out further editions and files below it, which must be in place before Read is
 * called.
 */
using Newtonsoft.Json.Linq;

namespace Lumavo.Tests.Foundation;

public class ConfigurationTests : GuideTest
{
    private readonly string folder = Directory.CreateTempSubdirectory("lumavo-edition-").FullName;

    /// <summary>
    /// Gives a file its project name, so that a case fails over the line under test and not over a
    /// missing name.
    /// </summary>
    private const string Least = "\"projectName\": \"x\"";

    public override void Dispose()
    {
        // Links that a test has made in here are removed as links; the folders they point to,
        // among them the real editions, keep their content.
        Directory.Delete(folder, recursive: true);
        base.Dispose();
    }

    [Fact]
    public void The_demo_edition_names_every_setting_that_is_read_and_fills_every_colour()
    {
        var edition = Edition.Load("demo");
        var named = JObject.Parse(File.ReadAllText(Path.Combine(edition.Folder, Edition.ConfigurationFile)));
        // Inherited fields are left out; only those that ProjectConfiguration declares itself have
        // to be named in the demo file.
        var fields = SettingsFile.FieldsOf(typeof(ProjectConfiguration)).Where(field => field.DeclaringType == typeof(ProjectConfiguration));
        // Works in one direction: a field missing from the file fails the test, an entry in the
        // file without such a field doesn't.
        Assert.Empty(fields.Select(field => field.Name).Except(named.Properties().Select(entry => entry.Name)));
        Assert.Equal(AppFlow.SelfGuided, edition.Configuration.appFlow);
        // A colour that a theme leaves out shows as black, so a colour other than black proves
        // that the theme has filled it.
        Assert.All(Enum.GetValues<ColorName>(), name => Assert.NotEqual(Colour.Black, edition.Configuration.theme!.GetColor(name)));
        Assert.Equal(69, edition.Configuration.theme!.GetTextClass("Body")!.Style.LineHeight);
    }

    [Fact]
    public void What_a_file_leaves_out_keeps_its_default()
    {
        // The remark after the closing brace is part of the test: the reader has to accept it.
        var configuration = Read($"{{ {Least}, \"maxMarkerScanDistance\": 2 }} // the rest as usual").Configuration;
        Assert.Equal(2, configuration.maxMarkerScanDistance);
        Assert.Equal("/UI/Popup Canvas", configuration.notificationPath);
        Assert.NotNull(configuration.theme!.GetTextClass("Body"));
    }

    [Fact]
    public void Colours_that_a_theme_leaves_out_show_as_black()
    {
        var theme = new ThemeConfiguration { colors = [new("PopupBackgroundColor", Colour.White)] };
        // OnLoaded fills the list up: one colour is given, 27 are added in black, which makes 28.
        theme.OnLoaded();
        Assert.Equal(28, theme.colors.Count);
        Assert.Equal((Colour.White, Colour.Black), (theme.GetColor(ColorName.PopupBackgroundColor), theme.GetColor(ColorName.ViewForegroundColor)));
    }

    /// <summary>
    /// Each case is another kind of mistake. 99999999999 is whole but beyond the 2147483647 of an
    /// int, and gets the same answer as a fraction. The quoted "7" must be refused although .NET's
    /// own enum parsing accepts numbers as text. In a list, the message names the position too,
    /// counted from 0.
    /// </summary>
    [Theory]
    [InlineData("\"targetFPs\": 60", "\"targetFPs\" is no setting; did you mean \"targetFPS\"?")]
    [InlineData("\"targetFPS\": 59.5", "\"targetFPS\" should be a whole number, not 59.5.")]
    [InlineData("\"targetFPS\": 99999999999", "\"targetFPS\" should be a whole number, not 99999999999.")]
    [InlineData("\"allowPortrait\": \"yes\"", "\"allowPortrait\" should be true or false, not \"yes\".")]
    [InlineData("\"appFlow\": \"Alone\"", "\"appFlow\" should be one of Guided, SelfGuided, SelfGuidedWithoutMap, not \"Alone\".")]
    [InlineData("\"appFlow\": \"7\"", "\"appFlow\" should be one of Guided, SelfGuided, SelfGuidedWithoutMap, not \"7\".")]
    [InlineData("\"onboardingScreenOrder\": [\"Camera\", 1]", "\"onboardingScreenOrder[1]\" should be one of FineLocation, Camera, Microphone, Album, Complete, not 1.")]
    [InlineData("\"mapStartingLat\": \"54,6\"", "\"mapStartingLat\" should be decimal degrees in quotes, from \"-90\" to \"90\".")]
    [InlineData("\"cmsOrigin\": \"file:///etc\"", "\"cmsOrigin\" should be an http or https address, or empty.")]
    public void A_mistake_names_file_key_and_what_was_expected(string line, string problem)
    {
        var error = Assert.Throws<SettingsException>(() => Read($"{{ {Least}, {line} }}"));
        Assert.Equal($"{Path.Combine(folder, Edition.ConfigurationFile)}: {problem}", error.Message);
    }

    /// <summary>
    /// These have no single wrong value to point at: text that breaks off, a list instead of an
    /// object, a key given twice, a project name that would lead out of its folder, and a base that
    /// doesn't exist. Only the start of the message, the path, is checked.
    /// </summary>
    [Theory]
    [InlineData("{ \"projectName\": ")]
    [InlineData("[]")]
    [InlineData("{ \"projectName\": \"a\", \"projectName\": \"b\" }")]
    [InlineData("{ \"projectName\": \"../a\" }")]
    [InlineData("{ \"basedOn\": \"nobody\" }")]
    public void A_file_that_is_broken_as_a_whole_is_refused_by_name(string text) =>
        Assert.StartsWith(folder, Assert.Throws<SettingsException>(() => Read(text)).Message);

    /// <summary>Without a word, texts or boards would be missing later, and nobody knew why.</summary>
    [Theory]
    [InlineData("terms.csv", "", "empty")]
    [InlineData("terms.csv", "Term,en\nHall,\"The hall\nDoor,\"The door\"\n", "line 2")]
    [InlineData("markers.json", "[{\"name\": \"101\",\n \"width\"]", "line 2")]
    public void A_broken_file_of_texts_or_boards_is_named_at_the_start(string name, string text, string place)
    {
        File.WriteAllText(Path.Combine(folder, name), text);
        // Loading and defining the scene both stand inside the check, so either step may be the
        // one that refuses the file.
        string message = Assert.Throws<SettingsException>(() => MainScene.Define(Read($"{{ {Least} }}"))).Message;
        Assert.StartsWith(Path.Combine(folder, name), message);
        Assert.Contains(place, message);
    }

    [Fact]
    public void A_comma_that_moves_texts_into_other_languages_is_named_by_file_and_term()
    {
        string sheet = Path.Combine(folder, Edition.TermsFile);
        // The header has four columns, the last without a language. Hall has one field too many,
        // but the surplus is empty, and Door has too few; both pass. The unquoted comma in Ship
        // moves "Schiff" into the nameless fourth column, and this alone is worth a warning.
        File.WriteAllText(sheet, "Term,en,de,\nHall,\"Hall, great\",Halle,,\nShip,Ship, old,Schiff\nDoor,Door\n");
        var warnings = new List<string>();
        Log.Written += line => warnings.Add(line.Text);
        Read($"{{ {Least} }}").OpenTexts();
        Assert.StartsWith($"{sheet}: the texts of \"Ship\" ", Assert.Single(warnings));
        Assert.Equal("Halle", Localisation.Translate("Hall", "de"));
    }

    /// <summary>The lowest is built on the highest again: there the circle ends.</summary>
    [Fact]
    public void What_an_edition_leaves_out_comes_from_those_on_which_it_is_built_down_to_the_last()
    {
        // The base ".." of low is the test's own folder, so the chain runs from there to middle,
        // to low and back to its beginning. Loading must stop there and put the shared folder
        // last. The blank and the umlaut in the middle one try out paths that need escaping.
        string low = Make("low", """{"basedOn": "..", "projectName": "low", "appName": "Low", "eventsAddress": "/feeds/events.xml"}""");
        string middle = Make("in the middle/ü", """{"basedOn": "../../low", "projectName": "middle", "appName": "Middle"}""");
        // The password has no rival further up and reaches the top edition; the name here loses
        // against "High".
        Write("low/configuration.local.json", """{"clientLoginPassword": "shared", "appName": "Low, here"}""");
        Write("low/boards.json", "{}");
        Write("low/feeds/events.xml", "");
        Write("low/tour.json", "low");
        Write("in the middle/ü/tour.json", "middle");
        Write("low/theme.json", """{"colors": {"AccentColor": "#000001", "WayColor": "#000001"}, "textClasses": [{"className": "Title", "fontSize": 70, "fontWeight": 800}]}""");
        Write("in the middle/ü/theme.json", """{"colors": {"WayColor": "#000002"}, "textClasses": [{"className": "Title", "fontSize": 50}]}""");
        var edition = Read("""{"basedOn": "in the middle/ü", "appName": "High"}""");

        Assert.Equal([folder, middle, low, Edition.Shared], edition.Folders);
        Assert.Equal(("middle", "High", "shared"), (edition.Configuration.projectName, edition.Configuration.appName, edition.Configuration.clientLoginPassword));
        // Both lower editions have a tour.json; the one nearer to the top wins.
        Assert.Equal("middle", Resources.Load<string>("tour"));
        Assert.Equal(Path.Combine(low, "boards.json"), edition.PathOf("boards.json"));
        // The address was set in low, and only low has the file. It is looked up along the chain
        // like any other file and becomes a file address.
        Assert.Equal(new Uri(Path.Combine(low, "feeds/events.xml")).AbsoluteUri, SettingAddress.Resolve(edition.Configuration.eventsAddress));

        ThemeConfiguration theme = edition.Configuration.theme!, demo = Edition.Load("demo").Configuration.theme!;
        // Colours are merged one by one: AccentColor comes from low, while middle overrides
        // WayColor.
        Assert.Equal((Colour.Hex("#000001"), Colour.Hex("#000002")), (theme.GetColor("AccentColor"), theme.GetColor("WayColor")));
        Assert.Equal(demo.GetColor(ColorName.ViewForegroundColor), theme.GetColor(ColorName.ViewForegroundColor));
        Assert.Equal(demo.textClasses.Select(text => text.className), theme.textClasses.Select(text => text.className));
        // A text class is replaced as a whole. The Title of middle gives only a size, so the
        // weight is 400 and not the 800 that low has set.
        Assert.Equal((50, 400), (theme.GetTextClass("Title")!.fontSize, theme.GetTextClass("Title")!.fontWeight));
    }

    [Fact]
    public void Without_a_map_there_is_no_small_one_either() =>
        Assert.False(Read("""{"basedOn": "cabinet", "appFlow": "SelfGuidedWithoutMap"}""").Configuration.useMiniMap);

    [Fact]
    public void An_unknown_edition_is_answered_with_the_known_ones() =>
        Assert.Contains("demo", Assert.Throws<SettingsException>(() => Edition.Load("no-such-edition")).Message);

    [Fact]
    public void An_edition_is_the_same_app_however_its_folder_is_written()
    {
        string editions = Path.GetDirectoryName(Edition.Shared)!, link = Path.Combine(folder, "link");
        Directory.CreateSymbolicLink(link, editions);
        string fromHere = Path.GetRelativePath(Environment.CurrentDirectory, editions);
        // A bare name, a closing slash, a full path, a relative one with a detour and a link all
        // lead to the same folder, so all must give the plain name.
        Assert.All(["demo", "demo/", Path.Combine(editions, "demo"), $"{fromHere}/cabinet/../demo/", Path.Combine(link, "demo")],
            written => Assert.Equal("demo", Edition.NameOnDevice(written)));

        string own = Make("mine/demo");
        // Having the same last name as a known edition isn't enough: a folder elsewhere gets eight
        // hexadecimal digits added, which keeps the two apart on one device.
        Assert.Matches("^demo-[0-9a-f]{8}$", Edition.NameOnDevice(own));
        Directory.CreateSymbolicLink(Path.Combine(folder, "way"), Path.Combine(folder, "mine"));
        // The link stands in the middle of the path here, not at its end, and still has to be
        // followed before the name is formed.
        Assert.Equal(Edition.NameOnDevice(own), Edition.NameOnDevice(Path.Combine(folder, "way", "demo") + "/"));
    }

    [Fact]
    public void No_two_editions_are_the_same_app()
    {
        string tooLong = new('ج', 120);
        // The names are close on purpose: they differ in case only, in the parent folder, in a
        // character that file names may not allow, or in the last of 121 characters. The long ones
        // take 241 bytes in UTF-8; with nine for the added digits and eight for "-backend" that
        // would be 258, more than the 255 that many file systems allow, so they must be shortened
        // and still differ.
        string[] names = [.. ((string[])["harbour", "Harbour", "other/harbour", "a:b", "a_b", "جولة", "جولة 2", tooLong + "1", tooLong + "2"]).Select(name => Edition.NameOnDevice(Make(name)))];
        Assert.Equal(names.Length, names.Distinct(StringComparer.OrdinalIgnoreCase).Count());
        // The stand-in server has a longer name still.
        Assert.All(names, name => Directory.CreateDirectory(Path.Combine(folder, "device", name + "-backend")));
    }

    [Fact]
    public void Secrets_of_this_machine_stand_in_a_file_of_their_own()
    {
        // The local file has to lie beside the configuration before Read, as it is taken in while
        // the edition loads.
        File.WriteAllText(Path.Combine(folder, Edition.LocalConfigurationFile), "{ \"defaultCMSAccessToken\": \"secret\" }");
        Assert.Equal("secret", Read($"{{ {Least} }}").Configuration.defaultCMSAccessToken);
    }

    [Fact]
    public void The_copy_changes_alone_but_shares_its_lists()
    {
        var stored = new ProjectConfiguration();
        var copy = (ProjectConfiguration)stored.Clone();
        copy.showOnlyHomeModeStations = true;
        // The clone is shallow: the flag belongs to the copy, but both hold the same list, so
        // removing one of five entries here leaves four in the stored configuration too. Replace a
        // list in a copy instead of changing it.
        copy.onboardingScreenOrder.RemoveAt(0);
        Assert.False(stored.showOnlyHomeModeStations);
        Assert.Equal(4, stored.onboardingScreenOrder.Count);
    }

    /// <summary>
    /// The first two parts of the identifier are dropped, dots become hyphens, and 15 characters
    /// are the limit. In the last case the cut leaves "abcdefghijklmn-", and the hyphen at the end
    /// goes as well, which makes 14.
    /// </summary>
    [Theory]
    [InlineData("com.lumavo.city.guide.app", "city-guide-app")]
    [InlineData("com.lumavo.abcdefghijklmno.x", "abcdefghijklmno")]
    [InlineData("com.lumavo.abcdefghijklmn.x", "abcdefghijklmn")]
    public void The_name_among_peers_is_short(string identifier, string name) =>
        Assert.Equal(name, new ProjectConfiguration { appIdentifier = identifier }.GetMultipeerName());

    /// <summary>
    /// Returns the folder, not the file, since that is what an edition is loaded or named by. The
    /// empty configuration will do where only the name matters.
    /// </summary>
    private string Make(string name, string configuration = "{}")
    {
        Write(Path.Combine(name, Edition.ConfigurationFile), configuration);
        return Path.Combine(folder, name);
    }

    private void Write(string name, string text)
    {
        string path = Path.Combine(folder, name);
        // The name may contain folders that don't exist yet; writing would fail without them.
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }

    /// <summary>
    /// Loads by path instead of by name, and replaces the configuration of an earlier call in the
    /// same test.
    /// </summary>
    private Edition Read(string configuration)
    {
        File.WriteAllText(Path.Combine(folder, Edition.ConfigurationFile), configuration);
        return Edition.Load(folder);
    }
}
