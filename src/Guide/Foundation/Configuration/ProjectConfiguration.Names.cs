namespace Lumavo.General;

// What some editions do by their name alone; everything else is a setting.
public sealed partial class ProjectConfiguration
{
    /// <summary>On the way to the first map, asks whether the visitor is in town or at home.</summary>
    public bool AsksWhereTheVisitorIs => projectName is "Brisko" or "Dunvale";

    /// <summary>Who is far from every station is offered the tour at home instead of a warning.</summary>
    public bool OffersHomeModeFromAfar => projectName is "Olvestra";

    /// <summary>Lets visitors into stations that have no scene yet.</summary>
    public bool OpensStationsWithoutScenes => projectName is "Brisko";

    /// <summary>Signs all visitors in with the edition's own login.</summary>
    public bool SignsVisitorsIn => projectName is "Mavren" or "Lindqvar";

    /// <summary>Has no tour for those without a login.</summary>
    public bool KeepsToursForLogins => projectName is "Kestrova" or "Lindqvar";

    /// <summary>A newer tour takes the place of the one on the device without a question.</summary>
    public bool TakesNewerToursUnasked => projectName is "Mavren";

    /// <summary>The map of a tour that was on the device at the start follows neither the visitor nor later changes.</summary>
    public bool FreezesMapOfStoredTour => projectName is "Mavren";

    /// <summary>Walls hide what is behind them at all times.</summary>
    public bool KeepsWallsSolid => projectName is "Mavren";

    /// <summary>Guides and creators have a menu over the camera view.</summary>
    public bool HasTopMenu => projectName is not "Mavren";

    /// <summary>Films in the full screen go on when something else begins to play.</summary>
    public bool LetsFilmsGoOn => projectName is "Kestrova";

    /// <summary>Ten taps at the edges of the camera's picture look for the place anew.</summary>
    public bool HasResetGesture => projectName is "Tours";

    /// <summary>Plays music until the introduction closes.</summary>
    public bool HasIntroductionMusic => projectName is "Tamlet";
}
