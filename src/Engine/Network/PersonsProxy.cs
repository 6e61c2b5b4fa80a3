using System.Net;

namespace Lumavo.Engine;

/// <summary>
/// The proxy that this person's programs use, but not for this machine: what is sent to a server here may be secret, and most
/// proxies wouldn't find it.
/// </summary>
internal sealed class PersonsProxy : IWebProxy
{
    public ICredentials? Credentials
    {
        get => HttpClient.DefaultProxy.Credentials;
        set => HttpClient.DefaultProxy.Credentials = value;
    }

    public Uri? GetProxy(Uri destination) => HttpClient.DefaultProxy.GetProxy(destination);

    public bool IsBypassed(Uri host) => Network.IsThisMachine(host) || HttpClient.DefaultProxy.IsBypassed(host);
}
