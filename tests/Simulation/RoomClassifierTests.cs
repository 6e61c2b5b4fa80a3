/*
 * Checks what ImageClassifier reports when the visitor looks around in the museum. The constructor
 * leaves the town for the museum, switches AR on and collects the reports in one list. Look
 * empties that list after each move, so that what it returns belongs to the present view.
 */
using System.Numerics;
using Lumavo.Engine;

namespace Lumavo.Simulation.Tests;

/// <summary>What the phone's camera recognises of a house.</summary>
public sealed class RoomClassifierTests : PlaceTest
{
    private readonly List<string> said = [];

    public RoomClassifierTests()
    {
        Place.GoTo(Path.Combine(Town, "..", "museum"));
        SwitchArOn();
        ImageClassifier.Classified += said.Add;
    }

    /// <summary>The latest of what it says within two seconds.</summary>
    private string Look(Vector2 at, float yaw)
    {
        Stand(at, yaw);
        said.Clear();
        Host.Run(2);
        Assert.InRange(said.Count, 3, 5);
        return said[^1];
    }

    [Fact]
    public void It_names_the_rooms_in_the_picture_the_largest_first()
    {
        Assert.StartsWith("K12,0.9", Look(new(11, 5), 30));
        string throughDoor = Look(new(6, -5), 0);
        // Semicolons part the results and a comma ends each name, so "K04,0.5;K13right,0.4" gives
        // K04 and K13right. Sorting leaves open which is larger.
        Assert.Equal(["K04", "K13right"], throughDoor.Split(';').Select(result => result.Split(',')[0]).Order());
        Assert.StartsWith("K13left,", Look(new(-2, 0), 270));
    }

    [Fact]
    public void It_sees_nothing_through_a_finger()
    {
        Place.Settings.Covered = true;
        Assert.Equal(ImageClassifier.Nothing, Look(new(11, 5), 30));
    }
}
