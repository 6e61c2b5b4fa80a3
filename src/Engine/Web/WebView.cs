using System.Numerics;
using Lumavo.Engine.Rendering;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine;

/// <summary>Why a page isn't there.</summary>
public enum PageFault
{
    None,

    /// <summary>This machine has no browser.</summary>
    NoBrowser,

    NotLoaded,

    /// <summary>The browser has died; loading again starts another.</summary>
    Ended,
}

/// <summary>
/// A web page on a canvas, with the fingers and keys that reach it. It is as large as its rectangle, and drawn as finely as the
/// window shows it. Clear until it has loaded.
/// </summary>
public sealed class WebView : Graphic, IPointerDown, IDrag, IPointerUp, IWheel, ITypist
{
    /// <summary>A page's own pixel on screens of any kind.</summary>
    private const float PagePixelsPerInch = 160;

    /// <summary>Fainter parts of a page count as holes.</summary>
    private const float LeastAlpha = 0.05f;

    private static readonly TimeSpan Unchanged = TimeSpan.FromSeconds(0.2);

    private readonly List<PageFinger> fingers = [];
    private WebPage? page;
    private Texture? picture;
    private PageSize size, wanted;
    private double wantedSince;
    private int loads;

    /// <summary>A picture is on its way to the screen.</summary>
    private bool isBringing;

    /// <summary>What the page knows of the place: where it is, or that nobody may know.</summary>
    private (LocationFix? Fix, bool IsRefused) told;

    /// <summary>Something that the page has sent, by name, with its values as texts.</summary>
    public event Action<string, IReadOnlyDictionary<string, string>>? Received;

    /// <summary>The page or its browser has died.</summary>
    public event Action? Ended;

    public PageFault Fault { get; private set; }

    public bool IsLoaded { get; private set; }

    /// <summary>Touches on clear parts of the page go to what lies behind it.</summary>
    public bool LetsTouchesThrough { get; set; }

    /// <summary>The page may know where the visitor stands, as long as the guide may.</summary>
    public bool TellsPlace { get; set; }

    internal override Texture? Source => picture;

    internal override bool IsLive => true;

    internal override bool IsTouchedAt(Vector2 place)
    {
        if (!LetsTouchesThrough || picture.OrNull() is not { } shown) return TakesTouches;
        var area = Node.Rect.Local;
        int x = (int)((place.X - area.X) / area.Width * shown.Width), y = (int)((place.Y - area.Y) / area.Height * shown.Height);
        return shown.GetPixel(Math.Clamp(x, 0, shown.Width - 1), Math.Clamp(y, 0, shown.Height - 1)).A > LeastAlpha;
    }

    /// <summary>
    /// Shows a page in place of the last one: a complete address, or a file below "pages". False if it doesn't come;
    /// <see cref="Fault"/> tells why.
    /// </summary>
    public async Task<bool> Load(string address)
    {
        int load = ++loads;
        (IsLoaded, Fault) = (false, PageFault.None);
        string complete = Complete(address);
        try
        {
            if (page is null && !await Open()) return Fail(load, PageFault.NoBrowser);
            if (load != loads || page is not { } opened) return false;
            await Work.Ask(async () =>
            {
                await opened.Load(complete).ConfigureAwait(false);
                if (Host.IsStepped) await opened.Settle().ConfigureAwait(false);
                return true;
            });
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            if (load == loads) Log.Warning($"A page doesn't open: {error.Message}");
            return Fail(load, PageFault.NotLoaded);
        }
        if (load != loads || IsDestroyed) return false;
        return IsLoaded = true;
    }

    /// <summary>Ends once what has loaded can also be seen. Where the program is stepped, <see cref="Load"/> has waited for that.</summary>
    public async Task Drawn()
    {
        if (Host.IsStepped || page is not { } loaded) return;
        await Work.Ask(async () =>
        {
            await loaded.Settle().ConfigureAwait(false);
            return true;
        });
    }

    /// <summary>Has the page do something, such as calling a function of its own.</summary>
    public void Run(string script)
    {
        if (page is { } asked) Follow(asked.Run(script), settles: true);
    }

    public void OnPointerDown(PointerEvent pointer)
    {
        fingers.RemoveAll(finger => finger.Id == pointer.Finger);
        fingers.Add(At(pointer));
        Touch("touchStart");
    }

