/*
 * Covers the map's ground with square pictures. Look picks the tiles in view, nearest the centre
 * first, and starts a Fetch for those neither known, under way nor lately failed. Fetch gets the
 * picture through Load, from the device's folder or else the server, and Keep adds it to known and
 * builds Layers anew. Open comes before Look, since it hands over the token that cancels loading.
 */
using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Mapsui;
using Mapsui.Layers;
using Mapsui.Styles;

namespace Lumavo.Map.Ground;

/// <summary>Square pictures from a map server. What was seen once stays on the device and is there offline too.</summary>
internal sealed class TileSource(string address) : GroundSource
{
    private const double WorldSize = MapPoint.WorldSize;
    private const int FinestLevel = 19, MostAtOnce = 6, MostKept = 500;
    private const double RetryAfter = 15;

    private readonly Dictionary<Tile, RasterFeature> known = [];
    private readonly HashSet<Tile> underWay = [];
    private readonly Dictionary<Tile, double> failedAt = [];
    /// <summary>
    /// Named by a hash of the address, so that pictures of two servers don't mix under the same
    /// tile name.
    /// </summary>
    private readonly string folder = Path.Combine(Files.DataFolder, "MapTiles", Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(address)))[..16]);
    private CancellationToken token;

    private readonly record struct Tile(int Level, int X, int Y)
    {
        private double Side => WorldSize / (1 << Level);

        /// <summary>
        /// Y counts from the north, while metres grow northwards from the middle of the world: at
        /// level 1, tile 1, 0 reaches from 0 to WorldSize / 2 both ways.
        /// </summary>
        public MRect Extent => new(X * Side - WorldSize / 2, WorldSize / 2 - (Y + 1) * Side, (X + 1) * Side - WorldSize / 2, WorldSize / 2 - Y * Side);

        public string Name => string.Create(CultureInfo.InvariantCulture, $"{Level}-{X}-{Y}");
    }

    public override Task Open(CancellationToken token)
    {
        this.token = token;
        return Task.CompletedTask;
    }

    public override void Look(GroundView view)
    {
        foreach (var tile in Within(view).OrderBy(tile => Distance(tile, view.Centre)))
        {
            if (underWay.Count >= MostAtOnce) return;
            // A tile without a failure counts as failed infinitely long ago and so passes.
            if (known.ContainsKey(tile) || Clock.RealTime - failedAt.GetValueOrDefault(tile, double.NegativeInfinity) < RetryAfter) continue;
            if (underWay.Add(tile)) Fetch(tile, view);
        }
    }

    private static IEnumerable<Tile> Within(GroundView view)
    {
        // The level whose tiles come nearest to 256 pixels on the screen: where WorldSize / 256 /
        // MetresPerPixel is 6, Log2 gives 2.58, hence level 3 with 8 tiles across.
        int level = Math.Clamp((int)Math.Round(Math.Log2(WorldSize / 256 / view.MetresPerPixel)), 0, FinestLevel), count = 1 << level;
        double side = WorldSize / count;
        var (low, high) = (view.Centre - view.Extent * 0.5, view.Centre + view.Extent * 0.5);
        // Index counts rows from the south, tiles from the north: of 8 rows, indices 4 to 6 become
        // y 1 to 3.
        for (int x = Index(low.X); x <= Index(high.X); x++)
            for (int y = count - 1 - Index(high.Y); y <= count - 1 - Index(low.Y); y++)
                yield return new(level, x, y);

        int Index(double metres) => Math.Clamp((int)Math.Floor((metres + WorldSize / 2) / side), 0, count - 1);
    }

    private static double Distance(Tile tile, MapPoint centre) => (new MapPoint(tile.Extent.Centroid.X, tile.Extent.Centroid.Y) - centre).Length;

    private async void Fetch(Tile tile, GroundView view)
    {
        try
        {
            if (await Load(tile) is { } picture) Keep(tile, picture, view);
            else failedAt[tile] = Clock.RealTime;
        }
        catch (OperationCanceledException)
        {
            // The map has gone, and nobody waits for the picture.
        }
        finally
        {
            // Frees the place after a failure or cancellation too; otherwise six such tiles would
            // keep Look from starting any more.
            underWay.Remove(tile);
        }
    }

    private async Task<byte[]?> Load(Tile tile)
    {
        var file = Path.Combine(folder, tile.Name);
        if (await Work.Run(() => File.Exists(file) ? File.ReadAllBytes(file) : null, token) is { } stored) return stored;
        var answer = await Http.Get(AddressOf(tile), token);
        // Checked before writing, or an answer that is no picture would be found on the device
        // next time.
        if (!answer.IsSuccess || Texture.Inspect(answer.Body) is null) return null;
        await Work.Run(() => DiskWrite.Spare(file, answer.Body), token);
        return answer.Body;
    }

    private string AddressOf(Tile tile) => address
        .Replace("{z}", tile.Level.ToString(CultureInfo.InvariantCulture), StringComparison.Ordinal)
        .Replace("{x}", tile.X.ToString(CultureInfo.InvariantCulture), StringComparison.Ordinal)
        .Replace("{y}", tile.Y.ToString(CultureInfo.InvariantCulture), StringComparison.Ordinal);

    /// <summary>Coarser pictures lie below and show through until the finer ones are there.</summary>
    private void Keep(Tile tile, byte[] picture, GroundView view)
    {
        known[tile] = new(new MRaster(picture, tile.Extent));
        // The 501st picture drives out the 125 farthest at once, so that not every further one
        // needs this sorting.
        if (known.Count > MostKept)
            foreach (var far in known.Keys.OrderByDescending(other => Distance(other, view.Centre)).Take(MostKept / 4).ToList()) known.Remove(far);
        Layers = [new MemoryLayer { Features = [.. known.OrderBy(entry => entry.Key.Level).Select(entry => entry.Value)], Style = new RasterStyle() }];
        Version++;
    }
}
