/*
 * Connects events of components to operations that a bundle names as text. The public Connect
 * finds the target and the operation, settles where the argument comes from, and hands a delegate
 * to the private Connect, which picks the kind of event. IsEvent runs through the same switch
 * without a delegate, so the test and the connecting accept the same kinds. A wiring that can't be
 * made is logged and skipped.
 */
using System.Numerics;
using System.Reflection;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine;

/// <summary>Lets an event of content call an operation of a node, a component or one of the app's services.</summary>
internal static class BundleWiring
{
    public static bool IsEvent(object candidate) => Connect(candidate, null);

    /// <param name="from">A <see cref="Wired"/> of any kind.</param>
    /// <param name="wiring">Target, operation with its parameter type, and what to pass.</param>
    /// <param name="find">Finds nodes and components by id.</param>
    public static void Connect(object from, WiringEntry wiring, Func<string, Type, object?> find)
    {
        // Services come first, so the name of a service hides a node or component with the same
        // id.
        var target = ContentBundle.Services.GetValueOrDefault(wiring.Target) ?? find(wiring.Target, typeof(EngineObject));
        if (target == null || !ContentTable.Of(target.GetType()).Operations.TryGetValue(wiring.Call, out var operation))
        {
            Log.Warning($"A bundle calls {wiring.Call} of \"{wiring.Target}\", which isn't there.");
            return;
        }
        var parameter = operation.GetParameters().FirstOrDefault()?.ParameterType;
        if (wiring.Pass)
        {
            // The argument is known only when the event is raised, so it is fitted to the
            // parameter at each call.
            Connect(from, argument => Call(target, operation, parameter == null ? [] : [Fit(argument, parameter)]));
            return;
        }
        try
        {
            // Read once, here, so a mistake shows while the tree is built and each call passes the
            // same value. A missing value is read as JSON null.
            object?[] value = parameter == null ? [] : [ContentValues.Read(wiring.Value ?? JValue.CreateNull(), parameter, find)];
            Connect(from, _ => Call(target, operation, value));
        }
        catch (Exception error) when (ContentValues.IsMistake(error))
        {
            Log.Warning($"A bundle passes something to {wiring.Call} that it doesn't take: {error.Message}");
        }
    }

    private static void Call(object target, MethodInfo operation, object?[] arguments)
    {
        // The target may have been destroyed since it was wired; the event then does nothing.
        if (target is EngineObject { IsDestroyed: true }) return;
        // Without this flag, an error in the operation would arrive wrapped in a
        // TargetInvocationException.
        operation.Invoke(target, BindingFlags.DoNotWrapExceptions, null, arguments, null);
    }

    /// <summary>
    /// Converts only where the type differs: the number 3 becomes "3" for a string parameter, and
    /// 2.5 becomes 2 for an int, as halves go to the even number.
    /// </summary>
    private static object? Fit(object? argument, Type parameter) =>
        argument == null || parameter.IsInstanceOfType(argument) ? argument : Convert.ChangeType(argument, parameter, System.Globalization.CultureInfo.InvariantCulture);

    private static bool Connect(object from, Action<object?>? call)
    {
        switch (from)
        {
            case Wired none:
                // This event carries no argument, so a wiring with Pass hands over null.
                if (call != null) none.Wire(() => call(null));
                return true;
            case Wired<string> text:
                return Wire(text, call);
            case Wired<int> number:
                return Wire(number, call);
            case Wired<float> number:
                return Wire(number, call);
            case Wired<bool> flag:
                return Wire(flag, call);
            case Wired<Vector3> vector:
                return Wire(vector, call);
            case Wired<Node> node:
                return Wire(node, call);
            case Wired<Rectangle> rectangle:
                return Wire(rectangle, call);
            default:
                return false;
        }
    }

    private static bool Wire<T>(Wired<T> from, Action<object?>? call)
    {
        if (call != null) from.Wire(argument => call(argument));
        return true;
    }
}
