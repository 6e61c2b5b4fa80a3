/*
 * Checks how MediaSorting.Sort turns raw asset entries into the items that the media list shows.
 * Each test builds entries with Asset and hands them to the Sort helper, which adds a fixed rule
 * for what else may be seen, so no server or screen is needed. What is compared is the kind of an
 * item, who gets to see it, or how many items remain once copies are hidden. Nothing is shared
 * between the tests but constants and pure helpers.
 */
namespace Lumavo.Tests.Authoring;

public class MediaSortingTests
{
    private const string Ann = "ann@x.org";

    /// <summary>
    /// The name is what follows the last slash; without one LastIndexOf gives -1, so the slice
    /// starts at 0 and takes the whole path. The address carries the extension while the path
    /// doesn't, so "a/b" and "png" give address "a/b.png", path "a/b" and name "b".
    /// </summary>
    private static AssetListEntry Asset(string path, string extension, bool isServers = true, string createdBy = "") => new()
    {
        address = path + "." + extension, path = path, name = path[(path.LastIndexOf('/') + 1)..], extension = extension, isFromWebCMS = isServers, createdBy = createdBy,
    };

    /// <summary>
    /// The predicate stands in for permissions: of the paths used here it lets through just those
    /// below bob's shared folder. A null limitedTo lists media of all authors.
    /// </summary>
    private static List<ObjectItemData> Sort(string? limitedTo, params AssetListEntry[] assets) =>
        MediaSorting.Sort(assets, limitedTo, path => path.StartsWith("demo/bob@x.org/shared/", StringComparison.Ordinal));

    [Theory]
    [InlineData("demo/Common/_Object Prefabs/ship", "glb", true, ObjectAssetType.Gltf)]
    [InlineData("demo/Common/_Object Prefabs/ship", "glb", false, ObjectAssetType.Prefab)]
    [InlineData("elsewhere/lamp", "bundle", true, ObjectAssetType.Prefab)]
    [InlineData("elsewhere/lamp", "bundle", false, null)]
    [InlineData("_Object Prefabs_Development/lamp", "prefab", false, null)]
    [InlineData("_Videos/_Object Prefabs_Development/lamp", "prefab", false, ObjectAssetType.Prefab)]
    [InlineData("_Videos/rope", "mp4", true, ObjectAssetType.Video)]
    [InlineData("_VideosLooping/rope", "mp4", true, ObjectAssetType.VideoLoop)]
    [InlineData("_Vista Images/rope", "mp4", true, null)]
    [InlineData("_Vista Images/hall", "png", true, ObjectAssetType.Image)]
    [InlineData("_Videos/hall", "png", true, null)]
    [InlineData("pictures/hall", "png", true, null)]
    [InlineData("_Vista Images/hall_Thumbnail", "png", true, null)]
    [InlineData("_Vista Images/hall_256x256", "png", true, null)]
    [InlineData("_Vista Images/hall_256X256", "png", true, ObjectAssetType.Image)]
    [InlineData("_Videos/song", "mp3", true, ObjectAssetType.Audio)]
    [InlineData("_Object Prefabs/song", "mp3", true, ObjectAssetType.Prefab)]
    [InlineData("_Audio/notes", "txt", true, null)]
    public void Folder_extension_and_origin_tell_what_a_medium_is(string path, string extension, bool isServers, ObjectAssetType? kind)
    {
        // Null means that the medium was left out of the list, which is what the rows with a null
        // kind expect; two items from one asset would throw here.
        var item = Sort(null, Asset(path, extension, isServers)).SingleOrDefault();
        Assert.Equal(kind, item?.type);
        // The scene object made for the item has to lead back to the same address, whichever field
        // its kind stores it in.
        if (item != null) Assert.Equal(item.assetAddress, item.sceneObject.GetPathFromAssetType());
    }

    [Fact]
    public void An_author_sees_what_is_theirs_everybodys_or_allowed_and_nobody_elses()
    {
        AssetListEntry[] all =
        [
            Asset("demo/ann@x.org/_Vista Images/own", "png"),
            Asset("demo/Ann@X.org/_Vista Images/old", "png"),
            Asset("demo/joann@x.org/_Vista Images/ends-alike", "png"),
            Asset("demo/joann@x.org/_Vista Images/Common ann@x.org", "png"),
            Asset("demo/Common/_Vista Images/everybodys", "png"),
            Asset("demo/bob@x.org/shared/_Vista Images/allowed", "png"),
            Asset("demo/bob@x.org/_Object Prefabs/made-by-ann", "bundle", createdBy: Ann),
            Asset("demo/bob@x.org/_Object Prefabs/made-by-joann", "bundle", createdBy: "jo" + Ann),
        ];
        // The names are joined in the order of the input, so this also fails when sorting out
        // entries shuffles the rest.
        Assert.Equal("own old everybodys allowed made-by-ann", string.Join(" ", Sort(Ann, all).Select(item => item.sceneObject.objectID)));
        Assert.Equal(all.Length, Sort(null, all).Count);
    }

    /// <summary>A server hands out copies of what ships with an edition; authors may call their own media alike.</summary>
    [Theory]
    [InlineData("demo/ann@x.org/_Vista Images/hall", "own-id", 2)]
    [InlineData("demo/Common/_Vista Images/hall", "own-id", 1)]
    [InlineData("demo/author@x.org/_Vista Images/hall", "0dab01c0-565c-254d-c8c6-fd046f950668", 1)]
    public void Only_a_copy_of_it_hides_what_ships_with_the_edition(string path, string id, int listed)
    {
        var shipped = Asset("_Vista Images/hall", "jpg", isServers: false) with { address = "_Vista Images/hall" };
        var served = Asset(path, "png") with { address = id };
        // A count of 1 means that the served picture replaced or was hidden by the shipped one,
        // although their extensions differ; 2 means that both stay.
        Assert.Equal(listed, Sort(null, shipped, served).Count);
    }

    /// <summary>Content packages hold what ships with the edition, too.</summary>
    [Theory]
    [InlineData("_Vista Images/hall", "png")]
    [InlineData("_Videos/rope", "mp4")]
    public void What_is_listed_twice_stands_there_once(string path, string extension) =>
        Assert.Single(Sort(null, Asset(path, extension, isServers: false), Asset(path, extension, isServers: false) with { path = $"{path}.{extension}" }));
}
