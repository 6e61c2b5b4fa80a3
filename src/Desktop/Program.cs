using Lumavo.Desktop;
using Lumavo.Desktop.Script;
using Lumavo.General;
using Lumavo.Simulation;

SimulatedPlace? place = null;

return Launcher.Run(args, Open, player =>
{
    GuideState.AddTo(player);
    _ = new WalkCommands(player, place!, GuideState.FindStation);
});

void Open(Options options)
{
    var edition = Edition.Load(options.Edition);
    place = PlaceDoor.Open(options.Place, edition.Folder);
    MainScene.Define(edition);
}
