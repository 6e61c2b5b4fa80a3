/*
 * Paints the prints and codes near the phone onto a grey picture, without a GPU. Paint picks the
 * boards within reach, drops those seen from behind or hidden, and hands the rest to Paste, which
 * projects the corners and draws through a matrix from Perspective. Decoded papers are kept by
 * board id until Dispose, so a board is decoded at most once before that.
 */
using System.Numerics;
using Lumavo.Simulation.Phone;
using Lumavo.Simulation.Town;
using Lumavo.Simulation.Visit;
using SkiaSharp;

namespace Lumavo.Simulation.View;

/// <summary>
/// The camera's picture where there is no GPU: only prints and codes on a grey ground, but where they really are and as
/// slanted as they are seen.
/// </summary>
internal sealed class PaperView(TownModel town, Sight sight) : IDisposable
{
    private const float Furthest = 12;

    private readonly Dictionary<string, Paper> papers = [];

    /// <summary>RGBA, rows from the top down.</summary>
    public byte[] Paint(Lens lens, int width, int height)
    {
        using var picture = new SKBitmap(width, height, SKColorType.Rgba8888, SKAlphaType.Opaque);
        using var canvas = new SKCanvas(picture);
        canvas.Clear(new SKColor(150, 152, 150));
        var near = town.Place.Boards
            .Select(b => (Board: b, Place: town.PrintOf(b)))
            .Where(b => Vector3.Distance(b.Place.Centre, lens.Device.Position) < Furthest)
            .OrderByDescending(b => Vector3.Distance(b.Place.Centre, lens.Device.Position));
        foreach (var (board, place) in near)
        {
            // Drops boards seen from behind or nearly edge-on, where the four corners would
            // collapse towards a line.
            if (Vector3.Dot(lens.Device.Position - place.Centre, place.Facing) <= 0.02f) continue;
            // The line of sight ends 0.1 in front of the paper, not on it. One point decides for
            // the whole board, so a half-hidden board is painted entirely or not at all.
            if (!sight.IsOpen(lens.Device.Position, place.Centre + place.Facing * 0.1f)) continue;
            if (!papers.TryGetValue(board.Id, out var paper)) papers[board.Id] = paper = new Paper(board, place);
            Paste(canvas, paper.Print, lens, place, place.Centre, place.Size, width, height);
            // After the print, so that the code lies on top where they overlap.
            if (paper.Code != null) Paste(canvas, paper.Code, lens, place, place.CodeCentre, new Vector2(place.CodeSize), width, height);
        }
        return picture.Bytes;
    }

    public void Dispose()
    {
        foreach (var paper in papers.Values) paper.Dispose();
        papers.Clear();
    }

    private static void Paste(SKCanvas canvas, SKBitmap paper, Lens lens, PrintPlace place, Vector3 centre, Vector2 size, int width, int height)
    {
        var (right, up) = (place.Right * (size.X / 2), Vector3.UnitY * (size.Y / 2));
        // From the top left clockwise, as seen from the front; Perspective relies on this order.
        Vector3[] corners = [centre - right + up, centre + right + up, centre + right - up, centre - right - up];
        var seen = corners.Select(lens.Project).ToArray();
        // A corner behind or almost at the lens has no usable projection, so the whole paper is
        // left out.
        if (seen.Any(s => s.Z < 0.05f)) return;
        // Projected heights grow upwards but bitmap rows run down, hence 1 - Y.
        SKPoint[] to = [.. seen.Select(s => new SKPoint(s.X * width, (1 - s.Y) * height))];
        canvas.Save();
        canvas.SetMatrix(Perspective(paper.Width, paper.Height, to));
        using var image = SKImage.FromBitmap(paper);
        canvas.DrawImage(image, 0, 0, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        canvas.Restore();
    }

    /// <summary>The matrix that brings a rectangle onto any four corners.</summary>
    private static SKMatrix Perspective(float width, float height, SKPoint[] to)
    {
        float dx1 = to[1].X - to[2].X, dx2 = to[3].X - to[2].X, dx3 = to[0].X - to[1].X + to[2].X - to[3].X;
        float dy1 = to[1].Y - to[2].Y, dy2 = to[3].Y - to[2].Y, dy3 = to[0].Y - to[1].Y + to[2].Y - to[3].Y;
        // Zero if corners 1, 2 and 3 lie on one line, and the division then gives no usable
        // matrix.
        var size = dx1 * dy2 - dx2 * dy1;
        float g = (dx3 * dy2 - dx2 * dy3) / size, h = (dx1 * dy3 - dx3 * dy1) / size;
        // Dividing by width and height turns the paper's pixels into shares from 0 to 1. The pixel
        // at (width, 0) becomes (1 + g) * to[1] over 1 + g, which is to[1]. If the corners form a
        // parallelogram, g and h are 0 and the perspective drops out.
        return new SKMatrix(
            (to[1].X - to[0].X + g * to[1].X) / width, (to[3].X - to[0].X + h * to[3].X) / height, to[0].X,
            (to[1].Y - to[0].Y + g * to[1].Y) / width, (to[3].Y - to[0].Y + h * to[3].Y) / height, to[0].Y,
            g / width, h / height, 1);
    }
}
