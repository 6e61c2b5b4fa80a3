namespace Lumavo.Helpers;

/// <summary>Steps through a list and round its ends.</summary>
public static class ListHelpers
{
    /// <summary>The item after the first equal one; the item itself when it isn't in the list.</summary>
    public static T GetNextItem<T>(IReadOnlyList<T> list, T currentItem)
    {
        for (int i = 0; i < list.Count; i++)
            if (Equals(list[i], currentItem)) return list[(i + 1) % list.Count];
        return currentItem;
    }

    /// <summary>The item before the last equal one; the item itself when it isn't in the list.</summary>
    public static T GetPrevItem<T>(IReadOnlyList<T> list, T currentItem)
    {
        for (int i = list.Count - 1; i >= 0; i--)
            if (Equals(list[i], currentItem)) return list[(i + list.Count - 1) % list.Count];
        return currentItem;
    }
}
