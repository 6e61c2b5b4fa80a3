/*
 * Checks the doorway signs that room tracking creates, and the kitchen machine's choice of voice.
 * The signs exist before the plan is laid; a change of language rewords them, and a found floor
 * sets their height. Times and heights are compared while they glide as well as at the end.
 */
namespace Lumavo.Tests.Editions;

/// <summary>Signs in the doorways, in the visitor's language.</summary>
public sealed class SignTests : HouseTest
{
    private static string TitleOf(Node sign) => sign.FindNode("Title")!.Get<TextGraphic>()!.Text;

    [Fact]
    public void Thirty_signs_are_named_and_worded_from_the_first_moment()
    {
        var signs = Manager.RoomTracking.signs;
        Assert.Equal(30, signs.Count);
        Assert.Equal(("Sign_NEW001_AlteBuegelstube", "Old ironing room"), (signs[0].Name, TitleOf(signs[0])));
        Assert.Equal("Sign_NEW004_AusgangToiletten", signs[3].Name);
        Assert.Equal("Sign_NEW029_weitereRaeume", signs[28].Name);
        // A sign's node name is also the key of its words, so renaming a sign means renaming its
        // entry.
        Assert.All(signs, sign => Assert.NotEqual("", Localisation.Translate(sign.Name + ".Title")));

        LayPlan();
        // Measured with the English words, since a sign must change its width to suit the German
        // ones.
        float narrow = signs[0].Rect.Width;
        Localisation.CurrentLanguage = "de";
        Host.Run(0.1);
        Assert.Equal("Alte Bügelstube", TitleOf(signs[0]));
        Assert.NotEqual(narrow, signs[0].Rect.Width);
    }

    /// <summary>
    /// A sign ends 1.5 above the floor and the marker 1 above it: -1.4 gives 0.1 and -0.4. A lower
    /// plane then takes over, with -3.4 + 1.5 = -1.9 as the goal. The glide lasts a second and
    /// slows down: after half of it 1.5 of the 2 metres are done.
    /// </summary>
    [Fact]
    public void They_glide_to_reading_height_once_there_is_a_floor()
    {
        LayPlan();
        var sign = Manager.RoomTracking.signs[0];
        var marker = Manager.RoomTracking.signsParent!.Find<HallwayOffset>()!.Node;
        Host.Run(1);
        Assert.Equal((0, 0), (sign.Position.Y, marker.Position.Y));
        FindFloor(1, -1.4f);
        Host.Run(1);
        Assert.Equal((0.1, -0.4), (Math.Round(sign.Position.Y, 3), Math.Round(marker.Position.Y, 3)));
        FindFloor(2, -3.4f);
        Host.Run(0.5);
        Assert.Equal(0.1 - 1.5, sign.Position.Y, 0.1);
        Host.Run(0.5);
        Assert.Equal(-1.9, sign.Position.Y, 0.001);
    }

    private static void FindFloor(int plane, float height)
    {
        Calibration.EnablePlaneDetection();
        SeePlane(plane, height);
    }

    /// <summary>
    /// Arabic has no recording and gets the German one. Choosing a voice must not start it.
    /// </summary>
    [Theory]
    [InlineData("en", "English"), InlineData("de", "German"), InlineData("ar", "German")]
    public void The_kitchen_machine_has_two_voices(string language, string voice)
    {
        Localisation.CurrentLanguage = language;
        var speaker = new Node("Machine").Add(new AudioSource());
        speaker.Node.Add(new KitchenMachineLocalizationAudioSwitcher { audioSource = speaker, en = Clip("English"), de = Clip("German") });
        Host.Run(0.1);
        Assert.Equal((voice, false), (speaker.Clip!.Name, speaker.IsPlaying));

        static AudioClip Clip(string name) => AudioClip.FromSamples(name, new float[100], 1, 24000);
    }
}
