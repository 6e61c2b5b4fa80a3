using System.Globalization;

namespace Lumavo.Group;

/// <summary>Outlives this program for a moment, however it ends, and takes with it whatever it has started.</summary>
internal sealed class Guard() : Child("sh", "-c", "trap '' INT HUP TERM; while read -r id; do all=\"$all $id\"; done; kill -9 $all 2>/dev/null")
{
    public void Watch(Child child) => Tell(child.Id.ToString(CultureInfo.InvariantCulture));
}
