namespace Lumavo.Users.Persona
{
    /// <summary>The kind of person who holds the device, and thereby what they may do.</summary>
    public abstract class Persona
    {
        protected abstract HashSet<Access>? Permissions();

        public bool Can(Access permission) => Permissions()?.Contains(permission) ?? false;
    }

    /// <summary>Stands in while the program shuts down; may do nothing.</summary>
    public sealed class NullPersona : Persona
    {
        protected override HashSet<Access> Permissions() => [];
    }
}

namespace Lumavo.Users.Persona.Personas
{
    /// <summary>Walks along in a guided group.</summary>
    public sealed class Guest : Persona
    {
        private readonly HashSet<Access> _permissions =
            [Access.VedirMode, Access.Multipeer, Access.Minimap, Access.PaparazzoMode];

        protected override HashSet<Access> Permissions() => _permissions;
    }

    /// <summary>Follows a tour alone, at their own pace.</summary>
    public sealed class Traveller : Persona
    {
        private readonly HashSet<Access> _permissions =
            [Access.VedirMode, Access.Map, Access.Minimap, Access.MediaControls];

        protected override HashSet<Access> Permissions() => _permissions;
    }

    /// <summary>Visits from within a host app, which has a map of its own.</summary>
    public sealed class Tarvine : Persona
    {
        private readonly HashSet<Access> _permissions = [Access.VedirMode, Access.Minimap, Access.MediaControls];

        protected override HashSet<Access> Permissions() => _permissions;
    }

    /// <summary>Leads a group and may change the tour on the way.</summary>
    public sealed class Guide : Persona
    {
        private readonly HashSet<Access> _permissions =
        [
            Access.EditTools, Access.Timebase, Access.CloudAnchorPlacement,
            Access.Map, Access.Minimap, Access.MediaControls, Access.Multipeer,
        ];

        protected override HashSet<Access> Permissions() => _permissions;
    }

    /// <summary>Makes tours.</summary>
    public sealed class Creator : Persona
    {
        private readonly HashSet<Access> _permissions =
        [
            Access.EditTools, Access.Timebase, Access.CloudAnchorPlacement,
            Access.Map, Access.Minimap, Access.MediaControls,
        ];

        protected override HashSet<Access> Permissions() => _permissions;
    }

    /// <summary>Brings a persona back from the name under which it was stored.</summary>
    public static class StoredPersona
    {
        public static string NameOf(Persona persona) => persona.GetType().Name;

        public static Persona? Create(string name) => name switch
        {
            nameof(Guest) => new Guest(),
            nameof(Traveller) => new Traveller(),
            nameof(Tarvine) => new Tarvine(),
            nameof(Guide) => new Guide(),
            nameof(Creator) => new Creator(),
            _ => null,
        };
    }
}
