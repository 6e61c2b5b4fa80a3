/*
 * Plays permission prompts through: Ask starts a request on the manager, touches the given answers
 * in turn and returns the result. The rights of the device are held by Permissions, which the
 * tests also set directly, as the system settings would. The constructor enters the guide before
 * each test and sets the location right back to not asked.
 */
using static Lumavo.General.PermissionsManager;

namespace Lumavo.Tests.Foundation;

public class PermissionTests : GuideTest
{
    private const string Yes = "Allow", No = "Don’t allow";

    private readonly PermissionsManager manager;

    public PermissionTests()
    {
        Enter("self-guided");
        manager = Global.Instance.permissionsManager;
        Permissions.Set(DevicePermission.Location, PermissionState.NotAsked);
    }

    [Fact]
    public void A_refusal_for_good_is_reported_remembered_and_taken_back_by_the_settings()
    {
        Assert.Equal(PermissionAnswer.Denied, Ask(Permission.Camera, No));
        Assert.True(manager.CanPermissionBeShown(Permission.Camera));
        // After a first refusal the prompt can come again; the second is for good, and the third
        // request ends without a touch.
        Assert.Equal(PermissionAnswer.NeverShowAgain, Ask(Permission.Camera, No));
        Assert.False(manager.CanPermissionBeShown(Permission.Camera));
        Assert.Equal(PermissionAnswer.NeverShowAgain, Ask(Permission.Camera));

        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        Assert.True(manager.CanPermissionBeShown(Permission.Camera));
        Assert.Equal(PermissionAnswer.Allowed, Ask(Permission.Camera));
    }

    [Fact]
    public void What_is_granted_or_never_asked_needs_no_prompt()
    {
        Assert.Equal(PermissionAnswer.Allowed, Ask(Permission.BackgroundLocation));
        Assert.Equal(PermissionAnswer.None, Ask(Permission.Null));
        // False doesn't mean refused here: the request above was allowed without a prompt.
        Assert.False(manager.CanPermissionBeShown(Permission.BackgroundLocation));
        Assert.Equal(Permission.Null, manager.GetNextUnallowedPermission([Permission.BackgroundLocation]));
        Assert.Equal(Permission.Camera, manager.GetNextUnallowedPermission([Permission.Null, Permission.Camera, Permission.Album]));
    }

    [Fact]
    public void The_album_needs_both_of_its_rights()
    {
        Assert.Equal(PermissionAnswer.Denied, Ask(Permission.Album, Yes, No));
        Assert.False(PermissionChecker.HasGalleryReadPermission());
        // One touch is enough now, because the first right was kept from the refused attempt.
        Assert.Equal(PermissionAnswer.Allowed, Ask(Permission.Album, Yes));
        Assert.True(PermissionChecker.HasGalleryReadPermission());
    }

    [Fact]
    public void A_list_is_asked_one_prompt_at_a_time_whatever_the_answers()
    {
        Permissions.Set(DevicePermission.Microphone, PermissionState.Granted);
        var asking = manager.AskForListOfPermissions([Permission.FineLocation, Permission.Microphone, Permission.Camera]);
        Touch(No);
        // The refusal answers only FineLocation. Microphone is granted already and takes no touch,
        // so the next one goes to Camera.
        Assert.False(asking.IsCompleted);
        Touch(Yes);
        Assert.True(asking.IsCompleted);
        Assert.Equal((false, true), (manager.CheckPermission(Permission.FineLocation), manager.CheckPermission(Permission.Camera)));
    }

    [Theory]
    [InlineData(0.7, true)]
    [InlineData(1.3, false)]
    public void Waiting_for_a_right_gives_up_in_time(double grantedAfter, bool isTold)
    {
        bool told = false;
        manager.WaitForPermission(Permission.Camera, () => told = true, timeOut: 1);
        Host.Run(grantedAfter);
        // At 0.7 the right is granted within the time-out of 1. At 1.3 it is refused, and the
        // grant at 1.8 comes too late to be told.
        Permissions.Set(DevicePermission.Camera, grantedAfter < 1 ? PermissionState.Granted : PermissionState.Denied);
        Host.Run(0.5);
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        Host.Run(3);
        Assert.Equal(isTold, told);
    }

    /// <summary>
    /// Fails if the request is still open after the last touch, so a call without answers also
    /// proves that no prompt was waiting.
    /// </summary>
    private PermissionAnswer Ask(Permission permission, params string[] answers)
    {
        var asking = manager.RequestPermission(permission);
        foreach (string answer in answers) Touch(answer);
        Host.Run(0.1);
        Assert.True(asking.IsCompleted);
        return asking.Result;
    }
}
