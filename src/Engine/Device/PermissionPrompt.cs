/*
 * Asks one yes-or-no question and returns the answer without storing it: Permissions awaits Show,
 * records the result and keeps prompts from overlapping. Show lets FitsScreen call Build, which
 * fills the card and has Place position it for the device class. Both buttons and Escape complete
 * the same TaskCompletionSource, where the first answer counts; Show then fades out and destroys
 * the canvas.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>The device's question whether the app may use something: a sheet at the bottom of a phone, a card on a tablet.</summary>
internal static class PermissionPrompt
{
    private const float Margin = 36, CardWidth = 1080, SheetWidth = 1380, Seconds = 0.25f, SecondsOut = 0.15f, Rise = 120;

    private static readonly Colour Shade = DeviceLook.Ink.WithAlpha(0.45f);

    /// <summary>Ends with the visitor's answer. Touches beside the card do nothing.</summary>
    public static async Task<bool> Show(DevicePermission permission)
    {
        var answer = new TaskCompletionSource<bool>();
        // Above the keyboard, should somebody be writing.
        var root = DeviceLayer.AddCanvas("Permission", order: 1);
        var group = root.Add(new CanvasGroup { Alpha = 0 });
        var shade = root.Child("Shade");
        shade.Rect.Fill();
        shade.Add(new Image { Colour = Shade });
        // Escape counts as a refusal, so after an earlier one it makes Permissions store
        // DeniedForGood.
        root.Add(new ClosesByEscape(() => answer.TrySetResult(false)));
        var card = root.Add(new FitsScreen(() => Build(root, permission, answer))).Content;

        group.FadeTo(1, Seconds);
        // Build has already put the card in its resting place, which must be read before the card
        // is moved 120 down, for the slide ends there.
        var place = card.Rect.Anchored;
        card.Rect.Anchored -= new Vector2(0, Rise);
        card.AnchoredTo(place, Seconds);

        var allowed = await answer.Task;
        // The answer is returned without waiting for the fade, during which the buttons must take
        // no more touches.
        group.Interactable = false;
        group.FadeTo(0, SecondsOut).WhenDone(root.Destroy);
        return allowed;
    }

    private static Node Build(Node root, DevicePermission permission, TaskCompletionSource<bool> answer)
    {
        var card = root.Child("Card");
        Place(card.Rect);
        card.Add(new RoundedImage { Colour = Colour.White, Radii = new(72) });
        card.Add(new Shadow());
        card.Add(new VerticalLayout { Padding = new(72, 72, 72, 60), Spacing = 36, ExpandsWidth = true });
        card.Add(new SizeFitter { Vertical = Fit.Preferred });

        if (!DeviceLetters.HasLowScreen) AddSign(card, permission);
        card.Text(DeviceLayer.Say($"{permission}.Ask"), DeviceLook.Title, DeviceLook.Ink, TextAlign.Centre);
        card.Text(DeviceLayer.Say($"{permission}.Why"), DeviceLook.Body, DeviceLook.Second, TextAlign.Centre);
        card.Field("Gap", float.NaN, 0);
        card.Button(DeviceLayer.Say("Allow"), DeviceLook.Accent, Colour.White).Click += () => answer.TrySetResult(true);
        card.Button(DeviceLayer.Say("Refuse"), Colour.White, DeviceLook.Ink).Click += () => answer.TrySetResult(false);
        card.Add(new DeviceLetters());
        return card;
    }

    private static void AddSign(Node card, DevicePermission permission)
    {
        var chip = card.Field("Row", float.NaN, 144).Child("Chip");
        // Radii of 72 are half of 144, which makes the chip a circle.
        chip.Rect.Pin(0.5f, 0.5f, 144, 144);
        chip.Add(new RoundedImage { Colour = DeviceLook.Quiet, Radii = new(72) });
        chip.Icon(DeviceLook.IconOf(permission), 72, DeviceLook.On);
    }

    private static void Place(UiRect card)
    {
        if (Screen.Device.Class == DeviceClass.Tablet)
        {
            card.Pin(0.5f, 0.5f, CardWidth, 600);
            return;
        }
        // The upright phone gives 1080 - 72 = 1008 in width and 36 + 48 = 84 above the edge;
        // turned, 2340 - 72 exceeds the sheet's 1380, which then applies.
        card.Pin(0.5f, 0, Math.Min(SheetWidth, Screen.Width - 2 * Margin), 600, 0, Margin + Screen.SafeArea.Y);
    }
}
