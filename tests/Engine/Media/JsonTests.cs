/*
 * Checks the JSON form of vectors and rotations, written and read back through Json, and the media
 * types that Mime gives for file endings. The expected texts are compared letter by letter, so the
 * order of the properties and the ".0" of whole numbers belong to the format.
 */
using System.Numerics;

namespace Lumavo.Engine.Tests;

public class JsonTests
{
    [Theory]
    [InlineData(0, """{"x":0.0,"y":0.0,"z":0.0,"magnitude":0.0,"sqrMagnitude":0.0}""")]
    [InlineData(1, """{"x":1.0,"y":0.0,"z":0.0,"magnitude":1.0,"sqrMagnitude":1.0}""")]
    [InlineData(2, """{"x":2.0,"y":0.0,"z":0.0,"normalized":{"x":1.0,"y":0.0,"z":0.0,"magnitude":1.0,"sqrMagnitude":1.0},"magnitude":2.0,"sqrMagnitude":4.0}""")]
    public void A_vector_is_written_with_its_direction_unless_that_is_being_written_already(float x, string text)
    {
        // For x = 2 the direction (1, 0, 0) is written inside the vector but has no "normalized"
        // of its own, which ends the nesting. Vectors of length 0 and 1 have none either.
        Assert.Equal(text, Json.Write(new Vector3(x, 0, 0)));
        Assert.Equal(new Vector3(x, 0, 0), Json.Read<Vector3>(text));
    }

    [Fact]
    public void Angles_win_over_a_rotation_s_other_numbers()
    {
        var turned = Angles.ToRotation(10, 20, 30);
        var read = Json.Read<Quaternion>(Json.Write(turned));
        Assert.Equal(0, Angles.Between(turned, read), 0.1f);

        // The four numbers say "not turned", yet the 90 degrees are what is read.
        read = Json.Read<Quaternion>("""{"x":0,"y":0,"z":0,"w":1,"eulerAngles":{"x":0,"y":90,"z":0}}""");
        Assert.Equal(90, Angles.From(read).Y, 0.01f);
        // Numbers left out are read as 0, w included, so this is not the unturned rotation with
        // its w of 1.
        Assert.Equal(new Quaternion(0, 1, 0, 0), Json.Read<Quaternion>("""{"y":1}"""));
    }

    [Theory]
    [InlineData("photo.JPG", "image/jpeg")]
    [InlineData(".glb", "model/gltf-binary")]
    [InlineData("mp4", "video/mp4")]
    [InlineData("thing.xyz", "application/octet-stream")]
    [InlineData("", "application/octet-stream")]
    public void Extensions_have_their_type(string file, string type) => Assert.Equal(type, Mime.OfExtension(file));
}
