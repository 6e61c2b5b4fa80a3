global using Lumavo.Engine;
global using Lumavo.General;
global using Lumavo.Helpers;
global using Lumavo.MessageBus;
global using Lumavo.Users;
global using Lumavo.Users.Persona.Personas;
global using Access = Lumavo.Users.Persona.Access;
global using Persona = Lumavo.Users.Persona.Persona;
global using Timer = Lumavo.Engine.Timer;
