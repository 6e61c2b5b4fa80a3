/*
 * Switches two kinds of occlusion, by walls and by people, on one shared ArOcclusion. Each kind
 * needs two things in step: the mode on the manager, which supplies the depth, and a keyword on
 * the background's material. The two flags tell which kind this class has switched on, and the
 * Disable methods do nothing without them. The Enable methods check wishes first, which force
 * overrides, and then the device, which it doesn't.
 */
namespace Lumavo.AR;

/// <summary>Lets real walls and people hide the content behind them.</summary>
public sealed class ARCameraOcclusion(ArOcclusion occlusionManager, ArBackground background) : Component
{
    private const string DepthKeyword = "ARCORE_ENVIRONMENT_DEPTH_ENABLED", PeopleKeyword = "ARKIT_HUMAN_SEGMENTATION_ENABLED";

    /// <summary>Its edition never takes the walls away again.</summary>

    static ARCameraOcclusion()
    {
        // A static constructor runs before the first instance exists, so the aliases are known
        // before a method here sets a keyword.
        Shader.AliasKeyword(DepthKeyword, "ENVIRONMENT_DEPTH");
        Shader.AliasKeyword(PeopleKeyword, "PEOPLE_DEPTH");
    }

    public bool isEnvOcclusionEnabled { get; private set; }
    public bool isHumanSegmentationEnabled { get; private set; }

    private static ProjectConfiguration Settings => Global.Instance.settings;

    /// <summary>The visitor may have switched it off.</summary>
    private static bool AreWallsWanted =>
        Settings.allowEnvironmentOcclusion && Global.Instance.settingsViewController.GetOcclusionSettings(force: false) is not { environmentOcclusionEnabled: false };

    /// <summary>On where edition and visitor want it or the caller insists, else off.</summary>
    public void EnableEnvironmentOcclusion(bool force)
    {
        // Missing visitor settings count as a yes, so only an explicit no or the project's own
        // setting stops it.
        if (!force && !AreWallsWanted)
        {
            // Asks the manager and not the flag, so depth that was on without this class goes off
            // too.
            if (occlusionManager.EnvironmentDepth != ArDepthMode.Disabled) SwitchWallsOff();
            return;
        }
        if (!MobileDeviceInfo.IsEnvironmentOcclusionSupported())
        {
            Say("device does not support AR Environment Occlusion, not enabling");
            return;
        }
        Say("enabling Environment Occlusion");
        occlusionManager.Enabled = true;
        occlusionManager.EnvironmentDepth = ArDepthMode.Medium;
        occlusionManager.Preference = ArOcclusionPreference.Environment;
        background.Material.SetKeyword(DepthKeyword);
        isEnvOcclusionEnabled = true;
    }

    public void DisableEnvironmentOcclusion()
    {
        if (isEnvOcclusionEnabled && !Settings.KeepsWallsSolid) SwitchWallsOff();
    }

    public void EnableHumanOcclusion(bool force)
    {
        // The device test stands outside the &&, so a forced call returns as well where people
        // can't be told apart.
        if (!force && !Settings.allowHumanOcclusion || !MobileDeviceInfo.IsHumanOcclusionSupported()) return;
        occlusionManager.Enabled = true;
        occlusionManager.People = ArDepthMode.Fastest;
        background.Material.SetKeyword(PeopleKeyword);
        isHumanSegmentationEnabled = true;
    }

    public void DisableHumanOcclusion()
    {
        if (!isHumanSegmentationEnabled) return;
        Say("disabling Human Occlusion");
        occlusionManager.People = ArDepthMode.Disabled;
        background.Material.SetKeyword(PeopleKeyword, false);
        isHumanSegmentationEnabled = false;
    }

    private void SwitchWallsOff()
    {
        Say("disabling Environment Occlusion");
        // Only the depth mode goes off; the manager stays enabled because the occlusion by people
        // may still be using it.
        occlusionManager.EnvironmentDepth = ArDepthMode.Disabled;
        background.Material.SetKeyword(DepthKeyword, false);
        isEnvOcclusionEnabled = false;
    }

    private static void Say(string what) => Logger.LogToUI(Logger.LogType.ARTracking, what);
}
