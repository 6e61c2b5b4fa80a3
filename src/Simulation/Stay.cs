/*
 * Joins the prepared model of a place with one visitor's state in it. Site.Of does the
 * preparation, and the Stay constructor wires visitor, errand, phone and view around that one town
 * and puts the visitor at the start. From then on Move changes where the visitor is, and Notify
 * passes the outcome to the senses, the phone and the view.
 */
using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Phone;
using Lumavo.Simulation.Places;
using Lumavo.Simulation.Town;
using Lumavo.Simulation.View;
using Lumavo.Simulation.Visit;

namespace Lumavo.Simulation;

/// <summary>What a place is made of. Takes a moment and may be found out on any thread.</summary>
internal sealed record Site(PlaceData Data, TownModel Town, Footing Footing, Sight Sight)
{
    public static Site Of(PlaceData data)
    {
        var town = new TownModel(data);
        return new(data, town, new Footing(town), new Sight(town));
    }
}

/// <summary>The visitor's time in one place: the town, the legs, the phone.</summary>
internal sealed class Stay : IDisposable
{
    private readonly SimulationSettings settings;
    private readonly HandsOn hands;
    private readonly DeviceSenses senses;
    private readonly EyeView eyes;

    public Stay(Site site, SimulationSettings settings)
    {
        (var data, var town, var footing, var sight) = site;
        (Data, Town, this.settings) = (data, town, settings);
        Visitor = new Visitor(footing, Town.Terrain);
        // The Lazy puts off building the Ways until they are first asked for.
        Errand = new Errand(Visitor, new Lazy<Ways>(() => new Ways(Town, footing)), sight);
        // The phone gets a function, not a pose, so each call sees the present position and
        // whether the arm hangs.
        Phone = new SimulatedPhone(Town, sight, settings, () => HeldDevice);
        senses = new DeviceSenses(data, settings);
        eyes = new EyeView(Town, Phone.Camera);
        hands = new HandsOn(Visitor, Errand, settings, sight, eyes);
        // A place without spawns starts at its origin with heading 0.
        var start = data.Spawns.FirstOrDefault() ?? new Spawn("", Vector2.Zero, 0);
        Visitor.Stand(start.At, start.Heading);
    }

    public PlaceData Data { get; }
    public TownModel Town { get; }
    public Visitor Visitor { get; }
    public Errand Errand { get; }
    public SimulatedPhone Phone { get; }

    private Pose HeldDevice => settings.Hangs ? HangingDevice() : Visitor.Device;

    public void Move(float delta)
    {
        // Goes first, because the lines below read the errand and the wish as this step leaves
        // them. While an errand is busy, the wish is not walked.
        hands.Step(delta);
        if (Errand.IsBusy) Errand.Step(delta);
        else Visitor.Go(hands.Wish, delta);
    }

    public void Notify(Daylight light, float delta)
    {
        senses.Tell(Visitor, HeldDevice, delta);
        Phone.Notify(light, delta);
        eyes.Show(Visitor, light, settings.Hangs);
    }

    public void Dispose()
    {
        // Reverse order of creation: the hands were given the eyes, and the eyes the phone's
        // camera.
        hands.Dispose();
        eyes.Dispose();
        Phone.Dispose();
    }

    /// <summary>At the end of a hanging arm, its camera towards the ground.</summary>
    private Pose HangingDevice()
    {
        // Only the yaw enters, so the offset turns with the visitor but does not tilt with the
        // look.
        var side = Angles.ToRotation(0, Visitor.Yaw, 0);
        return new Pose(Visitor.Device.Position + Vector3.Transform(new Vector3(0.28f, -0.62f, 0), side), side * Angles.ToRotation(108, 0, 0));
    }
}
