/*
 * Holds the decoded print and the painted code of one board, and owns both bitmaps until Dispose.
 */
using Lumavo.Engine;
using Lumavo.Simulation.Places;
using Lumavo.Simulation.Town;
using SkiaSharp;

namespace Lumavo.Simulation.View;

/// <summary>What hangs on a board: the printed picture and perhaps a code, as pixels.</summary>
internal sealed class Paper : IDisposable
{
    public Paper(Board board, PrintPlace place)
    {
        Place = place;
        using var read = SKBitmap.Decode(board.Print);
        // A print that can't be decoded becomes a single pixel, so there is still a bitmap to
        // draw. The copy outlives the decoded bitmap, which is released here.
        Print = read == null ? new SKBitmap(1, 1, SKColorType.Rgba8888, SKAlphaType.Opaque) : read.Copy(SKColorType.Rgba8888);
        Code = board.Code == "" ? null : CodePicture.Paint(board.Code, board.Inverted);
    }

    public PrintPlace Place { get; }
    public SKBitmap Print { get; }
    public SKBitmap? Code { get; }

    public void Dispose()
    {
        Print.Dispose();
        Code?.Dispose();
    }
}
