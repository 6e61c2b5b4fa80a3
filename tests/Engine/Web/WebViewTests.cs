/*
 * Shows real pages in a WebView and checks what comes back. A test writes HTML into a temporary
 * edition folder, loads it by name and waits until the page has reacted. Pages speak through
 * Lumavo.send, which arrives in view.Received and is kept as one line of text per message in
 * heard; tests speak to pages through touches, keys and view.Run. The page works at its own pace,
 * so a condition is awaited with Until before results are compared. Looks are checked by reading
 * pixels from the view's picture.
 */
using System.Diagnostics;
using Lumavo.Engine.Tests.Ui;

namespace Lumavo.Engine.Tests.Web;

/// <summary>Pages written by each test, shown by the real browser.</summary>
public sealed class WebViewTests : UiTest
{
    private readonly string edition = Directory.CreateTempSubdirectory("lumavo-pages-").FullName;
    private readonly List<string> heard = [];
    private readonly WebView view;

    public WebViewTests()
    {
        Resources.Folders.Add(edition);
        var node = CanvasNode.Child("Page");
        node.Rect.Fill();
        view = node.Add(new WebView());
        // A message becomes its name followed by key=value pairs: send('tapped', {x: 'left',
        // twice: 2}) is kept as "tapped x=left twice=2". TrimEnd takes off the blank that a
        // message without values would leave, so "done" can be compared as it stands.
        view.Received += (name, values) => heard.Add($"{name} {string.Join(" ", values.Select(pair => $"{pair.Key}={pair.Value}"))}".TrimEnd());
    }

    [Fact]
    public void A_page_is_shown_touched_and_typed_into_and_answers()
    {
        // The blue part covers the left half and the field 60% to 90% of the width, both across
        // the middle of the height. That is why the touches below go to 0.2 and 0.75 of the width
        // at half the height.
        Write("a.html", """
            <body style="margin:0;touch-action:none">
            <div style="position:absolute;left:0;top:0;width:50%;height:100%;background:#00f" id=left></div>
            <input id=field style="position:absolute;left:60%;top:40%;width:30%;height:20%">
            <script>
              left.onclick = () => { left.style.background = '#f00'; Lumavo.send('tapped', {x: 'left', twice: 2}); };
              field.onkeydown = key => { if (key.key === 'Enter') Lumavo.send('entered', {text: field.value}); };
              Lumavo.Ask = question => Lumavo.send('answer', {to: question});
            </script>
            """);

        Assert.True(Await(view.Load("a.html")), $"{view.Fault}");
        Host.Run(0.1);
        Assert.Equal(Colour.Hex("#0000FF"), At(0.2f, 0.5f));
        // This place lies to the right of the field and above or below it, where the page paints
        // nothing, so the picture must be fully clear there.
        Assert.Equal(0, At(0.95f, 0.9f).A);

        Tap(Screen.Width * 0.2f, Screen.Height / 2f);
        Until(() => At(0.2f, 0.5f) == Colour.Hex("#FF0000"));
        Assert.Equal(Colour.Hex("#FF0000"), At(0.2f, 0.5f));

        Tap(Screen.Width * 0.75f, Screen.Height / 2f);
        // The tap reaches the field only after a while; text typed before the view listens to the
        // keys would have nowhere to go.
        Until(() => Keys.Listener == view);
        // Key and text are fed separately. The answer below says "wo" and not "wwo", so the key
        // press must not add a letter of its own.
        InputFeed.KeyDown(Key.W);
        InputFeed.Type("wo");
        Host.Run(0.1);
        Assert.False(Keys.IsHeld(Key.W), "what is typed must not walk the visitor");
        InputFeed.KeyUp(Key.W);
        InputFeed.KeyDown(Key.Enter);
        // The tap on the left part was the first message, so a second one means that Enter has
        // been answered.
        Until(() => heard.Count > 1);

        view.Run("Lumavo.Ask('why');");
        Until(() => heard.Count > 2);
        Assert.Equal(["tapped x=left twice=2", "entered text=wo", "answer to=why"], heard);
    }