    public void OnDrag(PointerEvent pointer)
    {
        int place = fingers.FindIndex(finger => finger.Id == pointer.Finger);
        if (place < 0) return;
        fingers[place] = At(pointer);
        Touch("touchMove");
    }

    public void OnPointerUp(PointerEvent pointer)
    {
        if (fingers.RemoveAll(finger => finger.Id == pointer.Finger) > 0) Touch("touchEnd");
    }

    public void OnWheel(PointerEvent pointer)
    {
        var place = At(pointer);
        if (page is { } turned) Follow(turned.Wheel(place.X, place.Y, pointer.Wheel), settles: true);
    }

    void ITypist.EndEdit(EditEnd reason)
    {
        ListenToKeys(false);
        Run("document.activeElement?.blur()");
    }

    protected override void OnEnabled()
    {
        if (page is { } rested) Follow(rested.Show(true), settles: true);
    }

    protected override void OnDisabled()
    {
        ListenToKeys(false);
        fingers.Clear();
        page?.Show(false);
    }

    protected override void OnFocus(bool hasFocus) => page?.Show(hasFocus);

    protected override void OnLateUpdate()
    {
        if (page is null) return;
        Fit();
        if (TellsPlace) TellPlace();
        if (!isBringing && page.Look() is { } next) Show(next).Forget();
    }

    protected override void OnDestroyed() => Leave();

