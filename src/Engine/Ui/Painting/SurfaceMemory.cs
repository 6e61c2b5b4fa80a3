/*
 * Lends unmanaged blocks and takes them back into a shared free list, which Rent searches before
 * it allocates. Callers hand back the pair they got, as its size keeps the count right.
 */
using System.Runtime.InteropServices;

namespace Lumavo.Engine;

/// <summary>Memory for painted surfaces, used again: fresh pages cost more than painting on them.</summary>
internal static unsafe class SurfaceMemory
{
    private const nuint Step = 1 << 20, MostKept = 48 << 20;

    private static readonly List<(nint Start, nuint Size)> Free = [];
    private static nuint kept;

    public static (nint Start, nuint Size) Rent(int bytes)
    {
        var size = ((nuint)bytes + Step - 1) / Step * Step;
        int best = -1;
        // The smallest fit wins, but none over twice the need: 3 MiB may get 6, not 7.
        for (int i = 0; i < Free.Count; i++)
            if (Free[i].Size >= size && Free[i].Size <= size * 2 && (best < 0 || Free[i].Size < Free[best].Size)) best = i;
        if (best < 0) return ((nint)NativeMemory.Alloc(size), size);
        var block = Free[best];
        Free.RemoveAt(best);
        kept -= block.Size;
        return block;
    }

    public static void Return((nint Start, nuint Size) block)
    {
        if (block.Start == 0) return;
        Free.Add(block);
        kept += block.Size;
        // The oldest returns go first; a block over 48 MiB empties the list, itself included.
        while (kept > MostKept)
        {
            NativeMemory.Free((void*)Free[0].Start);
            kept -= Free[0].Size;
            Free.RemoveAt(0);
        }
    }
}
