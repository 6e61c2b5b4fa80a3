/// <summary>Tells the edition's server of an anchor that was left.</summary>
public sealed class SQLDataUpdater : Component
{
    private const string UniqueID = "1";

    /// <summary>Answers whether the server has taken it; why not stands in the log.</summary>
    public async Task<bool> DataUpdater(string AnchorID)
    {
        var answer = await Http.Send(new("POST", SQLConfig.dataUpdaterPHP) { Form = [new("UniqueID_Post", UniqueID), new("SensorValue_Post", AnchorID)] });
        if (answer.IsSuccess) Log.Info("success update: ");
        else Log.Warning($"Error updating: {answer.Error}");
        return answer.IsSuccess;
    }
}
