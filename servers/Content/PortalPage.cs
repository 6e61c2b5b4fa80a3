namespace Lumavo.ContentServer;

/// <summary>What a shared link opens in a browser: one button, which hands the tour's code to the guide.</summary>
internal static class PortalPage
{
    /// <summary>The code and the place behind it never leave the browser; the page takes them from its own address.</summary>
    private const string Text = """
        <!doctype html>
        <html lang="en">
        <meta charset="utf-8">
        <meta name="viewport" content="width=device-width">
        <title>A tour for you</title>
        <style>
          body { margin: 0; min-height: 100vh; display: grid; place-items: center; background: #f6f2ea; color: #16232e; font: 17px/1.5 Inter, system-ui, sans-serif }
          main { max-width: 22rem; padding: 2rem; text-align: center }
          h1 { margin: 0 0 .5rem; font-size: 1.9rem; line-height: 1.2; letter-spacing: -.02em }
          p { margin: 0 0 1.75rem; color: #3a4752 }
          a { display: block; padding: 1rem; border-radius: 1rem; background: #c8431f; color: #fff; font-weight: 600; text-decoration: none }
          a:focus-visible { outline: 3px solid #1e73d8; outline-offset: 3px }
          small { display: block; margin-top: 1.25rem; color: #5b6873 }
        </style>
        <main>
          <h1>Somebody shares a tour with you</h1>
          <p>It opens in the guide on this device, and you can walk at once.</p>
          <a id="open">Open the tour</a>
          <small>Nothing happens? Then the guide isn't installed here yet.</small>
        </main>
        <script>
          // A chat may have added something of its own behind the code.
          const code = location.search.slice(1).split("&")[0], place = location.hash;
          const open = document.getElementById("open");
          if (/^[\w-]{6}$/.test(code)) open.href = "SCHEME://join?" + code + (/^#[\w-]+$/.test(place) ? place : "");
          else {
            document.querySelector("h1").textContent = "This link is incomplete";
            document.querySelector("p").textContent = "Ask for it once more, and copy it to its last letter.";
            open.remove();
            document.querySelector("small").remove();
          }
        </script>
        </html>
        """;

    /// <param name="scheme">How links begin that the guide opens.</param>
    public static void Map(WebApplication app, string scheme) =>
        app.MapGet("/portal", () => Results.Text(Text.Replace("SCHEME", scheme, StringComparison.Ordinal), "text/html; charset=utf-8"));
}
