/*
 * Plays codes to the QR reader and checks what the guide makes of them: which station becomes
 * current, whether calibration starts, and what the board overlay says. Most tests skip the camera
 * and write the text straight into QRCodeReader.lastResult, then run frames so that the guide
 * picks it up. That needs the setting switched on before SwitchOn, and a floor found, before the
 * reader is scanning. The last test covers the decoding itself on generated pixels.
 */
using System.Numerics;
using ZXing;
using ZXing.QrCode;
using QRCodeReader = Lumavo.AR.QRCodeReader;

namespace Lumavo.Tests.AR;

public sealed class CodeTests : ArTest
{
    [Theory]
    [InlineData("https://lumavo.example/s#106", "106")]
    [InlineData("106", "106")]
    [InlineData("a#106#b", "106")]
    [InlineData("a#", null)]
    [InlineData("a#x1", null)]
    [InlineData("#0106", null)]
    [InlineData("https://elsewhere.example/", null)]
    [InlineData("#104", null)]
    public void A_code_names_an_active_station_after_its_first_hash(string code, string? station)
    {
        Global.settings.useQRMarkersForStationDetection = true;
        // Station 104 exists but is switched off here, so "#104" has to be refused like an unknown
        // one. "#0106" fails too: the number is compared as text, and leading zeros count.
        Global.databaseManager.stations.Find(one => one.stationID == "104")!.active = false;
        SwitchOn();
        Host.Run(2.5);
        SeePlane(1, -1.4f);
        Assert.True(Host.RunUntil(() => QRCodeReader.Instance!.isScanning, 10));
        int successes = 0;
        Calibration.OnCalibrationSuccess += () => successes++;

        QRCodeReader.Instance!.lastResult = code;
        Host.Run(0.1);
        // An accepted code ends the scanning; a refused one leaves the reader running for the next
        // try.
        Assert.Equal((station is not null, station is null), (Calibration.didInitWithQR, QRCodeReader.Instance.isScanning));
        SeePrint(new(0, 0, 1), Quaternion.Identity);
        Host.Run(3);
        // After a refused code the station stays 101, where SwitchOn began, and the print alone
        // brings no success. With a good code, code and print together give two.
        Assert.Equal((station ?? "101", station is null ? 0 : 2), (Global.contentManager.currentStation!.stationID, successes));
        Assert.Equal(station is not null, Global.arSceneManager.areARscenesInitialized && Calibration.IsCalibrated());
    }

    [Fact]
    public void An_author_with_the_tools_out_sees_the_scene_come_once()
    {
        Global.settings.useQRMarkersForStationDetection = true;
        UserManager.CurrentPersona = new Creator();
        SwitchOn();
        Host.Run(2.5);
        SeePlane(1, -1.4f);
        Assert.True(Host.RunUntil(() => QRCodeReader.Instance!.isScanning && Global.arSceneManager.areARscenesInitialized, 20));
        InFrame(() => Global.editToolbar.Show(true));
        QRCodeReader.Instance!.lastResult = "#101";
        Host.Run(0.1);
        SeePrint(new(0, 0, 1), Quaternion.Identity);
        int framesOnItsWayOut = 0;
        // 300 steps of 1/60 s are five seconds, looked at frame by frame because a scene that
        // came, went and came again would look right at the end.
        for (int frame = 0; frame < 300; frame++)
        {
            Host.Step(1 / 60.0);
            if (Global.arSceneManager is { isCurrentSceneVisible: false, currentARSceneGO.Active: true }) framesOnItsWayOut++;
        }
        Assert.Equal((0, true), (framesOnItsWayOut, Global.arSceneManager.isCurrentSceneVisible));
        Assert.Equal(AppStatus.ARState.sceneVisible, AppStatus.Instance!.arState);
    }

    [Fact]
    public void Who_waits_at_the_board_learns_what_the_camera_misses()
    {
        Global.settings.useQRMarkersForStationDetection = true;
        SwitchOn();
        Host.Run(2.5);
        SeePlane(1, -1.4f);
        Assert.True(Host.RunUntil(() => QRCodeReader.Instance!.isScanning, 10));
        List<string> told = [];
        foreach (string code in (string[])["", "#101"])
        {
            QRCodeReader.Instance!.lastResult = code;
            Host.Run(0.1);
            told.Add(Title());
            Host.Run(4);
            told.Add(Title());
        }
        // Two titles per code, after 0.1 s and 4 s later: a refused code brings advice about the
        // code, an accepted one about the picture.
        Assert.Equal(["Now look at the board", "Look at the code on the board", "Now look at the board", "Now look at the picture on the board"], told);

        static string Title() => Global.markerTutorialController.Node.FindNode("Title")!.Get<RichLabel>()!.Text;
    }

    [Fact]
    public void A_guide_without_guests_has_nobody_to_start_the_tour_for()
    {
        UserManager.CurrentPersona = new Guide();
        SwitchOn();
        FindFloor();
        SeePrint(new(0, 0, 1), Quaternion.Identity);
        InFrame(() => Calibration.SetStationFromQR(Global.databaseManager.stations.Find(station => station.stationID == "105")!));
        Assert.True(Global.guideModeController.isTourStarted);
        Assert.Null(Scenes.FindNode("Guide Canvas")!.Find<Button>());
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void Codes_are_read_mirrored_and_light_on_dark(bool isMirrored, bool isInverted)
    {
        const int side = 200;
        var code = new QRCodeWriter().encode("s#012", BarcodeFormat.QR_CODE, side, side);
        var pixels = new byte[side * side];
        // Index 205 is column 5 of row 1, or column 194 when mirrored. A set module gives 0
        // (dark), and 255 when inverted.
        for (int i = 0; i < pixels.Length; i++)
            pixels[i] = (byte)(code[isMirrored ? side - 1 - i % side : i % side, i / side] != isInverted ? 0 : 255);
        Assert.Equal("s#012", QRCodeReader.Decode(new(pixels, side, side), mayBeInverted: isInverted));
    }
}
