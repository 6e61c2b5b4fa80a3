using System.Numerics;

namespace Lumavo.Scripts.AR.Calibration;

public enum CalibrationResults { Success = 0, Failure = 1, Canceled = 2 }

/// <summary>Outcome of one attempt. Only a success carries a pose: the one that the objects origin shall take.</summary>
public readonly record struct CalibrationData(CalibrationResults results, Vector3 position, Quaternion rotation)
{
    public static readonly CalibrationData Cancelled = new(CalibrationResults.Canceled, Vector3.Zero, Quaternion.Identity);
}

/// <summary>One way of finding out where the station's content belongs.</summary>
public abstract class CalibrationMethodBase : Component
{
    /// <summary>Whether the method could run now.</summary>
    public abstract bool IsAvailable();

    /// <summary>Starts one attempt, which answers once.</summary>
    public abstract void BeginCalibration(Action<CalibrationData> callback);

    /// <summary>Ends a running attempt and lets go of all it holds; without one nothing happens.</summary>
    public abstract void EndCalibration();
}
