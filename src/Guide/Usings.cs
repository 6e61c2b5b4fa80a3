global using Lumavo.Engine;
global using Lumavo.General;
global using Lumavo.General.Database;
global using Lumavo.General.Database.Records;
global using Lumavo.Helpers;
global using Lumavo.MessageBus;
global using Lumavo.UI;
global using Lumavo.Users;
global using Lumavo.Users.Persona.Personas;
global using Access = Lumavo.Users.Persona.Access;
global using Persona = Lumavo.Users.Persona.Persona;
global using Timer = Lumavo.Engine.Timer;

// What pieces of content tell each other.
global using InteractivePrefabEvent = Lumavo.Engine.Wired<Lumavo.Engine.Node>;
global using InteractivePrefabIntEvent = Lumavo.Engine.Wired<int>;
global using InteractivePrefabFloatEvent = Lumavo.Engine.Wired<float>;
global using InteractivePrefabBoolEvent = Lumavo.Engine.Wired<bool>;
global using InteractivePrefabStringEvent = Lumavo.Engine.Wired<string>;
global using InteractivePrefabVectorEvent = Lumavo.Engine.Wired<System.Numerics.Vector3>;
global using ContentProgressEvent = Lumavo.Engine.Wired<float>;
global using ContentUIEvent = Lumavo.Engine.Wired<Lumavo.Engine.Node>;