    [Fact]
    public void Only_the_page_itself_commands_the_guide_and_reads_only_its_own_files()
    {
        // The secret lies in the edition's folder but beside "pages", and a link within "pages"
        // points to it. The page asks for it along both ways.
        File.WriteAllText(Path.Combine(edition, "secret.txt"), "secret");
        Directory.CreateDirectory(Path.Combine(edition, "pages"));
        File.CreateSymbolicLink(Path.Combine(edition, "pages", "link.txt"), Path.Combine(edition, "secret.txt"));
        Write("inner.html", "<script>Lumavo.send('from-inside')</script>");
        Write("near.txt", "near");
        // A page's onload waits for its inner frames, so the script of inner.html has had its turn
        // before the reads begin. The reads follow one another, and "done" is sent only after
        // window.open and alert have returned, so neither may hold the page up.
        Write("outer.html", """
            <iframe src="inner.html"></iframe>
            <script>
              onload = async () => {
                for (const file of ['near.txt', '../secret.txt', '%2e%2e%2fsecret.txt', '..%5csecret.txt', 'link.txt', 'file:///etc/hostname'])
                  Lumavo.send('read', {file, got: await fetch(file).then(got => got.ok ? got.text() : 'no').catch(() => 'no')});
                window.open('https://example.org/pop-up');
                alert('and now?');
                Lumavo.send('done');
              };
            </script>
            """);
        Assert.True(Await(view.Load("outer.html")));
        Until(() => heard.Contains("done"));
        // Refused reads end with "got=no" and are left out together with "done". What remains must
        // be the one neighbouring file; a message from the inner frame would show up here too.
        Assert.Equal(["read file=near.txt got=near"], heard.Where(said => !said.EndsWith("got=no") && said != "done"));
    }

    [Fact]
    public void A_link_to_another_site_opens_outside_and_leaves_the_page_as_it_is()
    {
        var left = new List<string>();
        Links.Left += left.Add;
        Write("a.html", """
            <body style="margin:0;touch-action:none">
            <a href="https://example.org/here" style="position:absolute;left:0;top:0;width:50%;height:100%">here</a>
            <a href="https://example.org/new" target="_blank" style="position:absolute;left:50%;top:0;width:50%;height:100%">new</a>
            <script>Lumavo.StillThere = () => Lumavo.send('still there')</script>
            """);
        Assert.True(Await(view.Load("a.html")));
        Tap(Screen.Width * 0.2f, Screen.Height / 2f);
        Until(() => left.Count > 0);
        Tap(Screen.Width * 0.7f, Screen.Height / 2f);
        Until(() => left.Count > 1);
        // The function exists only in the page that was loaded first, so an answer shows that
        // neither link has put another page in its place.
        view.Run("Lumavo.StillThere()");
        Until(() => heard.Count > 0);
        Assert.Equal(["https://example.org/here", "https://example.org/new"], left);
        Assert.Equal(["still there"], heard);
    }

    [Fact]
    public void Touches_on_clear_parts_reach_what_lies_behind()
    {
        Write("a.html", """<body style="margin:0"><div style="position:absolute;left:50%;top:0;width:50%;height:100%;background:#fff"></div>""");
        var behind = Surface(CanvasNode, "Behind", 0, 0, Screen.Width, Screen.Height);
        // As the first of its siblings the surface lies behind the page, though it was added
        // later.
        behind.SiblingIndex = 0;
        Assert.True(Await(view.Load("a.html")));
        Host.Run(0.1);
        // The white part begins at half the width, so 0.2 meets a clear place and 0.7 a painted
        // one.
        var (clear, filled) = (new System.Numerics.Vector2(Screen.Width * 0.2f, 300), new System.Numerics.Vector2(Screen.Width * 0.7f, 300));
        // Unless told otherwise, the view takes touches on its clear parts as well.
        Assert.Equal(view.Node, Pointer.HitTest(clear));
        view.LetsTouchesThrough = true;
        Assert.Equal(behind, Pointer.HitTest(clear));
        Assert.Equal(view.Node, Pointer.HitTest(filled));
    }

    [Fact]
    public void Half_clear_parts_keep_their_colour_when_the_page_changes_by_itself()
    {
        Write("a.html", "<body style='background:#fff8'><script>setTimeout(() => document.body.style.background = '#f008', 1500)</script>");
        Assert.True(Await(view.Load("a.html")));
        Until(() => At(0.5f, 0.5f).G < 0.1f);
        // Short colours double each digit, so #f008 is FF000088. Red must still be FF and not be
        // darkened by the alpha of 88. The wait above ends when green drops from white's 1 to 0.
        Assert.Equal(Colour.Hex("#FF000088"), At(0.5f, 0.5f));
    }

    [Fact]
    public void What_goes_wrong_is_told_and_the_next_page_comes_all_the_same()
    {
        // Each successful load of this page sends one "here", so the count in heard tells how many
        // loads have come through.
        Write("a.html", "<script>Lumavo.send('here')</script>");
        Assert.False(Await(view.Load("missing.html")));
        Assert.Equal(PageFault.NotLoaded, view.Fault);

        Engine.Network.IsOffline = true;
        Assert.False(Await(view.Load("https://example.org/")));
        Assert.Equal(PageFault.NotLoaded, view.Fault);
        Assert.True(Await(view.Load("a.html")), "the device's own pages need no network");
        Until(() => heard.Count > 0);

        // The handler is attached before the browser is killed, so the event can't be missed.
        var ended = false;
        view.Ended += () => ended = true;
        KillBrowser();
        Until(() => ended);
        Assert.Equal(PageFault.Ended, view.Fault);
        Assert.True(Await(view.Load("a.html")));
        Until(() => heard.Count > 1);
        Assert.Equal(["here", "here"], heard);
    }

