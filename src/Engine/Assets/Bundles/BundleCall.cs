using System.Globalization;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine;

/// <summary>One call that an event of content makes: always with the same value, or with what the event tells.</summary>
internal sealed class BundleCall(string name, object target, ContentOperation operation)
{
    public object Target => target;

    public object? Value { get; init; }

    /// <summary>As the file has it.</summary>
    public required JToken Source { get; init; }

    /// <summary>Hands over the event's argument instead of the value.</summary>
    public bool Passes { get; init; }

    /// <summary>The same call in a copy of the tree.</summary>
    public BundleCall To(object other, object? value) => new(name, other, operation) { Value = value, Passes = Passes, Source = Source };

    public Action For() => () => Run(Value);

    public Action<T> For<T>()
    {
        if (!Passes) return _ => Run(Value);
        if (operation.Direct<T>(target) is not { } direct) return argument => Run(Fit(argument, operation.Parameter!));
        return argument =>
        {
            if (!Begin()) return;
            try { direct(argument); }
            finally { CallChain.End(); }
        };
    }

    public static bool Fits(Type argument, Type parameter) =>
        parameter.IsAssignableFrom(argument) || (argument.IsAssignableTo(typeof(IConvertible)) && parameter.IsAssignableTo(typeof(IConvertible)));

    private void Run(object? argument)
    {
        if (!Begin()) return;
        try { operation.Call(target, argument); }
        finally { CallChain.End(); }
    }

    private bool Begin() => target is not EngineObject { IsDestroyed: true } && CallChain.Begin(name);

    private static object? Fit(object? argument, Type parameter) =>
        argument == null || parameter.IsInstanceOfType(argument) ? argument : Convert.ChangeType(argument, parameter, CultureInfo.InvariantCulture);
}

/// <summary>Ends what content would call for ever: things that call each other in a ring.</summary>
internal static class CallChain
{
    private const int Deepest = 64, Most = 10_000;

    private static readonly string[] Running = new string[Deepest];
    private static int depth, calls;
    private static bool isCut;

    /// <summary>False when the chain has been cut; until its first call returns, nothing more of it runs.</summary>
    public static bool Begin(string call)
    {
        if (depth == 0) (calls, isCut) = (0, false);
        if (isCut) return false;
        if (depth == Deepest || calls == Most) return Cut(call);
        Running[depth++] = call;
        calls++;
        return true;
    }

    public static void End() => depth--;

    private static bool Cut(string call)
    {
        isCut = true;
        Log.Warning($"Content calls itself without end and is stopped: {string.Join(" → ", Running.Take(depth).Distinct())} → {call}");
        return false;
    }
}
