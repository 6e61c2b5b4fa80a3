/*
 * Declares the program's messages and lists them for choice by name. The classes are empty because
 * their base brings the listeners and the identity; the type alone tells one from another.
 * MessageComponentBase searches All for the full name stored in a scene and gets the object from
 * the bus, whereas code that uses Messages.Get with a type doesn't need the list.
 */
namespace Lumavo.MessageBus;

/// <summary>Every notice of the program, in the fixed order that scenes and content choose from.</summary>
public static class MessageTypes
{
    /// <summary>
    /// A message missing here can't be chosen by name: GetMessageObj throws for it. The first entry
    /// also serves as the default when a component has no name, so putting another type first
    /// changes what such components hear or send.
    /// </summary>
    public static readonly IReadOnlyList<Type> All =
    [
        typeof(ShowSettingsMsg),
        typeof(ShowTimebaseMsg),
        typeof(CenterMapOnUserMsg),
        typeof(CenterOnUserAndStationMsg),
        typeof(MapToHomeButtonMsg),
        typeof(AppOnboardingFinishedMsg),
        typeof(OnboardingPrevScreenMsg),
        typeof(OnboardingNextScreenMsg),
        typeof(CameraOnboardingFinishedMsg),
        typeof(LocationPermissionDeniedMsg),
        typeof(OpeniOSSettingsMsg),
        typeof(CloseARMsg),
        typeof(MarkerControllerCreatedMsg),
        typeof(InternetAvailableMsg),
        typeof(CheckDaylightMsg),
        typeof(CheckDistanceTooFarMsg),
        typeof(ScenePreviewCanceledMsg),
        typeof(BackFromCameraDeniedViewMsg),
        typeof(LocationOnboardingFinishedMsg),
        typeof(ResetStationsVisitedMsg),
        typeof(IsCloseToSceneMsg),
        typeof(OpenLoginViewOnTripleClick),
        typeof(OpenSettingsViewOnTripleClick),
        typeof(OpenLoginView),
        typeof(EnableVedirModeFilter_1),
        typeof(EnableVedirModeFilter_2),
        typeof(EnableVedirModeFilter_3),
        typeof(OpenZendeskMenu),
        typeof(NewZendeskMessage),
        typeof(AllZendeskMessagesRead),
        typeof(StartARMsg),
        typeof(ShowHomeModeOnboarding),
        typeof(StartPrefabVideo),
        typeof(CustomMenuMessage1),
        typeof(CustomMenuMessage2),
        typeof(CustomMenuMessage3),
        typeof(CustomMenuMessage4),
        typeof(CustomMenuMessage5),
        typeof(StartMultiUserMsg),
        typeof(StopMultiUserMsg),
        typeof(OnMultiUserStartedMsg),
        typeof(OnMultiUserStoppedMsg),
    ];
}

/// <summary>
/// Renaming a message or its namespace changes its identity. A scene that stores
/// "Lumavo.MessageBus.ShowSettingsMsg" finds its type only while that full name stays the same.
/// </summary>
public sealed class ShowSettingsMsg : Message;
public sealed class ShowTimebaseMsg : Message;
public sealed class CenterMapOnUserMsg : Message;
public sealed class CenterOnUserAndStationMsg : Message;
public sealed class MapToHomeButtonMsg : Message;
public sealed class AppOnboardingFinishedMsg : Message;
public sealed class OnboardingPrevScreenMsg : Message;
public sealed class OnboardingNextScreenMsg : Message;
public sealed class CameraOnboardingFinishedMsg : Message;
public sealed class LocationPermissionDeniedMsg : Message;
public sealed class OpeniOSSettingsMsg : Message;
public sealed class CloseARMsg : Message;
public sealed class MarkerControllerCreatedMsg : Message;
public sealed class InternetAvailableMsg : Message;
public sealed class CheckDaylightMsg : Message;
public sealed class CheckDistanceTooFarMsg : Message;
public sealed class ScenePreviewCanceledMsg : Message;
public sealed class BackFromCameraDeniedViewMsg : Message;
public sealed class LocationOnboardingFinishedMsg : Message;
public sealed class ResetStationsVisitedMsg : Message;
public sealed class IsCloseToSceneMsg : Message;
public sealed class OpenLoginViewOnTripleClick : Message;
public sealed class OpenSettingsViewOnTripleClick : Message;
public sealed class OpenLoginView : Message;
/// <summary>
/// The number is part of the type's name, not an argument: a listener of filter 1 hears nothing of
/// 2 or 3.
/// </summary>
public sealed class EnableVedirModeFilter_1 : Message;
public sealed class EnableVedirModeFilter_2 : Message;
public sealed class EnableVedirModeFilter_3 : Message;
public sealed class OpenZendeskMenu : Message;

/// <summary>Carries the number of unread answers from the support desk.</summary>
public sealed class NewZendeskMessage : Message<int>;

/// <summary>
/// Has no argument, so unlike NewZendeskMessage it can be used by MessageListener and
/// MessageSender, which accept only a plain Message.
/// </summary>
public sealed class AllZendeskMessagesRead : Message;
public sealed class StartARMsg : Message;
public sealed class ShowHomeModeOnboarding : Message;
public sealed class StartPrefabVideo : Message;
/// <summary>
/// Five separate types give five separate lists of listeners, and a scene picks one by its full
/// name.
/// </summary>
public sealed class CustomMenuMessage1 : Message;
public sealed class CustomMenuMessage2 : Message;
public sealed class CustomMenuMessage3 : Message;
public sealed class CustomMenuMessage4 : Message;
public sealed class CustomMenuMessage5 : Message;
/// <summary>
/// The bus doesn't link these four: sending a start or stop message doesn't send the matching
/// started or stopped one.
/// </summary>
public sealed class StartMultiUserMsg : Message;
public sealed class StopMultiUserMsg : Message;
public sealed class OnMultiUserStartedMsg : Message;
public sealed class OnMultiUserStoppedMsg : Message;
