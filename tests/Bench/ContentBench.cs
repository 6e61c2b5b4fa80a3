/*
 * Measures large content in two parts. ReadTour writes a made-up tour as JSON and times parsing it
 * against the JSON library alone, then taking it over and beginning to save it. ShowList times
 * thumbnails for 200 pictures against decoding them in parallel. Middle does the timing and Finish
 * waits for tasks; both the waits and the list step the host, as work may have to continue on this
 * thread.
 */
using System.Diagnostics;
using Lumavo.Engine;
using Lumavo.Engine.Rendering;
using Lumavo.General;
using Lumavo.General.Database;
using Lumavo.General.Database.Records;
using Lumavo.Network;
using Lumavo.UI;
using Newtonsoft.Json;

namespace Lumavo.Bench;

/// <summary>A very large tour: read from its text, taken over by the main thread, and written.</summary>
public static class ContentBench
{
    private const int Stations = 1000, ScenesEach = 3, Objects = 20_000, Runs = 9, Pictures = 200;

    public static void Run()
    {
        ReadTour();
        ShowList();
    }

    /// <summary>The first look at a list of stations: every picture has to be made smaller.</summary>
    private static void ShowList()
    {
        Host.Reset();
        string folder = Directory.CreateTempSubdirectory("lumavo-bench-").FullName;
        Host.Start(new() { DataFolder = Path.Combine(folder, "device") });
        Resources.Folders.Add(folder);
        UploadDownloadManager.handlers.Add(new LocalDownloadHandler());
        var images = new ImageManager();
        new Node("Images").Add(images);
        // The same photo under 200 names, so that each request has a file of its own to read.
        string[] files = [.. Enumerable.Range(0, Pictures).Select(number => Path.Combine(folder, "list", $"{number}.jpg"))];
        Directory.CreateDirectory(Path.Combine(folder, "list"));
        byte[] photo = Photo().EncodeJpeg();
        foreach (string file in files) File.WriteAllBytes(file, photo);

        long most = 0;
        var ours = Middle(() =>
        {
            var all = Task.WhenAll(Enumerable.Range(0, Pictures).Select(Show));
            // Stepping lets the requests go on, and after each step the managed memory is read.
            // The peak covers all runs, the untimed one too.
            while (!all.IsCompleted)
            {
                Host.Step(1 / 60.0);
                most = Math.Max(most, GC.GetTotalMemory(forceFullCollection: false));
            }
        });
        // The list itself holds only what is on the screen.
        async Task Show(int number) => await images.GetThumbnailForImage($"list/{number}", generateThumbnail: true, square: true);

        // The photo is 1600 x 1200, so its longer side is 4/3 of its shorter one: were ShorterSide
        // 300, this would pass 400.
        var theirs = Middle(() => Parallel.ForEach(files, file => ImageFiles.Decode(File.ReadAllBytes(file), SmallPicture.ShorterSide * 4 / 3)));
        Report.Compare($"{Pictures} pictures of a list, with {most >> 20} MB at most", limit: 1.5, ours, "decoding them on all cores", theirs);
        Host.Reset();
        Directory.Delete(folder, recursive: true);
    }

    private static void ReadTour()
    {
        Host.Reset();
        Host.Start();
        var database = new DatabaseManager();
        new Node("Global").Add(new Global { settings = new(), contentManager = new(), databaseManager = database, userManager = new() });
        // The tour goes through the manager once, so both sides parse text that the manager itself
        // has written.
        database.LoadFromParsedJSON(MakeTour());
        string text = Finish(database.GetCurrentDatabaseAsJsonAsync());

        var theirs = Middle(() => JsonConvert.DeserializeObject<DataRoot>(text, Json.Settings));
        DataRoot? read = null;
        // Each run replaces read; the last result is what is taken over below.
        Report.Compare($"reading a tour of {text.Length >> 20} MB", limit: 1.5, Middle(() => read = Finish(database.ParseJSON(text))), "the JSON library alone", theirs);
        Console.WriteLine($"taking it over, on the main thread: {Middle(() => database.LoadFromParsedJSON(read)).Milliseconds:0.0} ms (at most 16)");

        // The save's own work goes on on a worker; what the caller waits for is the snapshot.
        Task save = Task.CompletedTask;
        // The clock stops when SaveFile returns its task. Finishing the save between runs,
        // untimed, keeps two saves from overlapping.
        var begun = Middle(() => save = database.SaveFile(updateTimestamp: false), after: () => Finish(save));
        Console.WriteLine($"beginning to store an edit of it, on the main thread: {begun.Milliseconds:0.0} ms (at most 4)");
        Host.Reset();
    }

    private static Texture Photo()
    {
        var photo = new Texture(1600, 1200);
        // Every fourth byte is an opaque alpha. The others follow position and row (6400 bytes
        // each) and wrap at 256: byte 64000 gives 659 + 10 = 669, stored as 157.
        for (int i = 0; i < photo.Bytes.Length; i++) photo.Bytes[i] = (byte)(i % 4 == 3 ? 255 : i / 97 + i / 6400);
        return photo;
    }

    private static DataRoot MakeTour()
    {
        var root = new DataRoot();
        for (int number = 1; number <= Stations; number++)
        {
            var station = new StationRecord { stationIDInt = number, stationID = $"{number:000}", titleTerm = $"station{number:000}.title" };
            root.stations.Add(station);
            for (int part = 0; part < ScenesEach; part++)
            {
                var scene = new SceneRecord { sceneID = $"{root.scenes.Count + 1:000}", titleTerm = "a title", descriptionTerm = "a description" };
                root.scenes.Add(scene);
                // The same record is in the root's list and in its station's, not a copy.
                station.scenes.Add(scene);
            }
        }
        // Dealt out in turn over 3000 scenes: 20,000 objects give the first 2000 scenes seven each
        // and the others six.
        for (int number = 0; number < Objects; number++)
            root.scenes[number % root.scenes.Count].objects.Add(
                new() { objectID = Guid.NewGuid().ToString(), imagePath = $"pictures/{number}", sceneRelX = number * 0.1f });
        return root;
    }

    private static T Finish<T>(Task<T> task)
    {
        // The cast picks the overload below; without it this method would call itself for ever.
        Finish((Task)task);
        return task.Result;
    }

    private static void Finish(Task task)
    {
        while (!task.IsCompleted) Host.Step(1 / 60.0);
        // Throws the task's own exception if it failed, not one wrapped in an AggregateException.
        task.GetAwaiter().GetResult();
    }

    private static Cost Middle(Action action, Action? after = null)
    {
        // The action runs ten times, once untimed to warm up and nine times on the clock, so it
        // must bear repeating. Collecting before each run keeps the garbage of the last one out of
        // its time, and what is done after it isn't timed either.
        GC.Collect();
        action();
        after?.Invoke();
        var times = new double[Runs];
        for (int run = 0; run < Runs; run++)
        {
            GC.Collect();
            long started = Stopwatch.GetTimestamp();
            action();
            times[run] = Stopwatch.GetElapsedTime(started).TotalMilliseconds;
            after?.Invoke();
        }
        return new(Cost.Percentile(times, 0.5), 0);
    }
}
