using System.Runtime.CompilerServices;

[assembly: InternalsVisibleTo("Lumavo.Engine.Tests")]
