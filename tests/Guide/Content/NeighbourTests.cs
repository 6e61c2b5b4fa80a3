/*
 * Checks which requests LocalNetwork.MayPass lets through, judged by the caller's address, the
 * machine's own address, the method and the path. The HTTP context is filled by hand, so no server
 * runs.
 */
using System.Net;
using Lumavo.ContentServer;
using Microsoft.AspNetCore.Http;

namespace Lumavo.Tests.Content;

public sealed class NeighbourTests
{
    [Theory]
    [InlineData("192.0.2.7", "GET", "/cms/assets/1", true)]
    [InlineData("192.0.2.7", "GET", "/cms/files", false)]
    [InlineData("192.0.2.7", "GET", "/cms/assetsandmore", false)]
    [InlineData("192.0.2.7", "POST", "/cms/assets/1", false)]
    [InlineData("192.0.2.7", "POST", "/backend/sign-in", false)]
    [InlineData("192.0.2.2", "POST", "/backend/sign-in", true)]
    [InlineData("127.0.0.1", "GET", "/cms/files", true)]
    public void Phones_in_the_network_open_single_media_and_nothing_else(string caller, string method, string path, bool may)
    {
        var call = new DefaultHttpContext();
        (call.Connection.RemoteIpAddress, call.Connection.LocalIpAddress) = (IPAddress.Parse(caller), IPAddress.Parse(caller == "127.0.0.1" ? caller : "192.0.2.2"));
        (call.Request.Method, call.Request.Path) = (method, path);
        Assert.Equal(may, LocalNetwork.MayPass(call));
    }
}
