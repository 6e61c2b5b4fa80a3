using System.Runtime.CompilerServices;

[assembly: InternalsVisibleTo("Lumavo.Engine.Tests")]
[assembly: InternalsVisibleTo("Lumavo.Simulation")]
[assembly: InternalsVisibleTo("Lumavo.Simulation.Tests")]
