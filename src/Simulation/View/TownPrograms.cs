using Lumavo.Engine;
using Lumavo.Engine.Rendering;
using Silk.NET.OpenGL;

namespace Lumavo.Simulation.View;

/// <summary>What the card computes to draw any town. Drivers build much for a program when it first draws, so the next place gets the same ones.</summary>
internal sealed class TownPrograms
{
    private static TownPrograms? last;

    private readonly GL gl;

    static TownPrograms() => Host.OnReset(() => last = null);

    private TownPrograms(Gpu gpu)
    {
        gl = gpu.Gl;
        string[] features = gpu.IsSoftware ? ["FAST"] : [];
        Plain = new(gl, "Town.vert", "Town.frag", features);
        Shiny = new(gl, "Town.vert", "Town.frag", [.. features, "SHINY"]);
        FootShadows = new(gl, "Town.vert", "Town.frag", [.. features, "FOOTSHADOW"]);
        Skies = new(gl, "Sky.vert", "Sky.frag");
        Sheets = new(gl, "Sheet.vert", "Sheet.frag");
        Shadows = new(gl, "Shadow.vert", "Shadow.frag");
    }

    public PlaceProgram Plain { get; }
    public PlaceProgram Shiny { get; }
    public PlaceProgram FootShadows { get; }
    public PlaceProgram Skies { get; }
    public PlaceProgram Sheets { get; }
    public PlaceProgram Shadows { get; }

    /// <summary>Whether they have drawn in every way in which towns are seen.</summary>
    public bool AreRehearsed { get; set; }

    /// <summary>Those of a window, which last as long as it does.</summary>
    public static TownPrograms On(Gpu gpu) => last?.gl == gpu.Gl ? last : last = new(gpu);
}
