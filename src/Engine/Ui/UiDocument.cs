namespace Lumavo.Engine;

/// <summary>A node tree addressed by element names.</summary>
public sealed class UiDocument(Node root)
{
    public Node Root { get; } = root;

    /// <summary>The element with that name, or none.</summary>
    public UiElement? Find(string name) => Root.FindNode(name) is { } node ? new UiElement(node) : null;
}

/// <summary>One named element: shown or not, its place, text and click.</summary>
public sealed class UiElement(Node node)
{
    public Node Node { get; } = node;

    /// <summary>Off takes the element out of the layout.</summary>
    public bool Displayed { get => Node.Active; set => Node.Active = value; }

    /// <summary>Off hides the element but keeps its place.</summary>
    public bool Visible { get => Group.Alpha > 0; set => Group.Alpha = value ? 1 : 0; }

    public float Opacity { get => Group.Alpha; set => Group.Alpha = value; }

    public string Text
    {
        get => Node.Find<TextGraphic>(includeInactive: true)?.Text ?? "";
        set
        {
            if (Node.Find<TextGraphic>(includeInactive: true) is { } label) label.Text = value;
        }
    }

    /// <summary>From the parent's left and top edge.</summary>
    public void MoveTo(float left, float top)
    {
        var rect = Node.Rect;
        rect.Anchor(new(0, 1), new(0, 1));
        rect.Anchored = new(left + rect.Width * rect.Pivot.X, -top - rect.Height * (1 - rect.Pivot.Y));
    }

    public void SetWidth(float units) => Node.Rect.SetSize(Axis.Horizontal, units);

    public void SetWidthPercent(float percent) =>
        Node.Rect.SetSize(Axis.Horizontal, (Node.Parent?.Rect.Width ?? 0) * percent / 100);

    public Wired Click => Node.GetOrAdd<Button>().Click;

    private CanvasGroup Group => Node.GetOrAdd<CanvasGroup>();
}
