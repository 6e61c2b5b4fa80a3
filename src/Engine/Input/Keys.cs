namespace Lumavo.Engine;

public enum Key
{
    None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    D0, D1, D2, D3, D4, D5, D6, D7, D8, D9,
    Escape, Enter, Tab, Space, Backspace, Delete, Home, End, PageUp, PageDown,
    Left, Right, Up, Down, Shift, Control, Alt, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
}

/// <summary>Takes what is typed until it ends or another one begins.</summary>
internal interface ITypist
{
    void EndEdit(EditEnd reason);
}

/// <summary>The keyboard. While a text field is edited it alone hears the keys, but for F1 to F12, which type nothing.</summary>
public static class Keys
{
    private static readonly HashSet<Key> Down = [];
    private static readonly HashSet<Key> Fresh = [];

    static Keys() => Host.OnReset(() =>
    {
        Down.Clear();
        Fresh.Clear();
        Typed = null;
        Struck = null;
    });

    /// <summary>Characters as the keyboard's layout makes them.</summary>
    public static event Action<string>? Typed;

    /// <summary>Each press and repetition of a key, for text fields.</summary>
    internal static event Action<Key>? Struck;

    /// <summary>The field or page that takes what is typed.</summary>
    internal static ITypist? Listener { get; set; }

    public static bool IsHeld(Key key) => IsFree(key) && Down.Contains(key);

    /// <summary>Went down in this frame.</summary>
    public static bool IsPressed(Key key) => IsFree(key) && Fresh.Contains(key);

    /// <summary>The same for a key that must do only one thing: whoever asks first has used it.</summary>
    public static bool Use(Key key) => IsFree(key) && Fresh.Remove(key);

    /// <summary>Held together with others, also while text is edited.</summary>
    internal static bool IsModifierHeld(Key key) => Down.Contains(key);

    internal static void Begin() => Fresh.Clear();

    internal static void Press(Key key)
    {
        if (Down.Add(key) && IsFree(key) && !(key == Key.Escape && ClosesByEscape.CloseLatest())) Fresh.Add(key);
        Struck.Raise(key);
    }

    internal static void Release(Key key) => Down.Remove(key);

    internal static void Type(string text) => Typed.Raise(text);

    private static bool IsFree(Key key) => Listener is null || key >= Key.F1;
}
