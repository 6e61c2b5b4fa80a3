/// <summary>A list that no finger drags along; the wheel still moves it.</summary>
public sealed class preventClickDrag : ScrollView
{
    public override void OnBeginDrag(PointerEvent drag) { }

    public override void OnDrag(PointerEvent drag) { }

    public override void OnEndDrag(PointerEvent drag) { }
}
