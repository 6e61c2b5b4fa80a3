using System.Collections;
using System.Collections.ObjectModel;
using System.Reflection;

namespace Lumavo.General.Database;

/// <summary>
/// A copy of the database that later changes don't touch, so that a worker can write it down. Records that are the
/// same object in the database are the same in the copy. Whatever fields records have or get, all are copied.
/// </summary>
internal sealed class DatabaseSnapshot
{
    /// <summary>That many take a millisecond or two. A larger tour goes on in the next frames.</summary>
    private const int ObjectsPerFrame = 2000;

    private static readonly Func<object, object> CloneFields =
        typeof(object).GetMethod(nameof(MemberwiseClone), BindingFlags.Instance | BindingFlags.NonPublic)!.CreateDelegate<Func<object, object>>();

    /// <summary>Of each kind of record, the fields that hold lists or other records.</summary>
    private static readonly Dictionary<Type, FieldInfo[]> Parts = [];

    private readonly Dictionary<object, object> copies = new(ReferenceEqualityComparer.Instance);

    /// <summary>Copied scenes and the objects that they held at that moment.</summary>
    private readonly List<(SceneRecord Copy, SceneObjectRecord[] Objects)> held = [];

    private DatabaseSnapshot() { }

    /// <summary>Which record belongs where is settled within the call, whatever the size of the tour.</summary>
    public static async Task<DataRoot> Of(DataRoot root)
    {
        var copy = new DatabaseSnapshot();
        var whole = (DataRoot)copy.Copy(root);
        await copy.CopyObjects();
        return whole;
    }

    private async Task CopyObjects()
    {
        int copied = 0;
        foreach (var (scene, objects) in held)
        {
            if (copied >= ObjectsPerFrame)
            {
                await Task.Yield();
                copied = 0;
            }
            scene.objects = new(objects.Select(item => (SceneObjectRecord)CopyFields(item)));
            copied += objects.Length;
        }
    }

    private object Copy(object record)
    {
        if (copies.TryGetValue(record, out object? copy)) return copy;
        copy = copies[record] = CopyFields(record);
        if (record is SceneRecord scene) held.Add(((SceneRecord)copy, [.. scene.objects]));
        return copy;
    }

    private object CopyFields(object record)
    {
        object copy = CloneFields(record);
        foreach (var part in PartsOf(record.GetType())) part.SetValue(copy, CopyPart(part.GetValue(record)));
        return copy;
    }

    private object? CopyPart(object? part)
    {
        if (part is null) return null;
        if (part is IDictionary) return Activator.CreateInstance(part.GetType(), part);
        if (part is not IList from) return Copy(part);
        var list = (IList)Activator.CreateInstance(part.GetType())!;
        foreach (object item in from) list.Add(item.GetType().IsValueType || item is string ? item : Copy(item));
        return list;
    }

    private static FieldInfo[] PartsOf(Type record)
    {
        if (Parts.TryGetValue(record, out var known)) return known;
        return Parts[record] = [.. record.GetFields(BindingFlags.Instance | BindingFlags.Public)
            .Where(field => !field.FieldType.IsValueType && field.FieldType != typeof(string) && field.FieldType != typeof(ObservableCollection<SceneObjectRecord>))];
    }
}
