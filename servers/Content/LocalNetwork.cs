using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;

namespace Lumavo.ContentServer;

/// <summary>Lets phones in the same network open what a link with its token leads to, and nothing else.</summary>
internal static class LocalNetwork
{
    /// <summary>This machine's address as its neighbours know it; none without a network.</summary>
    public static IPAddress? OwnAddress =>
        NetworkInterface.GetAllNetworkInterfaces()
            .Where(card => card.OperationalStatus == OperationalStatus.Up && card.NetworkInterfaceType != NetworkInterfaceType.Loopback)
            .OrderByDescending(card => card.GetIPProperties().GatewayAddresses.Count > 0)
            .SelectMany(card => card.GetIPProperties().UnicastAddresses)
            .Select(own => own.Address)
            .FirstOrDefault(address => address.AddressFamily == AddressFamily.InterNetwork && !IPAddress.IsLoopback(address));

    public static void Guard(WebApplication app) => app.Use((context, next) =>
    {
        if (MayPass(context)) return next(context);
        context.Response.StatusCode = StatusCodes.Status403Forbidden;
        return Task.CompletedTask;
    });

    internal static bool MayPass(HttpContext context) => IsFromHere(context.Connection) || IsForNeighbours(context.Request);

    /// <summary>Who calls from this machine has the same address at both ends.</summary>
    private static bool IsFromHere(ConnectionInfo connection) =>
        connection.RemoteIpAddress is { } caller && (IPAddress.IsLoopback(caller) || caller.Equals(connection.LocalIpAddress));

    private static bool IsForNeighbours(HttpRequest request) => HttpMethods.IsGet(request.Method) && request.Path.StartsWithSegments("/cms/assets");
}
