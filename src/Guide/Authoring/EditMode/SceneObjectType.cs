namespace Lumavo.UI.GuideMode;

/// <summary>What an author can pick; the numbers travel.</summary>
public enum SceneObjectType { Scene = 0, Object = 1, CloudAnchor = 2, NavigationTarget = 3 }
