namespace Lumavo.General;

/// <summary>
/// Base of managers that exist once: <see cref="Instance"/> finds the one in the scene, or makes one that
/// outlives the scenes. A class with start or quit handling of its own replaces what is done here.
/// </summary>
public abstract class Singleton<T> : Component where T : Singleton<T>, new()
{
    private static readonly Lock m_Lock = new();
    private static bool m_ShuttingDown;
    private static T? m_Instance;
    private static bool _isInstantiated;

    static Singleton() => Host.OnReset(() =>
    {
        m_ShuttingDown = _isInstantiated = false;
        m_Instance = null;
    });

    /// <summary>The one instance; none once the program ends, and between a scene that took it along and the next that brings one.</summary>
    public static T? Instance
    {
        get
        {
            if (m_ShuttingDown) return null;
            lock (m_Lock)
            {
                if (!m_Instance.Exists()) m_Instance = Scenes.Find<T>() ?? m_Instance ?? Create();
                _isInstantiated = true;
                return m_Instance.OrNull();
            }
        }
    }

    /// <summary>The last one, also while its scene is taken down.</summary>
    protected static T? Latest => m_Instance;

    /// <summary>Tells whether there is one, without making it.</summary>
    public static bool isInstantiated
    {
        get => _isInstantiated && m_Instance.Exists();
        set => _isInstantiated = value;
    }

    /// <summary>From now on this is the one.</summary>
    protected void BecomeInstance()
    {
        lock (m_Lock)
        {
            m_Instance = (T)this;
            _isInstantiated = true;
        }
    }

    protected override void OnStarted()
    {
        if (!m_Instance.Exists()) _ = Instance;
    }

    protected override void OnQuit() => m_ShuttingDown = true;

    private static T Create()
    {
        var node = new Node($"{typeof(T).FullName} (Singleton)");
        Scenes.Keep(node);
        return node.Add(new T());
    }
}
