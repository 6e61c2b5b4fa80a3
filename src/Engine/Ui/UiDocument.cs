using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Addresses what stands below its node by element names.</summary>
public sealed class UiDocument : Component, IUiComponent
{
    private const string RootName = "Root";

    /// <summary>Holds all other elements and fills the node; made at the first use.</summary>
    public UiElement Root => (Node.Children.FirstOrDefault(static child => child.Name == RootName) ?? MakeRoot()).GetOrAdd<UiElement>();

    /// <summary>Screen pixels per unit of the whole canvas; set, it no longer follows a reference size.</summary>
    public float Scale
    {
        get => Node.Above<Canvas>()?.ScaleFactor ?? 1;
        set
        {
            if (Node.Above<Canvas>() is { } canvas) (canvas.ReferenceSize, canvas.ScaleFactor) = (null, value);
        }
    }

    /// <summary>The element with that name, or none.</summary>
    public UiElement? Find(string name) => Node.FindNode(name)?.GetOrAdd<UiElement>();

    /// <summary>The first scroll view of the document, or none.</summary>
    public ScrollView? Scroller => Node.Find<ScrollView>(includeInactive: true);

    private Node MakeRoot()
    {
        var root = Node.Child(RootName);
        root.Rect.Fill();
        return root;
    }
}

/// <summary>One named element: shown or not, its place, text and click.</summary>
public sealed class UiElement : Component, IUiComponent
{
    /// <summary>Off takes the element out of the layout.</summary>
    public bool Displayed { get => Node.Active; set => Node.Active = value; }

    /// <summary>Off hides the element but keeps its place and its opacity.</summary>
    public bool Visible { get; set { field = value; ShowAlpha(); } } = true;

    public float Opacity { get; set { field = value; ShowAlpha(); } } = 1;

    /// <summary>Moved from where its anchors put it, y upwards.</summary>
    public Vector2 Position { get => Node.Rect.Anchored; set => Node.Rect.Anchored = value; }

    public string Text
    {
        get => Node.Find<TextGraphic>(includeInactive: true)?.Text ?? "";
        set
        {
            if (Node.Find<TextGraphic>(includeInactive: true) is { } label) label.Text = value;
        }
    }

    public Wired Click => Node.GetOrAdd<Button>().Click;

    /// <summary>Its left and top edge, from those of the parent.</summary>
    public void MoveTo(float left, float top)
    {
        var rect = Node.Rect;
        var size = rect.Size;
        rect.Anchor(new(0, 1), new(0, 1));
        rect.SizeDelta = size;
        rect.Anchored = new(left + size.X * rect.Pivot.X, -top - size.Y * (1 - rect.Pivot.Y));
    }

    private void ShowAlpha()
    {
        if (!IsAttached) return;
        var group = Node.GetOrAdd<CanvasGroup>();
        group.Alpha = Visible ? Opacity : 0;
        group.BlocksInput = Visible;
    }
}
