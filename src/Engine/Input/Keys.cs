namespace Lumavo.Engine;

public enum Key
{
    None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    D0, D1, D2, D3, D4, D5, D6, D7, D8, D9,
    Escape, Enter, Tab, Space, Backspace, Delete, Home, End, PageUp, PageDown,
    Left, Right, Up, Down, Shift, Control, Alt, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
}

/// <summary>The keyboard. Keys that move the visitor are dead while a text field is edited.</summary>
public static class Keys
{
    private static readonly HashSet<Key> Down = [];
    private static readonly HashSet<Key> Fresh = [];

    static Keys() => Host.OnReset(() =>
    {
        Down.Clear();
        Fresh.Clear();
        Typed = null;
    });

    /// <summary>Characters as the keyboard's layout makes them.</summary>
    public static event Action<string>? Typed;

    public static bool IsHeld(Key key) => Down.Contains(key);

    /// <summary>Went down in this frame.</summary>
    public static bool IsPressed(Key key) => Fresh.Contains(key);

    internal static void TellTyped(string text) => Typed.Raise(text);
}
