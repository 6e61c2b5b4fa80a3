namespace Lumavo.Users.TourSharing;

/// <summary>How a request about user codes ended.</summary>
public enum Results
{
    Success = 0,
    Failure = 1,
    NotLoggedIn = 2,
    NotFound = 3,
}

/// <summary>The short code by which a login shares its tour.</summary>
public readonly record struct UserCode(Results results, string? code = null);
