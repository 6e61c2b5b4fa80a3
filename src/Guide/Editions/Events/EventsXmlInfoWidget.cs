using System.Globalization;
using System.Xml;

namespace Lumavo.Network;

/// <summary>Tells on the map which performance is next. Its feed is asked for once a day at most.</summary>
public sealed partial class EventsXmlInfoWidget : Component, IUiComponent
{
    private const string FileName = "events.xml", Unfinished = ".new", NoEvents = "(Keine Veranstaltungen)", DateFormat = "{0}, {1}.{2}.\n{3}:{4:D2} UHR";

    /// <summary>In seconds. Whoever doesn't get the feed by then asks again at the next look.</summary>
    private const double BetweenLooks = 600, LongestWait = 300;

    private static readonly TimeSpan GoodFor = TimeSpan.FromDays(1);

    private Timer? looks;

    public required TextGraphic titleText, productionTypeText, dateText;

    /// <summary>The feed as it was read last.</summary>
    private static string LocalFilePath => Path.Combine(Files.DataFolder, FileName);

    /// <summary>From a time that is still to come it is after the device's clock was set back.</summary>
    private static bool IsFresh => (Clock.UtcNow - File.GetLastWriteTimeUtc(LocalFilePath)).Duration() <= GoodFor;

    protected override void OnEnabled()
    {
        Localisation.Localised += Reword;
        looks = Timers.Every(0, BetweenLooks, () => Refresh().Forget(), real: true);
    }

    protected override void OnDisabled()
    {
        Localisation.Localised -= Reword;
        looks?.Abort();
    }

    /// <summary>What is shown stays until something better is known; an old feed still knows what comes next.</summary>
    private async Task Refresh()
    {
        if (File.Exists(LocalFilePath) && await Parse(LocalFilePath) && IsFresh) return;
        if (SettingAddress.Resolve(Global.Instance.settings.eventsAddress) is not { } address) return;
        string arriving = LocalFilePath + Unfinished;
        var answer = await Http.Send(new("GET", address) { SaveTo = arriving, Timeout = LongestWait }, Alive);
        if (!answer.IsSuccess)
        {
            Log.Warning($"The theatre's events can't be had: {answer.Error}");
            return;
        }
        if (!await Parse(arriving)) return;
        File.Move(arriving, LocalFilePath, overwrite: true);
        File.SetLastWriteTimeUtc(LocalFilePath, Clock.UtcNow);
    }

    /// <summary>False for a file that makes no sense; then nothing changes.</summary>
    private async Task<bool> Parse(string file)
    {
        var now = Clock.Now;
        try
        {
            Show(await Work.Run(() => Performance.Next(file, now), Alive));
            return true;
        }
        catch (Exception fault) when (fault is XmlException or FormatException or IOException)
        {
            Log.Warning($"The theatre's events make no sense: {fault.Message}");
            return false;
        }
    }

    private void Reword()
    {
        if (File.Exists(LocalFilePath)) Parse(LocalFilePath).Forget();
    }

    private void Show(Performance? next)
    {
        titleText.Text = next?.Title ?? "";
        productionTypeText.Text = next?.City ?? "";
        dateText.Text = next is null ? NoEvents : Describe(next);
        ShowCard(next is not null);
    }

    private static string Describe(Performance next) => string.Format(
        CultureInfo.InvariantCulture, DateFormat, Global.GetCultureForCurrentLanguage().DateTimeFormat.GetDayName(next.Date.DayOfWeek),
        next.Date.Day, next.Date.Month, next.Begin.Hours, next.Begin.Minutes);
}
