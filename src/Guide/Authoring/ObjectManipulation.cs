/*
 * Keeps the node in hand and raises OnObjectDeselected for null, otherwise OnObjectSelected, even
 * when one node directly replaces another.
 */
using Lumavo.UI.GuideMode;

namespace Lumavo.General
{
    public sealed partial class Global
    {
        public ObjectManipulation objectManipulation { get => Given(field); set; } = null!;
    }
}

namespace Lumavo.UI.GuideMode
{
    /// <summary>Knows which object of the scene an author has taken in hand.</summary>
    public sealed class ObjectManipulation : Component
    {
        public event Action? OnObjectSelected, OnObjectDeselected;

        public Node? selectedObject
        {
            get => field.OrNull();
            set
            {
                // Compares the stored reference itself, not what the getter makes of it through
                // OrNull.
                if (ReferenceEquals(field, value)) return;
                field = value;
                (value is null ? OnObjectDeselected : OnObjectSelected).Raise();
            }
        }
    }
}
