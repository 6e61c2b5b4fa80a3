using System.Collections;

namespace Lumavo.Engine;

/// <summary>The members of a list that only its owner changes. Walking through them allocates nothing.</summary>
public readonly struct Roster<T>(List<T> members) : IReadOnlyList<T>
{
    public int Count => members.Count;

    public T this[int index] => members[index];

    public List<T>.Enumerator GetEnumerator() => members.GetEnumerator();

    IEnumerator<T> IEnumerable<T>.GetEnumerator() => members.GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => members.GetEnumerator();
}