    [Fact]
    public void A_page_that_freezes_counts_as_ended_and_the_next_one_comes()
    {
        WebPage.Patience = TimeSpan.FromSeconds(2);
        Write("a.html", "<script>Lumavo.send('here')</script>");
        Assert.True(Await(view.Load("a.html")), $"{view.Fault}");
        // The endless loop starts from a timer, so the script given to Run can itself finish
        // before the page freezes.
        view.Run("setTimeout(() => { for (;;); })");
        Until(() => view.Fault != PageFault.None);
        Assert.Equal(PageFault.Ended, view.Fault);
        WebPage.Patience = TimeSpan.FromSeconds(15);
        Assert.True(Await(view.Load("a.html")), $"{view.Fault}");
        Until(() => heard.Count > 1);
        Assert.Equal(["here", "here"], heard);
    }

    /// <summary>Pages ask as soon as they begin, long before the visitor has been asked.</summary>
    [Fact]
    public void A_page_gets_the_position_once_that_is_allowed_also_if_it_asked_earlier()
    {
        // Only the single request has an answer for a refusal, so a denial is heard once. The last
        // watch is cleared at once and must stay silent throughout.
        Write("a.html", """
            <script>
              navigator.geolocation.getCurrentPosition(({coords}) => Lumavo.send('once', {at: coords.latitude}), () => Lumavo.send('refused'));
              const id = navigator.geolocation.watchPosition(({coords}) => Lumavo.send('watched', {at: coords.latitude}));
              navigator.geolocation.clearWatch(navigator.geolocation.watchPosition(() => Lumavo.send('not wanted any more')));
            </script>
            """);
        view.TellsPlace = true;
        Assert.True(Await(view.Load("a.html")));
        // While the permission is undecided the page gets neither a position nor a refusal, so a
        // whole second must pass without a message.
        Host.Run(1);
        Assert.Empty(heard);
        Permissions.Set(DevicePermission.Location, PermissionState.Denied);
        Until(() => heard.Count > 0);
        Assert.Equal(["refused"], heard);
        heard.Clear();
        Permissions.Set(DevicePermission.Location, PermissionState.Granted);
        Location.Feed(new(54.5, 10.5, 0, 4, 4, Clock.UtcNow), 0);
        Location.Start();
        Until(() => heard.Count > 1);
        // Both answers are expected although the single request was refused before. They may come
        // in either order and are therefore sorted.
        Assert.Equal(["once at=54.5", "watched at=54.5"], heard.Order());
    }

    [Fact]
    public void Without_a_browser_there_is_a_reason()
    {
        // No page is written, as the missing program is to be noticed before one is needed.
        Browser.Programs = ["no-such-browser"];
        Assert.False(Await(view.Load("a.html")));
        Assert.Equal(PageFault.NoBrowser, view.Fault);
    }

    /// <summary>Not each time does it leave a question open.</summary>
    [Fact]
    public void Nobody_waits_for_a_browser_that_dies_at_its_start()
    {
        // "true" is a Unix command that ends at once. Unlike a missing program it does start, so
        // the fault is NotLoaded and not NoBrowser; the repeats give different timings a chance.
        Browser.Programs = ["true"];
        for (int times = 0; times < 40; times++) Assert.False(Await(view.Load("a.html")));
        Assert.Equal(PageFault.NotLoaded, view.Fault);
    }

    /// <summary>
    /// The base goes first, so the folder is still there while the rest is being taken down.
    /// </summary>
    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(edition, recursive: true);
        GC.SuppressFinalize(this);
    }

    /// <summary>
    /// Names given to view.Load are looked up in "pages", not in the edition's folder itself.
    /// Creating the folder again does no harm if it is there.
    /// </summary>
    private void Write(string name, string text)
    {
        Directory.CreateDirectory(Path.Combine(edition, "pages"));
        File.WriteAllText(Path.Combine(edition, "pages", name), text);
    }

    /// <summary>
    /// Takes fractions of the picture, so tests don't depend on its size: 0.2 of 1000 pixels is
    /// column 200. They must stay below 1, which would lie one past the last pixel, and a page must
    /// have been shown, since Source can be null.
    /// </summary>
    private Colour At(float x, float y) => view.Source!.GetPixel((int)(x * view.Source.Width), (int)(y * view.Source.Height));

    /// <summary>
    /// Browser.Open has to hand over the browser that shows the page, for the caller then waits for
    /// its view to end. The processes it started are killed along with it.
    /// </summary>
    private static void KillBrowser()
    {
        using var program = Process.GetProcessById(Await(Browser.Open())!.Process.Id);
        program.Kill(entireProcessTree: true);
    }
}
