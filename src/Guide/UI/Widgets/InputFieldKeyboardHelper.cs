/*
 * Scrolls the list around a text field so that the caret stays clear of the keyboard. Beginning an
 * edit notes the list's position; once the keyboard is up, ScrollToCaret runs, and again whenever
 * the field's height changes. A plain ScrollView first gets extra room at its end through Enlarge,
 * while a RecyclingList is only moved. When the edit ends, Restore takes the room away and puts
 * the ScrollView back.
 */
using System.Collections;

namespace Lumavo.UI;

/// <summary>Keeps the caret of a growing field in a list above the device's keyboard; afterwards the list is where it was.</summary>
public sealed class InputFieldKeyboardHelper : Component, IUiComponent
{
    /// <summary>Between caret and keyboard, in units.</summary>
    private const float Margin = 20;

    /// <summary>In pixels; whatever is lower is no keyboard.</summary>
    private const float LeastKeyboard = 100;

    private const float RestoreDelay = 0.1f;

    private VerticalLayout? _contentLayoutGroup;
    private LayoutElement? _contentLayoutElement;
    private float _lastKeyboardHeight, oldHeight;

    /// <summary>None for a list that had no need to scroll.</summary>
    private float? oldScrollNormPos = 1;

    /// <summary>
    /// The extra length now in the content, in units; 0 when there is none.
    /// </summary>
    private int added;
    private bool isEditing, didBeginEdit;

    public required RichTextField resizeVerticalInputField;

    /// <summary>The list around the field; the nearest one if none is set.</summary>
    public ScrollView? parentScroller;

    public RecyclingList? parentEnhancedScroller;

    /// <summary>
    /// Pixels to a unit, for the keyboard and the caret are measured in pixels and the lists in
    /// units.
    /// </summary>
    private float Scale => Node.Above<Canvas>()?.ScaleFactor ?? 1;

    protected override void OnEnabled()
    {
        if (parentScroller is null && parentEnhancedScroller is null) parentEnhancedScroller = Node.Above<RecyclingList>();
        // Looked for only if there is no recycling list, which goes first.
        if (parentEnhancedScroller is null) parentScroller ??= Node.Above<ScrollView>();
        (_contentLayoutGroup, _contentLayoutElement) = (parentScroller?.Content?.Node.Get<VerticalLayout>(), parentScroller?.Content?.Node.Get<LayoutElement>());
        resizeVerticalInputField.EditBegan += OnResizeVerticalBeginEdit;
        resizeVerticalInputField.EditEnded += OnResizeVerticalEndEdit;
        resizeVerticalInputField.SizeChanged += OnResizeVerticalSizeChanged;
        Device.KeyboardHeightChanged += OnKeyboardHeightChanged;
    }

    protected override void OnDisabled()
    {
        resizeVerticalInputField.EditBegan -= OnResizeVerticalBeginEdit;
        resizeVerticalInputField.EditEnded -= OnResizeVerticalEndEdit;
        resizeVerticalInputField.SizeChanged -= OnResizeVerticalSizeChanged;
        Device.KeyboardHeightChanged -= OnKeyboardHeightChanged;
        // At once, without Restore's wait for the fingers.
        Enlarge(0);
    }

    public void OnResizeVerticalBeginEdit()
    {
        didBeginEdit = true;
        if (parentScroller is { Content: { } content } list) oldScrollNormPos = content.Height > list.Node.Rect.Height ? list.Position.Y : null;
    }

    public void OnKeyboardHeightChanged(float keyboardHeight)
    {
        // Noted even when it is no keyboard or no edit has begun, as ScrollToCaret reads it later.
        _lastKeyboardHeight = keyboardHeight;
        if (keyboardHeight <= LeastKeyboard || !didBeginEdit) return;
        isEditing = true;
        ScrollToCaret();
    }

    public void OnResizeVerticalSizeChanged(System.Numerics.Vector2 size)
    {
        // A change of width alone doesn't move the caret's line, so only the height counts.
        if (resizeVerticalInputField.IsEditing && isEditing && size.Y != oldHeight) ScrollToCaret();
        oldHeight = size.Y;
    }

    public void OnResizeVerticalEndEdit((string Text, EditEnd Reason) ended)
    {
        isEditing = false;
        // Only a ScrollView's content is ever lengthened, so a recycling list stays where it was
        // scrolled to.
        if (added != 0 && Node.ActiveInTree) StartRoutine(Restore());
    }

    public void ScrollToCaret()
    {
        if (!resizeVerticalInputField.IsEditing) return;
        // With a keyboard of 900 pixels, the caret at 600 and a scale of 2, the caret lies 150
        // units too low. At -20 or less it has its margin already.
        float overlap = (_lastKeyboardHeight - resizeVerticalInputField.Caret.Y) / Scale;
        if (overlap <= -Margin) return;
        float shift = overlap + resizeVerticalInputField.MinimumHeight + Margin;
        if (parentEnhancedScroller is { } recycling) recycling.ScrollPosition += shift;
        else if (parentScroller is { Content: { } content } list)
        {
            Enlarge((int)MathF.Round(_lastKeyboardHeight / Scale));
            // The new length has to be laid out before Reveal can scroll into it.
            Layout.Now(content);
            // The lower edge of the wanted view. Revealing its last unit moves the list by the
            // shift: offset 100, shift 210 and a list 800 high give 1110, so 1109 to 1110 is
            // revealed.
            float end = list.Offset.Y + shift + list.Node.Rect.Height;
            list.Reveal(new(0, end - 1, 1, 1));
        }
    }

    /// <summary>The button that ended the edit stays under the finger until that is lifted.</summary>
    private IEnumerator Restore()
    {
        yield return Wait.While(static () => Fingers.All.Count > 0);
        // A new edit has begun during the wait and still needs the room.
        if (resizeVerticalInputField.IsEditing) yield break;
        Enlarge(0);
        yield return Wait.Seconds(RestoreDelay);
        if (parentScroller is { } list && oldScrollNormPos is { } place && !resizeVerticalInputField.IsEditing) list.Position = list.Position with { Y = place };
    }

    /// <summary>Makes the list's content that much longer than it is without the keyboard.</summary>
    private void Enlarge(int height)
    {
        if (_contentLayoutGroup is not { } group || _contentLayoutElement is not { } element) return;
        // Only the difference is added, so the list's own padding survives: 300 and then 320 adds
        // 20, and 0 takes off all 320.
        group.Padding = group.Padding with { Bottom = group.Padding.Bottom + height - added };
        element.MinimumHeight += height - added;
        added = height;
    }
}
