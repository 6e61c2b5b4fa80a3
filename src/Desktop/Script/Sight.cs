using System.Numerics;
using Lumavo.Engine;

namespace Lumavo.Desktop.Script;

/// <summary>What a person sees and can touch on the device's screen.</summary>
public static class Sight
{
    private const float FaintestAlpha = 0.05f;

    /// <summary>All texts in view, in the order of the tree.</summary>
    public static IEnumerable<string> Texts => Nodes.Select(TextOf).OfType<string>();

    /// <summary>The texts in view below a node.</summary>
    public static IEnumerable<string> TextsOf(Node root) => Nodes.Where(node => node.IsInside(root)).Select(TextOf).OfType<string>();

    /// <summary>Whether the text, or the translation of a term, can be read somewhere.</summary>
    public static bool Shows(string textOrTerm) => Texts.Any(text => IsMeant(text, textOrTerm, whole: false));

    /// <summary>
    /// The one thing in view with this text or term, else with this node name ("Row/Switch" too), else with this in its text.
    /// A label and the button it lies on are one thing.
    /// </summary>
    public static Node Find(string name)
    {
        var visible = Nodes.ToList();
        var found = visible.FindAll(node => TextOf(node) is { } text && IsMeant(text, name, whole: true));
        if (found.Count == 0) found = visible.FindAll(node => $"/{PathOf(node)}".EndsWith($"/{name}", StringComparison.Ordinal));
        if (found.Count == 0) found = visible.FindAll(node => TextOf(node) is { } text && IsMeant(text, name, whole: false));
        var things = found.DistinctBy(node => Touchable(node) ?? node).ToList();
        return things switch
        {
            [var one] => one,
            [] => throw new ScriptException($"\"{name}\" can't be seen."),
            _ => throw new ScriptException($"\"{name}\" is there {things.Count} times: {string.Join(", ", things.Select(PathOf))}."),
        };
    }

    /// <summary>Where a finger can reach the node.</summary>
    public static Vector2 PlaceToTouch(Node node)
    {
        if (!node.HasRect) return WorldSight.PlaceToTouch(node);
        var target = Touchable(node);
        if (target?.Get<Control>() is { IsInteractable: false }) throw new ScriptException($"\"{node.Name}\" is disabled.");
        var place = InView(node).Centre;
        var hit = Pointer.HitTest(place);
        var reaches = target is null
            ? hit is null || hit.IsInside(node) || node.IsInside(hit)
            : hit is not null && Touchable(hit) is { } reached && (reached == target || node.IsInside(reached));
        return reaches ? place : throw new ScriptException($"\"{node.Name}\" is covered by {(hit is null ? "nothing that takes touches" : PathOf(hit))}.");
    }

    public static string PathOf(Node node) => node.Parent is { } parent ? $"{PathOf(parent)}/{node.Name}" : node.Name;

    // A line on the bare desk is for who sits before the window, not for who holds the device.
    private static IEnumerable<Node> Nodes =>
        Canvas.All.Where(canvas => canvas.IsRoot && (!canvas.IsOnDesk || canvas.Node.Find<Control>() is not null))
            .SelectMany(canvas => Below(canvas.Node))
            .Concat(WorldSight.Nodes)
            .Where(node => InView(node) is { Width: > 1, Height: > 1 });

    // Leaves out what is switched off or faded away.
    private static IEnumerable<Node> Below(Node node)
    {
        if (!node.ActiveInTree || !node.HasRect) yield break;
        if (node.Get<CanvasGroup>() is { Enabled: true, Alpha: < FaintestAlpha } || node.Get<Canvas>() is { Enabled: false }) yield break;
        yield return node;
        foreach (var child in node.Children)
            foreach (var inner in Below(child)) yield return inner;
    }

    /// <summary>The part of the node on the screen that no mask above cuts away.</summary>
    private static Rectangle InView(Node node)
    {
        var view = node.Above<Canvas>() is { IsRoot: true, IsOnDesk: true } ? Desk.Area : new Rectangle(0, 0, Screen.Width, Screen.Height);
        for (var at = node; at is not null; at = at.Parent)
            if (at == node || at.Get<Mask>() is { Enabled: true }) view = Common(view, OnScreen(at));
        return view;
    }

    private static Rectangle OnScreen(Node node)
    {
        if (!node.HasRect) return WorldSight.OnScreen(node);
        var camera = node.Above<Canvas>()?.Layer.ShownBy;
        var corners = node.Rect.WorldCorners.Select(corner => camera?.WorldToScreen(corner) ?? corner).ToArray();
        if (camera is not null && corners.Any(corner => corner.Z <= 0)) return default;
        var (left, bottom) = (corners.Min(corner => corner.X), corners.Min(corner => corner.Y));
        return new(left, bottom, corners.Max(corner => corner.X) - left, corners.Max(corner => corner.Y) - bottom);
    }

    private static Rectangle Common(Rectangle a, Rectangle b)
    {
        var (left, bottom) = (Math.Max(a.X, b.X), Math.Max(a.Y, b.Y));
        return new(left, bottom, Math.Max(0, Math.Min(a.Right, b.Right) - left), Math.Max(0, Math.Min(a.Top, b.Top) - bottom));
    }

    private static string? TextOf(Node node) => node.Get<TextGraphic>() switch
    {
        null => WorldSight.TextOf(node),
        { Enabled: false } or { Colour.A: < FaintestAlpha } or { Text: "" } => null,
        RichLabel rich => rich.PlainText,
        var label => label.Text,
    };

    private static bool IsMeant(string text, string textOrTerm, bool whole) =>
        Matches(text, textOrTerm, whole) || Localisation.Translate(textOrTerm) is { Length: > 0 } translation && Matches(text, translation, whole);

    private static bool Matches(string text, string wanted, bool whole) =>
        whole ? text.Trim() == wanted.Trim() : text.Contains(wanted, StringComparison.Ordinal);

    private static Node? Touchable(Node node)
    {
        if (!node.HasRect) return WorldSight.Touchable(node);
        for (var at = node; at is not null; at = at.Parent)
            if (at.Components.Any(component => component is (IPointerClick or IPointerDown) and not Graphic { TakesTouches: false } && component.Enabled)) return at;
        return null;
    }
}

/// <summary>A command that could not be carried out, as its writer should read it.</summary>
public sealed class ScriptException(string message) : Exception(message);
