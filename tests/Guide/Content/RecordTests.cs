/*
 * Tests the tour's records and their JSON text: writing, reading back, copying for a save,
 * defaults for foreign texts, refusals, and the rules by which records compare and name their
 * medium. Tests that need a small valid tour take it from Root, which other tests use too. Write
 * loads a tour into the static Database and returns its text, so it replaces whatever was loaded.
 * Fill and PartsBelow walk the record types by reflection and thereby cover fields that are added
 * later.
 */
using System.Collections;
using System.Numerics;
using System.Reflection;
using Newtonsoft.Json.Linq;

namespace Lumavo.Tests.Content;

public class RecordTests : ContentTest
{
    [Fact]
    public void A_written_database_reads_back_and_writes_the_same_text()
    {
        var root = Root(stations: 3);
        root.projectSpecificFields["podcastURL"] = "https://example.com/";
        // Values that are easily lost on the way: a colour part above 1, a rotation that isn't
        // trivial and a number small enough to be written with an exponent.
        root.scenes[0].cameraAdjustment.color = new(2, 0, 0.3f);
        root.stations[0].anchorPose.eunRotation = Quaternion.CreateFromYawPitchRoll(1.1f, 0.3f, -0.7f);
        root.stations[1].mainCloudAnchor = new() { offsetToMain = new() { x = 1e-5f } };
        string text = Write(root);
        Assert.Equal(text, Write(Await(Database.ParseJSON(text))!));
    }

    /// <summary>Whoever gives a record a new field needn't think of the copy that is written down.</summary>
    [Fact]
    public void A_save_holds_every_field_and_nothing_that_is_still_being_changed()
    {
        var root = (DataRoot)Fill(typeof(DataRoot), new());
        string text = DatabaseText.Write(root);
        // Any field that the copy forgets keeps its default and changes the text, since Fill has
        // put a value of its own nearly everywhere.
        var copy = Await(DatabaseSnapshot.Of(root));
        Assert.Equal(text, DatabaseText.Write(copy));

        // Records call themselves equal by their ids, so parts have to be compared by reference to
        // find out whether the copy shares one with the original. A shared part could change while
        // the copy is being written.
        var own = PartsBelow(root).ToHashSet(ReferenceEqualityComparer.Instance);
        Assert.DoesNotContain(PartsBelow(copy), own.Contains);
    }

    [Fact]
    public void The_text_has_the_keys_numbers_and_vectors_of_the_stored_format()
    {
        var root = Root(stations: 1);
        // Leading capitals are lowered up to the one that begins the next word: URLKey becomes
        // urlKey, and EN, being all capitals, becomes en.
        root.projectSpecificFields = new() { ["URLKey"] = "x", ["EN"] = "x" };
        root.scenes[0].cameraAdjustment.color = new(2, 0, 0);
        root.scenes[0].objects[0].scale = 0.00001f;
        string text = Write(root);

        Assert.StartsWith("{\n  \"version\": 0,\n  \"scenes\": [\n    {\n      \"version\": 1,\n      \"sceneID\": \"001\",", text.ReplaceLineEndings("\n"));
        Assert.Contains("\"scale\": 1E-05", text);
        // A whole number in a float field keeps its decimal place, 0.0 and not 0.
        Assert.Contains("\"showSceneDistance\": 0.0", text);
        var json = JObject.Parse(text);
        Assert.Equal(["urlKey", "en"], ((JObject)json["projectSpecificFields"]!).Properties().Select(entry => entry.Name));
        // A colour is written as a vector together with what is derived from it: for (2, 0, 0) the
        // length 2, its square 4 and the direction (1, 0, 0).
        Assert.Equal("""{"x":2.0,"y":0.0,"z":0.0,"normalized":{"x":1.0,"y":0.0,"z":0.0,"magnitude":1.0,"sqrMagnitude":1.0},"magnitude":2.0,"sqrMagnitude":4.0}""",
            json["scenes"]![0]!["cameraAdjustment"]!["color"]!.ToString(Newtonsoft.Json.Formatting.None));
        // A scene stands in full both in the list of scenes and below its station, not as a mere
        // id there.
        Assert.Equal(json["scenes"]![0]!["objects"]!, json["stations"]![0]!["scenes"]![0]!["objects"]!, JToken.EqualityComparer);
    }

