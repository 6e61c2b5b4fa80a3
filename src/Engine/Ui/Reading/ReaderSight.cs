using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Finds what a finger could reach, and nothing else. Lists go on beyond their edge.</summary>
internal static class ReaderSight
{
    private const float FaintestAlpha = 0.05f;

    /// <summary>Where a thing is tried, as shares of its size: something small may lie on its middle.</summary>
    private static readonly Vector2[] Spots = [new(0.5f), new(0.15f, 0.5f), new(0.85f, 0.5f), new(0.5f, 0.15f), new(0.5f, 0.85f)];

    /// <summary>Where a whole page is tried: what floats on it, however large, leaves its edge free, and another page covers that, too.</summary>
    private static readonly Vector2[] Edge =
        [new(0.01f, 0.5f), new(0.99f, 0.5f), new(0.5f, 0.01f), new(0.5f, 0.99f), new(0.01f), new(0.99f), new(0.01f, 0.99f), new(0.99f, 0.01f)];

    public static List<ReaderElement> Everything()
    {
        var found = new List<Node>();
        foreach (var layer in Canvas.FrontToBack().ToArray())
            if (Reads(layer.Root)) Collect(layer.Node, layer, found, onlyControls: false);
        return found.FindAll(IsInReach).ConvertAll(static node => node.GetOrAdd<ReaderElement>());
    }

    /// <summary>An app that reads by itself knows only its own pages; the device's reader knows the device's questions, too.</summary>
    public static bool Reads(Canvas root) => !root.IsForDesk && (ScreenReader.IsSystemReaderOn || !DeviceLayer.Holds(root.Node));

    public static bool IsReachable(ReaderElement element)
    {
        if (!element.IsActiveAndEnabled || element.Node.Above<Canvas>() is not { } canvas) return false;
        var found = new List<Node>();
        Collect(canvas.Layer.Node, canvas.Layer, found, onlyControls: false);
        return found.Contains(element.Node) && IsInReach(element.Node);
    }

    /// <summary>What a touch there would read.</summary>
    public static ReaderElement? At(Vector2 place)
    {
        var elements = Everything();
        return elements.Find(element => HitTest.Covers(element.Node, place) && element.Node.Children.Count == 0 && !element.IsLabel)
            ?? elements.Find(element => element.NamedBy.OrNull() is { } name && HitTest.Covers(name.Node, place))
            ?? elements.FindAll(element => HitTest.Covers(element.Node, place)).MinBy(element => element.Node.Rect.Width * element.Node.Rect.Height);
    }

    /// <summary>Brings an entry to the middle of its list; of what is taller than the list, the beginning is shown.</summary>
    public static void Reveal(Node node)
    {
        if (!node.HasRect) return;
        foreach (var view in ScrollView.Around(node))
        {
            var (part, window) = (view.PlaceOf(node, node.Rect.Local), (view.Viewport ?? view.Node.Rect).Size);
            float top = part.Height > window.Y ? part.Y : part.Centre.Y - window.Y / 2;
            view.Reveal(new(part.Centre.X - window.X / 2, top, window.X, window.Y));
        }
    }

    private static void Collect(Node node, Canvas layer, List<Node> found, bool onlyControls)
    {
        if (!node.ActiveInTree || !node.HasRect) return;
        Control? control = null;
        ReaderElement? element = null;
        TextGraphic? text = null;
        Pager? pager = null;
        foreach (var component in node.Components)
        {
            switch (component)
            {
                case Canvas canvas when canvas != layer && (canvas.IsLayer || !canvas.Enabled):
                case CanvasGroup { IsEnabledNow: true } group when !group.BlocksInput || group.Opacity < FaintestAlpha:
                case ReaderGroup { Enabled: false }:
                case ReaderElement { Enabled: false } or ReaderElement { IsSilent: true }:
                    return;
                case ReaderElement named: element = named; break;
                case Control { IsEnabledNow: true } found1: control ??= found1; break;
                case TextGraphic { IsEnabledNow: true, Colour.A: >= FaintestAlpha } label: text = label; break;
                case Pager pages: pager = pages; break;
            }
        }
        if (control is not null)
        {
            if (!control.IsInteractable) return;
            bool isNamed = element is { Text.Length: > 0 } || ReaderWords.Below(node).Length > 0 || ReaderWords.IconOf(node).Length > 0;
            if (isNamed || control is not Button) found.Add(node);
            // A row's switch belongs to the row.
            if (control is Button && ReaderWords.OwnToggle(node) is not null) return;
            onlyControls = true;
        }
        else if (element is not null && !onlyControls)
        {
            // An element of the reader's own making speaks one text and leaves what lies below to others.
            if (text is null || element.Text.Length > 0 || text.Text.Length > 0) found.Add(node);
            onlyControls = true;
        }
        else if (text is { Text.Length: > 0 } && !onlyControls) found.Add(node);

        if (pager is { Pages.Count: > 0 })
        {
            Collect(pager.Pages[Math.Min(pager.Index, pager.Pages.Count - 1)], layer, found, onlyControls);
            foreach (var child in node.Children.ToArray())
                if (!pager.Pages.Contains(child) && !pager.Pages[0].IsInside(child)) Collect(child, layer, found, onlyControls);
            return;
        }
        foreach (var child in node.Children.ToArray()) Collect(child, layer, found, onlyControls);
    }

    /// <summary>A finger could touch it, if need be after scrolling there.</summary>
    public static bool IsInReach(Node node)
    {
        var page = node.Get<ReaderElement>()?.ReachedOn;
        node = page ?? node;
        var local = node.Rect.Local;
        var canvas = node.Above<Canvas>()?.Root;
        bool isBehind = canvas?.ShownBy is { } camera && camera.WorldToScreen(node.Position).Z <= 0;
        // In the world a unit may be a metre.
        float smallest = canvas is { Kind: CanvasKind.World } ? 1 / canvas.Density : 1;
        if (isBehind || local.Width < smallest || local.Height < smallest) return false;
        foreach (var spot in page is null ? Spots : Edge)
            if (IsInReach(node, Pointer.ScreenPoint(node, local.Position + local.Size * spot))) return true;
        return false;
    }

    private static bool IsInReach(Node node, Vector2 place)
    {
        for (var at = node; at is not null; at = at.Parent)
        {
            if (at.Get<Mask>() is not { IsEnabledNow: true } && at.Get<ScrollView>() is null || HitTest.Covers(at, place)) continue;
            // Scrolled out of sight: whoever reaches the list reaches its entries.
            return at.Above<ScrollView>() is { Content: { } content } && node.IsInside(content.Node) && IsInReach(at);
        }
        if (!Screen.Holds(place)) return false;
        var hit = Pointer.HitTest(place);
        return hit is null || hit.IsInside(node) || node.IsInside(hit) || LiesBefore(node, hit);
    }

    private static bool LiesBefore(Node node, Node other)
    {
        var (own, its) = (node.Above<Canvas>()!.Layer, other.Above<Canvas>()!.Layer);
        if (own == its) return node.ComesAfter(other);
        var layers = Canvas.FrontToBack();
        return layers.IndexOf(own) < layers.IndexOf(its);
    }
}
