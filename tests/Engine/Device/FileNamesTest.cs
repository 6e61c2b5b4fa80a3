/*
 * Pins down which file names are accepted, whatever system runs the tests, and which relative
 * paths may lead into a folder.
 */
namespace Lumavo.Engine.Tests.Device;

public class FileNamesTest
{
    /// <summary>
    /// Windows reserves NUL and LPT1 even with an ending, so "nul.txt" is refused while "nulls.txt"
    /// passes.
    /// </summary>
    [Theory]
    [InlineData("harbour.jpg", true)]
    [InlineData("Übergang =+ (2).glb", true)]
    [InlineData(".hidden", true)]
    [InlineData("", false)]
    [InlineData("..", false)]
    [InlineData("a/b", false)]
    [InlineData("a\\b", false)]
    [InlineData("what?", false)]
    [InlineData("line\nbreak", false)]
    [InlineData("nul.txt", false)]
    [InlineData("LPT1", false)]
    [InlineData("nulls.txt", true)]
    [InlineData("ends with a dot.", false)]
    public void Refuses_the_same_names_on_every_system(string name, bool valid) =>
        Assert.Equal(valid, FileNames.IsValid(name));

    /// <summary>
    /// A refused path comes back as null, not as an exception. "C:/windows" is refused on Unix too,
    /// where it would be relative.
    /// </summary>
    [Theory]
    [InlineData("models/door.glb", true)]
    [InlineData("../../etc/passwd", false)]
    [InlineData("models/../../secret", false)]
    [InlineData("/etc/passwd", false)]
    [InlineData("C:/windows", false)]
    public void A_path_from_outside_stays_in_its_folder(string relative, bool allowed) =>
        Assert.Equal(allowed ? Path.Combine("/data", relative) : null, FileNames.Inside("/data", relative));
}