    [Fact]
    public void Foreign_texts_load_with_defaults_for_what_is_missing_null_or_unknown()
    {
        // SCENES in capitals is still recognised, unknown keys are skipped with all that is below
        // them, and a null leaves an empty list or text where the code expects one.
        var root = Await(Database.ParseJSON("""
            {"surprise": 1, "SCENES": [{"sceneID": "007", "objects": null, "titleTerm": null, "later": {"a": [1]}}],
             "stations": [{"stationID": "001", "scenes": null, "tags": null, "mainCloudAnchor": null}], "projectSpecificFields": null}
            """))!;
        Database.LoadFromParsedJSON(root);
        // This default is true, so a missing key must not be read as false.
        Assert.True(root.scenes[0].useVedirMode);
        Assert.Empty(root.scenes[0].objects);
        Assert.Equal("", root.scenes[0].titleTerm);
        Assert.Null(root.scenes[0].cameraAdjustment.properties);
        Assert.False(root.stations[0].HasTag(Tag.OnSite));
        Assert.Empty(root.projectSpecificFields);
    }

    [Fact]
    public void A_scene_that_a_station_names_in_vain_is_told()
    {
        var warnings = new List<string>();
        Log.Written += line => warnings.AddRange(line.Kind == LogKind.Warning ? [line.Text] : []);
        // The second id has the letter O in the place of a zero. The first resolves, so there is a
        // single warning, naming the scene and the station.
        Database.LoadFromParsedJSON(Await(Database.ParseJSON("""
            {"scenes": [{"sceneID": "001"}], "stations": [{"stationID": "101", "scenes": [{"sceneID": "001"}, {"sceneID": "0O1"}]}]}
            """)));
        Assert.Contains("0O1 of station 101", Assert.Single(warnings));
    }

    /// <summary>
    /// A null where a number must stand, a text that breaks off, a bare null and something that
    /// isn't JSON are treated alike: the result is null and an error is logged.
    /// </summary>
    [Theory]
    [InlineData("""{"stations": [{"stationIDInt": null}]}""")]
    [InlineData("""{"stations": [""")]
    [InlineData("null")]
    [InlineData("no database")]
    public void A_text_that_is_no_database_is_refused(string text)
    {
        Assert.Null(Await(Database.ParseJSON(text)));
        Assert.StartsWith("Can't parse JSON:", TakeErrors());
    }

    /// <summary>
    /// The order is image, video, prefab, audio, glTF, and the first address that isn't empty wins.
    /// A video counts as looping by the part _VideosLooping_ in its path, in exactly these
    /// capitals. With no address at all the answer is an image with an empty path.
    /// </summary>
    [Theory]
    [InlineData("a", "b", "", "", "", ObjectAssetType.Image, "a")]
    [InlineData("", "x/a_VideosLooping_1", "", "", "", ObjectAssetType.VideoLoop, "x/a_VideosLooping_1")]
    [InlineData("", "x/a_videoslooping_1", "p", "", "", ObjectAssetType.Video, "x/a_videoslooping_1")]
    [InlineData("", "", "p", "s", "g", ObjectAssetType.Prefab, "p")]
    [InlineData("", "", "", "s", "g", ObjectAssetType.Audio, "s")]
    [InlineData("", "", "", "", "g", ObjectAssetType.Gltf, "g")]
    [InlineData("", "", "", "", "", ObjectAssetType.Image, "")]
    public void The_first_address_decides_what_an_object_is(string image, string video, string prefab, string audio, string gltf, ObjectAssetType kind, string path)
    {
        var item = new SceneObjectRecord { imagePath = image, videoPath = video, prefabPath = prefab, audioPath = audio, gltfPath = gltf };
        Assert.Equal((kind, path), (item.GetAssetType(), item.GetPathFromAssetType()));
    }

