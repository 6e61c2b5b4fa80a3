namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs
{
    /// <summary>Tells when the visitor or a moving thing enters the collider of its node, stays there and leaves.</summary>
    [Content("ContentTriggeredByTrigger")]
    public sealed class ContentTriggeredByTrigger : ContactListener
    {
        [Setting] public InteractivePrefabBoolEvent onEnterTrigger = new(), onStayInTrigger = new(), onExitTrigger = new();

        protected override void OnEntered(Collider other) => onEnterTrigger.Raise(true);

        protected override void OnStays(Collider other) => onStayInTrigger.Raise(true);

        protected override void OnLeft(Collider other) => onExitTrigger.Raise(false);
    }
}

namespace Lumavo.General
{
    /// <summary>The same in short: somebody came, somebody left.</summary>
    [Content("ColliderTriggerEvents")]
    public sealed class ColliderTriggerEvents : ContactListener
    {
        [Setting] public Wired onTriggerEnter = new(), onTriggerExit = new();

        protected override void OnEntered(Collider other) => onTriggerEnter.Raise();

        protected override void OnLeft(Collider other) => onTriggerExit.Raise();
    }
}
