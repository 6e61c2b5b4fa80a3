/*
 * Slides a drawn keyboard in and out and turns presses on it into input through InputFeed. Step
 * drives everything: it picks the goal from Device and Keys, announces the final height, then
 * moves the board a little towards it. The board is built when it first has to show and destroyed
 * once it has sunk fully. Listeners thus hear the coming height at once, while Height follows the
 * movement.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>The device's own keyboard, which rises from the lower edge while a text is edited.</summary>
internal static class Keyboard
{
    public const float Seconds = 0.25f;

    private const float ScreenShare = 0.38f, Gap = 12, Margin = 24;

    private static readonly string[] Rows = ["qwertyuiop", "asdfghjkl", "zxcvbnm"];

    private static Node? board;
    /// <summary>
    /// The share of the board that is up, from 0 to 1, and the height in pixels last announced.
    /// </summary>
    private static float risen, told;

    /// <summary>
    /// Only forgets the board; DeviceLayer's own reset ends the scene that holds it.
    /// </summary>
    static Keyboard() => Host.OnReset(() => (board, risen, told) = (null, 0, 0));

    /// <summary>Screen pixels that it hides now.</summary>
    public static float Height => HeightAt(risen);

    /// <summary>A press on it leaves the edited field selected.</summary>
    public static bool Holds(Node? node) => node is not null && board.Exists() && node.IsInside(board);

    public static void Step()
    {
        float goal = Device.ShowsKeyboard && Keys.Listener is not null ? 1 : 0;
        // Comes before the early return, so that a sinking held back by a finger is still
        // announced later, when the board has already come to rest.
        Tell(HeightAt(goal));
        if (risen == goal) return;
        // The clamp lands exactly on 0 or 1, which the comparisons with goal and 0 rely on. A step
        // of 0.05 seconds moves it by 0.2.
        risen = Math.Clamp(risen + (goal > risen ? 1 : -1) * Clock.RealDelta / Seconds, 0, 1);
        if (risen == 0)
        {
            // The board is a child of its canvas, so the root is destroyed to take the canvas
            // along.
            board?.Root.Destroy();
            board = null;
            return;
        }
        board = board.OrNull() ?? Build();
        // At 0.25 the board hangs three quarters of its height below the screen's edge.
        board.Rect.Anchored = new(0, (risen - 1) * board.Rect.Height);
    }

    private static float HeightAt(float share) => MathF.Round(share * ScreenShare * Screen.Height);

    private static void Tell(float height)
    {
        if (height == told || height < told && Fingers.All.Count > 0) return;
        told = height;
        Device.TellKeyboardHeight(height);
    }

    private static Node Build()
    {
        var root = DeviceLayer.AddCanvas("Keyboard");
        var ground = root.Child("Board");
        ground.Rect.Anchor(Vector2.Zero, Vector2.UnitX);
        ground.Rect.Pivot = new(0.5f, 0);
        // The same share as in HeightAt, so that the announced height matches what is covered.
        ground.Rect.SizeDelta = new(0, root.Rect.Height * ScreenShare);
        ground.Add(new Image { Colour = DeviceLook.Line });

        var keys = ground.Child("Keys");
        keys.Rect.Fill(Margin);
        for (int row = 0; row < Rows.Length; row++)
            for (int place = 0; place < Rows[row].Length; place++)
            {
                var letter = Rows[row][place].ToString();
                // Shorter rows are centred: nine letters start at 0.5, seven at 1.5 and end at
                // 8.5, where "delete" begins.
                AddKey(keys, letter, row, place + (Rows[0].Length - Rows[row].Length) / 2f, 1, () => InputFeed.Type(letter));
            }
        AddKey(keys, "delete", 2, 8.5f, 1.5f, () => Strike(Key.Backspace));
        AddKey(keys, ",", 3, 0, 1.5f, () => InputFeed.Type(","));
        AddKey(keys, "space", 3, 1.5f, 5.5f, () => InputFeed.Type(" "));
        AddKey(keys, ".", 3, 7, 1, () => InputFeed.Type("."));
        AddKey(keys, "enter", 3, 8, 2, () => Strike(Key.Enter));
        return ground;
    }

    /// <summary>Place and width count in letters.</summary>
    private static void AddKey(Node keys, string name, int row, float place, float width, Action press)
    {
        var key = keys.Child(name);
        // One line more than Rows, for the space bar's row.
        float column = 1f / Rows[0].Length, line = 1f / (Rows.Length + 1);
        // Anchors count from below, rows from above: "delete" in row 2 spans 0.85 to 1 across and
        // 0.25 to 0.5 up.
        key.Rect.Anchor(new(place * column, 1 - (row + 1) * line), new((place + width) * column, 1 - row * line));
        key.Rect.OffsetMin = new(Gap / 2);
        key.Rect.OffsetMax = new(-Gap / 2);
        key.Add(new RoundedImage { Colour = Colour.White, Radii = new(24) });
        key.Add(new KeyCap(press));
        key.Text(name == "space" ? "" : name, DeviceLook.Body, DeviceLook.Ink, TextAlign.Centre).Node.Rect.Fill();
    }

    private static void Strike(Key key)
    {
        InputFeed.KeyDown(key);
        InputFeed.KeyUp(key);
    }
}

/// <summary>Acts as soon as it is touched.</summary>
internal sealed class KeyCap(Action press) : Component, IUiComponent, IPointerDown
{
    public void OnPointerDown(PointerEvent pointer) => press();
}