    [Fact]
    public void Dates_follow_the_language_and_other_texts_stay()
    {
        Localisation.Sources[0].Languages.Add(new Language("German", "de"));
        Localisation.CurrentLanguage = "de";
        Assert.Equal("03.05.2021", new SceneRecord { datetime = "2021/05/03" }.FormatDatetime());
        // What doesn't read as a stored date is handed back unchanged.
        Assert.Equal("3 May", new SceneRecord { datetime = "3 May" }.FormatDatetime());
    }

    [Fact]
    public void Records_are_equal_by_their_ids()
    {
        // Stations compare by their number, whatever their text ids say.
        Assert.Equal(new StationRecord { stationID = "a", stationIDInt = 7 }, new StationRecord { stationID = "b", stationIDInt = 7 });
        SceneRecord seven = new() { sceneID = "7" }, same = new() { sceneID = "007" };
        Assert.NotEqual(seven, same);
        // Scenes compare by the text of their id but hash by its number, so 7 and 007 are
        // different and yet share a hash, which is allowed. An id that is no number hashes to 0.
        Assert.Equal(seven.GetHashCode(), same.GetHashCode());
        Assert.Equal(0, new SceneRecord { sceneID = "abc" }.GetHashCode());
    }

    private string Write(DataRoot root)
    {
        Database.LoadFromParsedJSON(root);
        return Await(Database.GetCurrentDatabaseAsJsonAsync());
    }

    /// <summary>A value of this type in which nothing is as it was made.</summary>
    private static object Fill(Type type, Random random)
    {
        // Plain values end the recursion; the range from 1 keeps numbers away from the default 0.
        // A record type that contained itself would never end.
        if (type == typeof(string)) return $"text {random.Next()}";
        if (type == typeof(bool)) return random.Next(2) == 0;
        if (type.IsEnum) return Enum.ToObject(type, 1);
        if (type.IsPrimitive) return Convert.ChangeType(random.Next(1, 300), type);
        object value = Activator.CreateInstance(type)!;
        // A map gets one entry, a list one element and a class its public fields, each filled in
        // turn. Other structs keep the values they were made with.
        if (value is IDictionary map) map["en"] = Fill(typeof(string), random);
        else if (value is IList list) list.Add(Fill(type.GenericTypeArguments[0], random));
        else if (type.IsClass)
            foreach (var field in type.GetFields(BindingFlags.Public | BindingFlags.Instance))
                field.SetValue(value, Fill(Nullable.GetUnderlyingType(field.FieldType) ?? field.FieldType, random));
        return value;
    }

    /// <summary>
    /// Lists the objects that two tours could share by reference. Strings come first in the switch
    /// because they are enumerable too, and they are left out since they can't be changed. Structs
    /// are copied anyway, and so the entries of a map don't count, just the map itself.
    /// </summary>
    private static IEnumerable<object> PartsBelow(object value) => value switch
    {
        string => [],
        IEnumerable many => many.Cast<object>().SelectMany(PartsBelow).Prepend(value),
        _ when !value.GetType().IsClass => [],
        _ => value.GetType().GetFields().Select(field => field.GetValue(value)).OfType<object>().SelectMany(PartsBelow).Prepend(value),
    };

    /// <summary>Stations with one scene, that with one picture.</summary>
    internal static DataRoot Root(int stations)
    {
        // The fixed time keeps the written text the same from run to run.
        var root = new DataRoot { timestamp = "2024-06-01T09-05-30Z" };
        for (int number = 1; number <= stations; number++)
        {
            var scene = new SceneRecord { sceneID = $"{number:000}", objects = { new() { objectID = $"picture {number}", imagePath = "x" } } };
            root.scenes.Add(scene);
            // The station holds the same scene object as the list, not a copy of it.
            root.stations.Add(new() { stationIDInt = number, stationID = $"{number:000}", scenes = { scene } });
        }
        return root;
    }
}
