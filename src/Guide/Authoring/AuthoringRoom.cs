using Lumavo.UI.GuideMode;

namespace Lumavo.General;

/// <summary>What an author needs to change a scene on site.</summary>
public static class AuthoringRoom
{
    public static void Build(Node root, Global global)
    {
        global.objectManipulation = root.Child("Authoring").Add(new ObjectManipulation());
        global.editToolbar = BuildToolbar(root);
    }

    /// <summary>Hidden, and still without tools; showing it is what makes a scene one that is being edited.</summary>
    private static EditToolbar BuildToolbar(Node root)
    {
        var toolbar = root.Child("Edit Toolbar");
        toolbar.Active = false;
        return toolbar.Add(new EditToolbar());
    }
}
