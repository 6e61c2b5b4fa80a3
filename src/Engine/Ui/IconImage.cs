using System.Numerics;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>A line drawing by name, such as "camera" or "chevron-right"; sharp at every size.</summary>
[Content("IconImage")]
public sealed class IconImage : Graphic
{
    private static readonly Dictionary<string, SKPath> Known = [];
    private static readonly Lazy<string> Drawings = new(() =>
        "\n" + File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Icons", "lucide.txt")));

    /// <summary>Drawings stand on a field of this size.</summary>
    internal const float Field = 24;

    /// <summary>All names are listed in Icons/lucide.txt; "" shows nothing.</summary>
    [Setting] public string Name { get; set => Change(ref field, value); } = "";

    /// <summary>Width of the lines where the field has 24.</summary>
    [Setting] public float Stroke { get; set => Change(ref field, value); } = 2;

    /// <summary>Fills closed shapes as well, for "play", "heart" or "star".</summary>
    [Setting] public bool IsFilled { get; set => Change(ref field, value); }

    /// <summary>Turns round in right-to-left languages, for arrows that mean forth and back.</summary>
    [Setting] public bool FollowsLanguage { get; set => Change(ref field, value); }

    internal override bool IsSnapped => false;

    internal override void Paint(SKCanvas canvas, Vector2 size)
    {
        if (Name.Length == 0) return;
        float scale = Math.Min(size.X, size.Y) / Field;
        var paint = Brush(size);
        paint.Style = IsFilled ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Stroke;
        paint.StrokeWidth = Stroke;
        paint.StrokeCap = SKStrokeCap.Round;
        paint.StrokeJoin = SKStrokeJoin.Round;
        canvas.Save();
        canvas.Translate(size.X / 2, size.Y / 2);
        canvas.Scale(FollowsLanguage && Ui.IsRightToLeft ? -scale : scale, scale);
        canvas.Translate(-Field / 2, -Field / 2);
        canvas.DrawPath(PathOf(Name), paint);
        canvas.Restore();
        paint.Style = SKPaintStyle.Fill;
    }

    internal static SKPath PathOf(string name)
    {
        if (Known.TryGetValue(name, out var path)) return path;
        int start = Find(name);
        if (start < 0)
        {
            Log.Warning($"There is no icon \"{name}\".");
            return Known[name] = new SKPath();
        }
        start += name.Length + 2;
        return Known[name] = SKPath.ParseSvgPathData(Drawings.Value[start..Drawings.Value.IndexOf('\n', start)]);
    }

    private static int Find(string name) => Drawings.Value.IndexOf($"\n{name} ", StringComparison.Ordinal);
}
