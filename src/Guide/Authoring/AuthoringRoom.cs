using Lumavo.UI.GuideMode;

namespace Lumavo.General;

/// <summary>What an author needs to change a scene on site.</summary>
public static class AuthoringRoom
{
    public static void Build(Node root, Global global) => global.objectManipulation = root.Child("Authoring").Add(new ObjectManipulation());
}
