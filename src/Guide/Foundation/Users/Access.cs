namespace Lumavo.Users.Persona;

/// <summary>What a persona may do. The numbers are stored and sent: never change them.</summary>
public enum Access
{
    VedirMode = 0,
    Multipeer = 1,
    GuideMode = 2,
    EditTools = 3,
    Timebase = 4,
    PaparazzoMode = 5,
    Map = 6,
    Minimap = 7,
    MediaControls = 8,
    DebugInfo = 9,
    CloudAnchorPlacement = 10,
    MultiUser = 11,
}
