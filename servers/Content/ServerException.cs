namespace Lumavo.ContentServer;

/// <summary>Why the server can't start, said to whoever starts it.</summary>
internal sealed class ServerException(string message) : Exception(message);
