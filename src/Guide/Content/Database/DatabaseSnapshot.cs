using System.Collections;
using System.Reflection;

namespace Lumavo.General.Database;

/// <summary>
/// A copy of the database that later changes don't touch, so that a worker can write it down. Whatever fields records have
/// or get, all are copied.
/// </summary>
internal sealed class DatabaseSnapshot
{
    /// <summary>So many objects take a millisecond. A larger tour goes on in the next frames.</summary>
    private const int MostPerFrame = 1500, WeightOfPlace = 6;

    private static readonly Func<object, object> CloneFields =
        typeof(object).GetMethod(nameof(MemberwiseClone), BindingFlags.Instance | BindingFlags.NonPublic)!.CreateDelegate<Func<object, object>>();

    /// <summary>Of each kind of record, the fields that hold lists or other records.</summary>
    private static readonly Dictionary<Type, FieldInfo[]> Parts = [];

    private readonly Dictionary<SceneRecord, SceneRecord> scenes = new(ReferenceEqualityComparer.Instance);
    private readonly Dictionary<StationRecord, StationRecord> stations = new(ReferenceEqualityComparer.Instance);
    private int copied;

    private DatabaseSnapshot() { }

    /// <summary>Which record belongs where is settled within the call, whatever the size of the tour.</summary>
    public static async Task<DataRoot> Of(DataRoot root)
    {
        var whole = (DataRoot)CloneFields(root);
        whole.projectSpecificFields = new(root.projectSpecificFields);
        (whole.scenes, whole.stations, whole.tours) = ([.. root.scenes], [.. root.stations], [.. root.tours]);
        var stops = whole.tours.ConvertAll(tour => tour.stations.ToArray());
        var places = whole.stations.Concat(stops.SelectMany(tour => tour)).Distinct<StationRecord>(ReferenceEqualityComparer.Instance)
            .Select(station => (station, Scenes: station.scenes.ToArray())).ToList();
        var contents = whole.scenes.Concat(places.SelectMany(place => place.Scenes)).Distinct<SceneRecord>(ReferenceEqualityComparer.Instance)
            .Select(scene => (scene, Objects: scene.objects.ToArray())).ToList();
        await new DatabaseSnapshot().Fill(whole, stops, places, contents);
        return whole;
    }

    /// <summary>Records that are the same object in the database are the same in the copy.</summary>
    private async Task Fill(DataRoot whole, List<StationRecord[]> stops, List<(StationRecord, SceneRecord[])> places, List<(SceneRecord, SceneObjectRecord[])> contents)
    {
        foreach (var (station, _) in places)
        {
            await Spread(WeightOfPlace);
            stations[station] = Copy(station);
        }
        foreach (var (scene, objects) in contents)
        {
            await Spread(WeightOfPlace + objects.Length);
            var copy = scenes[scene] = Copy(scene);
            copy.objects = new(objects.Select(Copy));
        }
        foreach (var (station, held) in places) stations[station].scenes = [.. held.Select(scene => scenes[scene])];
        whole.scenes = whole.scenes.ConvertAll(scene => scenes[scene]);
        whole.stations = whole.stations.ConvertAll(station => stations[station]);
        whole.tours = whole.tours.ConvertAll(Copy);
        foreach (var (tour, held) in whole.tours.Zip(stops)) tour.stations = [.. held.Select(station => stations[station])];
    }

    private async ValueTask Spread(int weight)
    {
        if (copied > 0 && copied + weight > MostPerFrame)
        {
            await Task.Yield();
            copied = 0;
        }
        copied += weight;
    }

    private static T Copy<T>(T record) where T : class
    {
        var copy = (T)CloneFields(record);
        foreach (var part in PartsOf(record.GetType())) part.SetValue(copy, CopyPart(part.GetValue(record)));
        return copy;
    }

    private static object? CopyPart(object? part)
    {
        if (part is null or string) return part;
        if (part is IDictionary) return Activator.CreateInstance(part.GetType(), part);
        if (part is not IList from) return Copy(part);
        var list = (IList)Activator.CreateInstance(part.GetType())!;
        foreach (object item in from) list.Add(item.GetType().IsValueType ? item : CopyPart(item));
        return list;
    }

    /// <summary>Lists of scenes, objects and stations aren't among them: who belongs to them is settled already.</summary>
    private static FieldInfo[] PartsOf(Type record)
    {
        if (Parts.TryGetValue(record, out var known)) return known;
        return Parts[record] = [.. record.GetFields(BindingFlags.Instance | BindingFlags.Public).Where(field => !field.FieldType.IsValueType
            && field.FieldType != typeof(string)
            && field.Name is not (nameof(StationRecord.scenes) or nameof(SceneRecord.objects) or nameof(TourRecord.stations)))];
    }
}
