namespace Lumavo.Engine;

/// <summary>A video that ships with the program or came with a package; players open its file.</summary>
public sealed record VideoClip(string Name, string Path);
