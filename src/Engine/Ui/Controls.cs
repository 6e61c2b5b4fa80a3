using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Something to press. While not interactable it changes nothing by itself, yet its node gets all pointer events.</summary>
public abstract class Control : Component, IUiComponent
{
    public bool Interactable { get; set; } = true;

    /// <summary>Own flag and those of all groups above.</summary>
    public bool IsInteractable => throw new NotImplementedException();

    public bool IsPressed { get; protected set; }

    /// <summary>The graphic that shows the state by its colour.</summary>
    public Graphic? Face { get; set; }

    /// <summary>Multiplied with the face's colour.</summary>
    public Colour PressedTint { get; set; } = new(0.88f, 0.88f, 0.88f);

    public Colour DisabledTint { get; set; } = new(1, 1, 1, 0.45f);
}

public sealed class Button : Control
{
    public Wired Click { get; set; } = new();
}

public sealed class Toggle : Control
{
    public bool IsOn { get; set; }
    public ToggleGroup? Group { get; set; }

    /// <summary>Shown only while on.</summary>
    public Graphic? Mark { get; set; }

    public Wired<bool> Changed { get; set; } = new();

    public void SetQuietly(bool on) => throw new NotImplementedException();
}

/// <summary>At most one of its toggles is on.</summary>
public sealed class ToggleGroup : Component
{
    public bool AllowsNone { get; set; }
    public Toggle? Current => throw new NotImplementedException();
}

public enum SliderDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom }

public sealed class Slider : Control
{
    public float Value { get; set; }
    public float Minimum { get; set; }
    public float Maximum { get; set; } = 1;
    public bool WholeNumbers { get; set; }
    public SliderDirection Direction { get; set; }

    /// <summary>Its anchors follow the value.</summary>
    public UiRect? FillArea { get; set; }
    public UiRect? Handle { get; set; }

    public Wired<float> Changed { get; set; } = new();

    /// <summary>The finger has let go.</summary>
    public Wired<float> Released { get; set; } = new();

    public void SetQuietly(float value) => throw new NotImplementedException();
}

public sealed class Dropdown : Control
{
    public List<string> Options { get; } = [];
    public int Value { get; set; }
    public TextGraphic? Caption { get; set; }
    public Wired<int> Changed { get; set; } = new();
    public bool IsOpen => throw new NotImplementedException();

    public void SetQuietly(int value) => throw new NotImplementedException();
    public void Open() => throw new NotImplementedException();
    public void Close() => throw new NotImplementedException();
}

public sealed class Scrollbar : Control
{
    /// <summary>0 at the start, 1 at the end.</summary>
    public float Value { get; set; }

    /// <summary>The handle's share of the length.</summary>
    public float Share { get; set; } = 0.2f;

    public Axis Axis { get; set; } = Axis.Vertical;
    public UiRect? Handle { get; set; }
    public Wired<float> Changed { get; set; } = new();

    public void SetQuietly(float value) => throw new NotImplementedException();
}
