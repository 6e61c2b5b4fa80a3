/*
 * Takes ready-made pieces by name, moves the eye or taps, and checks which nodes have turned or
 * become active once Host.Run has given them time to react.
 */
using System.Numerics;

namespace Lumavo.Tests.Interactive;

/// <summary>The pieces that authors copy.</summary>
public sealed class CabinetTests : InteractiveTest
{
    [Fact]
    public void The_gate_opens_before_the_visitor_and_shuts_behind_him()
    {
        var leaf = Take("gate").FindNode("Leaf")!;
        Eye = new(0, 1.4f, -2);
        Host.Run(2.5);
        // Measured against the unturned leaf, so 0 means shut; the visitor has meanwhile passed
        // from one side of the gate to the other.
        Assert.Equal(98, Angles.Between(Quaternion.Identity, leaf.LocalRotation), 1f);
        Eye = new(0, 1.4f, 3);
        Host.Run(2.5);
        Assert.Equal(0, Angles.Between(Quaternion.Identity, leaf.LocalRotation), 1f);
    }

    [Fact]
    public void Breakfast_is_tea_in_English_and_Arabic_and_coffee_in_German_and_cups_come_when_called()
    {
        var table = Take("breakfast");
        Eye = new(0, 0.9f, -2);
        LookTowards(new(0, 0.9f, 0));
        // Lists the active nodes in this fixed order, so the comparison also proves that the other
        // drinks are hidden.
        string Served() => string.Join(' ', new[] { "tea", "coffee", "mint tea", "cups" }.Where(name => table.FindNode(name)!.Active));
        Host.Run(0.1);
        Assert.Equal("tea", Served());
        Tap(0.5f);
        Assert.Equal("tea cups", Served());
        Localisation.CurrentLanguage = "de";
        Host.Run(0.1);
        Tap(0.05f);
        Assert.Equal("coffee", Served());
        Localisation.CurrentLanguage = "ar";
        Host.Run(0.1);
        Assert.Equal("mint tea", Served());
    }
}
