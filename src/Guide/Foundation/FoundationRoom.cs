namespace Lumavo.General;

/// <summary>State, settings, rights, checks and the log: what every other room stands on.</summary>
public static class FoundationRoom
{
    /// <summary><see cref="Global"/> comes first in the tree, for all others read it when they are created.</summary>
    public static Global Build(Node root, Edition edition)
    {
        var global = root.Add(new Global { settings = (ProjectConfiguration)edition.Configuration.Clone() });
        global.projectManager = root.Add(new LumavoProjectManager { settings = edition.Configuration });
        root.Add(new AppStatus());
        global.userManager = root.Add(new UserManager());
        global.permissionsManager = root.Add(new PermissionsManager());
        root.Add(new InternetChecker());
        root.Add(new StatusChecker());
        global.adminLogger = root.Add(new Logger());
        AddSound(root.Child("Sound"), global);
        // Behind the app that hosts the guide nobody hears it.
        global.uiAudioListener.Enabled = !global.settings.IsHosted;
        DeveloperTools.Build(root, global);
        return global;
    }

    private static void AddSound(Node node, Global global)
    {
        global.uiAudioListener = node.Add(new AudioListener());
        global.mainAudioSource = node.Add(new AudioSource());
        global.oneshotAudioSource = node.Add(new AudioSource());
    }
}
