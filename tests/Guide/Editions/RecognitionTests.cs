/*
 * Feeds made-up classifier answers to the guide and reads from the card which room it settles on.
 * The constructor lays the plan, switches to recognition by camera and replaces the table that
 * leads from room codes to stations. `See` then tells one answer after another, and time runs on
 * between them, because limits in seconds are part of the decision. Several tests put in a table
 * of their own first.
 */
namespace Lumavo.Tests.Editions;

/// <summary>By what the camera recognises.</summary>
public sealed class RecognitionTests : HouseTest
{
    public RecognitionTests()
    {
        LayPlan();
        InFrame(() => Manager.UpdateMode(VisionMLManager.Mode.MachineLearning));
        // K04 and K05 share a story, and K99, which some tests send, has no entry.
        Manager.stations = [Entry("K04", "004"), Entry("K05", "004"), Entry("K08", "005"), Entry("K13", "002")];
    }

    /// <summary>
    /// Limits of -1 hold nothing back: with them a single "K08,0.2" is enough to change rooms.
    /// </summary>
    private static VisionMLManager.kvStationID Entry(string key, string station, float least = -1, float seconds = -1, string ignores = "") =>
        new() { key = key, value = station, minimumConfidence = least, secondsAboveConfidenceThreshold = seconds, roomsToIgnore = ignores };

    /// <summary>Half a second apart, as the device tells them.</summary>
    private static void See(params string[] messages)
    {
        foreach (string message in messages)
        {
            InFrame(() => ImageClassifier.Tell(message));
            Host.Run(0.5);
        }
    }

    /// <summary>
    /// A suffix as in "K13left" does not belong to the code. In the last case K99 is surest but
    /// unknown, so K04 stays; the guide does not fall back on K08, the second best.
    /// </summary>
    [Theory]
    [InlineData("K04", "K04,0.9", "K04,0.9")]
    [InlineData("K13", "K13left,0.95", "K13middle,0.4")]
    [InlineData("K08", "K04,0.9", "K04,0.9", "K08,0.2")]
    [InlineData("K04", "K04,0.9", "K04,0.9", "No match")]
    [InlineData("K04", "K04,0.9", "K04,0.9", "K99,0.95;K08,0.9")]
    public void The_surest_result_decides_and_codes_without_limits_at_once(string room, params string[] messages)
    {
        See(messages);
        Assert.Equal(room, Room);
    }

    /// <summary>
    /// Both rooms ask for a confidence of 0.5 held for 0.9 seconds. "K08,0.4" is too weak, and one
    /// "K08,0.9" lasts half a second before K04 returns. Two in a row cover a whole second, and the
    /// room changes.
    /// </summary>
    [Fact]
    public void A_glimpse_of_another_room_changes_nothing()
    {
        Manager.stations = [Entry("K04", "004", 0.5f, 0.9f), Entry("K08", "005", 0.5f, 0.9f)];
        See("K04,0.9", "K04,0.9", "K08,0.4", "K08,0.9", "K04,0.9");
        Assert.Equal("K04", Room);
        See("K08,0.9", "K08,0.9");
        Assert.Equal("K08", Room);
        InFrame(Manager.SelectStation);
        Assert.Equal("005", Station);
    }

    [Fact]
    public void A_room_without_a_story_offers_nothing_to_hear()
    {
        See("K04,0.9", "K04,0.9");
        Assert.All(Manager.mlPreview, view => Assert.True(view.ActiveInTree));
        See("K99,0.95", "K99,0.95", "K99,0.95");
        Assert.All(Manager.mlPreview, view => Assert.False(view.ActiveInTree));
        // A weak sighting of the same unknown room must not bring the offer back.
        See("K99,0.3");
        Assert.All(Manager.mlPreview, view => Assert.False(view.ActiveInTree));
        See("K08,0.9", "K08,0.9");
        Assert.All(Manager.mlPreview, view => Assert.True(view.ActiveInTree));
    }

    /// <summary>
    /// Pitch grows downwards: the limit lies between 39 and 41 degrees, and 350 is ten degrees
    /// above level.
    /// </summary>
    [Theory]
    [InlineData(41, false), InlineData(39, true), InlineData(350, false)]
    public void Who_looks_at_the_floor_or_upwards_keeps_the_room(float pitch, bool counts)
    {
        See("K04,0.9", "K04,0.9");
        Global.arSetupManager!.arCamera.Node.LocalAngles = new(pitch, 0, 0);
        See("K08,0.9", "K08,0.9");
        Assert.Equal(counts ? "K08" : "K04", Room);
    }

    /// <summary>
    /// The third result's entry names the rooms it outdoes. With "K08" K04 and K05 are left; with
    /// both names K05 stands alone. In the last case there are two results, so the list has no
    /// effect and K04 stays.
    /// </summary>
    [Theory]
    [InlineData("K05 (0.6)", "K04,0.8;K08,0.7;K05,0.6", "K04,K08")]
    [InlineData("K04 (0.8)K05 (0.6)", "K04,0.8;K08,0.7;K05,0.6", "K08")]
    [InlineData("K08 (0.7)K05 (0.6)", "K04,0.8;K08,0.7;K05,0.6", "K04")]
    [InlineData("K04 (0.8)K08 (0.7)K05 (0.6)", "K04,0.8;K08,0.7;K05,0.6", "")]
    [InlineData("K04 (0.8)K05 (0.6)", "K04,0.8;K05,0.6", "K04")]
    public void Of_three_results_those_go_that_the_third_room_outdoes(string left, string message, string ignored)
    {
        Manager.stations = [Entry("K04", "004"), Entry("K08", "005"), Entry("K05", "004", ignores: ignored)];
        Manager.m_result = new Node("Results").Add(new Label());
        Manager.SetFilter(true);
        See(message);
        Assert.Equal("Debug info:" + left, Manager.m_result.Text.Replace("\n", ""));
    }

    /// <summary>
    /// One bad part spoils the whole message: "K08,0.9;" is refused for its trailing semicolon,
    /// though its first half would do. Each of the five gives one warning.
    /// </summary>
    [Fact]
    public void Nonsense_is_named_and_changes_nothing()
    {
        See("K04,0.9", "K04,0.9");
        string[] nonsense = ["", "K08", ";;", "K08,0.9;", "{\"room\": 8}"];
        See(nonsense);
        Assert.Equal("K04", Room);
        Assert.Equal(nonsense.Length, Warnings.Count(text => text.StartsWith("The camera's answer makes no sense")));
    }
}