    private static string Complete(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is "http" or "https" ? address : $"{OwnPages.Site}/{address.TrimStart('/')}";

    private async Task<bool> Open()
    {
        var own = new OwnPages([.. Resources.Folders], Device.MapFile);
        size = wanted = Measure();
        var opened = await Work.Run(() => WebPage.Open(own, size));
        if (opened is null) return false;
        if (IsDestroyed || page is not null)
        {
            _ = opened.Close();
            return page is not null;
        }
        (page, told) = (opened, default);
        opened.Said += OnSaid;
        opened.TypingChanged += ListenToKeys;
        opened.LeftFor += OnLeftFor;
        opened.Noted += OnNoted;
        opened.Ended += OnEnded;
        if (!IsActiveAndEnabled) _ = opened.Show(false);
        return true;
    }

    private bool Fail(int load, PageFault fault)
    {
        if (load == loads) Fault = fault;
        return false;
    }

    private void Leave()
    {
        ListenToKeys(false);
        if (page is not { } left) return;
        page = null;
        left.Said -= OnSaid;
        left.TypingChanged -= ListenToKeys;
        left.LeftFor -= OnLeftFor;
        left.Noted -= OnNoted;
        left.Ended -= OnEnded;
        _ = Task.Run(left.Close);
        picture?.DestroyNow();
        picture = null;
    }

    /// <summary>The old picture stays until the new one can be drawn, also when the page has another size.</summary>
    private async Task Show(PagePicture next)
    {
        isBringing = true;
        var from = page;
        bool fits = picture is not null && picture.Width == next.Width && picture.Height == next.Height;
        var texture = fits ? picture! : new Texture(next.Width, next.Height);
        var before = await Uploads.Exchange(texture, next.Pixels);
        isBringing = false;
        from?.GiveBack(before);
        if (fits) return;
        picture?.DestroyNow();
        picture = from is not null && from == page ? texture : null;
        if (picture is null) texture.DestroyNow();
        Repaint();
    }

    /// <summary>A window that is being drawn larger would ask for a new size in each frame, and a touch wouldn't survive it.</summary>
    private void Fit()
    {
        if (fingers.Count > 0) return;
        var now = Measure();
        if (now != wanted) (wanted, wantedSince) = (now, Clock.RealTime);
        if (wanted == size || !Host.IsStepped && Clock.RealTime - wantedSince < Unchanged.TotalSeconds) return;
        size = wanted;
        Follow(page!.Resize(size), settles: true);
    }

    private PageSize Measure()
    {
        var area = Node.Rect.Local;
        var canvas = Node.Above<Canvas>()?.Layer;
        float perUnit = canvas?.Root.ScaleFactor ?? 1, ownPixels = Screen.Dpi / PagePixelsPerInch;
        float drawn = canvas?.Node.Rect.Layer?.Density ?? perUnit / ownPixels;
        int width = Math.Max(1, (int)MathF.Round(area.Width * perUnit / ownPixels)), height = Math.Max(1, (int)MathF.Round(area.Height * perUnit / ownPixels));
        return new(width, height, Math.Round(Math.Max(0.1, area.Width * drawn / width), 3));
    }

    private void TellPlace()
    {
        LocationFix? here = Location.Status == LocationStatus.Running ? Location.Fix : null;
        bool isRefused = Permissions.StateOf(DevicePermission.Location) is PermissionState.Denied or PermissionState.DeniedForGood;
        if ((here, isRefused) == told || !IsLoaded) return;
        told = (here, isRefused);
        Follow(page!.Locate(here), settles: false);
    }

    private PageFinger At(PointerEvent pointer)
    {
        var place = Pointer.ToLocal(Node, pointer.Position);
        var area = Node.Rect.Local;
        return new(pointer.Finger, (place.X - area.X) / area.Width * size.PictureWidth, (area.Top - place.Y) / area.Height * size.PictureHeight);
    }

    private void Touch(string kind)
    {
        if (page is { } touched) Follow(touched.Touch(kind, fingers), settles: kind != "touchMove");
    }

    /// <summary>A program that is stepped would outrun its pages, so what they are told counts as work until they have drawn it.</summary>
    private void Follow(Task told, bool settles)
    {
        if (!Host.IsStepped || page is not { } busy) return;
        _ = Work.Run(async () =>
        {
            await told.ConfigureAwait(false);
            if (settles) await busy.Settle().ConfigureAwait(false);
            return true;
        });
    }

    private void OnSaid(string said)
    {
        try
        {
            var message = JObject.Parse(said);
            var values = new Dictionary<string, string>(StringComparer.Ordinal);
            if (message["values"] is JObject given)
                foreach (var (name, value) in given) values[name] = value switch
                {
                    null => "",
                    { Type: JTokenType.String } text => (string)text!,
                    _ => value.ToString(Formatting.None),
                };
            if ((string?)message["name"] is { Length: > 0 } what) Received.Raise(what, values);
        }
        catch (JsonException)
        {
            Log.Warning("A page has sent something that can't be read.");
        }
    }

    private static void OnLeftFor(string address) => Links.Open(address);

    private static void OnNoted(string text)
    {
        if (App.IsDevelopment) Log.Info("Page: " + text);
    }

    private void OnEnded()
    {
        loads++;
        Leave();
        (IsLoaded, Fault) = (false, PageFault.Ended);
        Log.Warning("The browser that shows a page has ended.");
        Ended.Raise();
    }

    private void ListenToKeys(bool listens)
    {
        if (listens == (Keys.Listener == this)) return;
        if (listens)
        {
            Keys.Listener?.EndEdit(EditEnd.Deselected);
            Keys.Listener = this;
            Keys.Typed += OnTyped;
            Keys.Struck += OnKey;
        }
        else
        {
            Keys.Listener = null;
            Keys.Typed -= OnTyped;
            Keys.Struck -= OnKey;
        }
    }

    private void OnTyped(string text) => Follow(page!.Type(text), settles: true);

    private void OnKey(Key key)
    {
        if (key == Key.Escape) ((ITypist)this).EndEdit(EditEnd.Cancelled);
        else if (key == Key.V && Keys.IsModifierHeld(Key.Control)) OnTyped(Clipboard.Text);
        else if (PageKeys.Find(key) is { } known) Follow(page!.Strike(known.Name, known.Code, known.Text), settles: true);
    }
}

/// <summary>Keys that do something in a text, as browsers name them.</summary>
internal static class PageKeys
{
    public static (string Name, int Code, string? Text)? Find(Key key) => key switch
    {
        Key.Backspace => ("Backspace", 8, null),
        Key.Tab => ("Tab", 9, null),
        Key.Enter => ("Enter", 13, "\r"),
        Key.End => ("End", 35, null),
        Key.Home => ("Home", 36, null),
        Key.Left => ("ArrowLeft", 37, null),
        Key.Up => ("ArrowUp", 38, null),
        Key.Right => ("ArrowRight", 39, null),
        Key.Down => ("ArrowDown", 40, null),
        Key.Delete => ("Delete", 46, null),
        _ => null,
    };
}
