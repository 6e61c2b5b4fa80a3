/*
 * Shows a developer what the recognition yields and changes the values it is tuned by. Each of the
 * three Update methods stores the new number in the manager's own field while passing it to Tell,
 * so the number counts even where its label is missing. The results go to two further labels,
 * which may be missing as well.
 */
using System.Globalization;

// What developers see and turn.
public sealed partial class VisionMLManager
{
    public TextGraphic? m_result, beforeFiltering, confidenceThresholdLabel, secondsAboveThresholdLabel, lastSeenThresholdLabel;

    public string confidenceThresholdTextFormat = "Confidence Threshold: {0}";
    public string secondsAboveThresholdTextFormat = "Seconds Above\nConfidence Threshold\nThreshold: {0}";
    public string lastSeenThresholdTextFormat = "Last Seen\nThreshold: {0}";

    public void SetFilter(bool isOn) => filterResults = isOn;

    public void UpdateConfidenceThreshold(float value) => Tell(confidenceThresholdLabel, confidenceThresholdTextFormat, confidenceThreshold = value, "F2");

    public void UpdateSecondsAboveThreshold(float value) => Tell(secondsAboveThresholdLabel, secondsAboveThresholdTextFormat, secondsAboveThreshold = value, "F1");

    public void UpdateLastSeenThreshold(float value) => Tell(lastSeenThresholdLabel, lastSeenThresholdTextFormat, lastSeenThreshold = value, "F1");

    private static void Tell(TextGraphic? label, string format, float value, string digits)
    {
        // The number becomes text before the format sees it, so 0.9 with "F2" reads "Confidence
        // Threshold: 0.90", with a point in every language.
        if (label.Exists()) label.Text = string.Format(CultureInfo.InvariantCulture, format, value.ToString(digits, CultureInfo.InvariantCulture));
    }

    private void ShowResults(string text)
    {
        if (m_result.Exists()) m_result.Text = text;
    }

    private void ShowBeforeFiltering(List<Result> results)
    {
        if (!beforeFiltering.Exists()) return;
        beforeFiltering.Node.Active = true;
        beforeFiltering.Text = "Before filtering:\n" + string.Join('\n', results.Select(result => $"{result.Room},{result.Said}"));
    }
}
