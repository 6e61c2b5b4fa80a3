/*
 * Builds the settings page where somebody sees how old the tour on the device is, fetches it or
 * its content, copies or deletes it and clears the cache. Opening View runs Fill, which lays out
 * the cards and hands the buttons' work to the SettingsViewController. What changes while the page
 * is open is kept up by small components on its nodes: TourDate and AuthorRows write their state
 * on being enabled and again on events, while KeepingState looks at the download in OnUpdate.
 */
namespace Lumavo.UI.Settings;

/// <summary>What the device keeps of the tour. The page is made when it is opened, and goes when it is closed; the settings do what it asks for.</summary>
internal static class StoragePage
{
    public static readonly Template View = Template.Of("Storage", static root =>
    {
        var stacked = root.Add(new StackedView());
        Fill(root.ListScreen("Settings.Storage", stacked.PopView), Global.settingsViewController);
    });

    private static Global Global => Global.Instance;

    private static DatabaseManager Database => Global.databaseManager;

    private static void Fill(Node column, SettingsViewController settings)
    {
        // The line begins empty, since TourDate writes it once it is enabled.
        var tour = CardWithWords(column, "Storage.Tour", "", out _, out var date);
        tour.Add(new TourDate(date));
        tour.PrimaryButton("Button.GetNewestTour", settings.OnDownloadDatabaseButton, "refresh-cw").Filled(settings.downloadDbFill);

        var offline = CardWithWords(column, "Storage.KeepAll", "Storage.KeepAll.Text", out var head, out var text);
        // Begins empty; KeepingState shows it beside the title while content is loading and writes
        // the percentage.
        var share = head.Say("Label", "", "ThirdInkColor");
        share.Wraps = false;
        var places = KeptPlaces.Build(offline);
        var download = offline.SecondaryButton("Button.Download", settings.OnDownloadContentButton, "download").Filled(settings.downloadContentFill);
        // Sits on the card and not on the share or the button, because it switches those two on
        // and off and has to go on updating while they are hidden.
        offline.Add(new KeepingState(settings, places, share, text, download.Node));

        var authors = column.Section("Storage.Authors");
        var copy = authors.ActionRow("copy", "Storage.CopyTour", settings.OnCopyDBButton);
        var delete = authors.ActionRow("trash-2", "Storage.DeleteTour", settings.OnDeleteDatabaseButton);
        delete.FindNode("Arrow")!.Destroy();
        delete.Get<Button>()!.Filled(settings.deleteDbFill);
        foreach (var graphic in delete.FindAll<Graphic>())
            if (graphic is IconImage or TextGraphic) graphic.Colour = Theme.Colour(nameof(ColorName.NotificationWarningColor));
        authors.Parent!.Add(new AuthorRows(copy, delete));

        var end = column.Column("End", 0, new Padding(0, 0, 24, 0));
        end.QuietButton("Storage.ClearAll", settings.ClearCache, nameof(ColorName.NotificationWarningColor));
        end.Say("Caption", "Storage.ClearAll.Text", "ThirdInkColor").Align = TextAlign.Centre;
    }

    /// <summary>A title, with room beside it, and a line that explains.</summary>
    private static Node CardWithWords(Node column, string title, string text, out Node head, out RichLabel line)
    {
        var inside = column.RowCard(title).Column("Inside", 30, new Padding(Rows.Inset, Rows.Inset, 42, Rows.Inset));
        var words = inside.Column("Words", 6);
        head = words.Row("Head", 24);
        // With no width of its own and a claim on the spare width, the title pushes what is added
        // to the head later to the far end.
        head.Say("Title", title).Node.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = 0, FlexibleWidth = 1 });
        line = words.Say("Label", text, "ThirdInkColor");
        line.Weight = 400;
        return inside;
    }

    /// <summary>Says how old the tour is.</summary>
    private sealed class TourDate(RichLabel label) : Component, IUiComponent
    {
        /// <summary>
        /// Show runs at once as well, because changes that came while the component was disabled
        /// were not heard.
        /// </summary>
        protected override void OnEnabled()
        {
            Database.OnDatabaseChanged += Show;
            Localisation.Localised += Show;
            Show();
        }

        protected override void OnDisabled()
        {
            Database.OnDatabaseChanged -= Show;
            Localisation.Localised -= Show;
        }

        private void Show()
        {
            // A tour that was made from nothing is older than any other.
            label.Node.Active = DatabaseManager.TryReadMoment(Database.dataRoot.timestamp, out var made) && made.Year > 1;
            // The year is left out for a tour of the current UTC year, so a tour from March reads
            // as the month alone until the year turns.
            string day = Localisation.WriteDay(DateOnly.FromDateTime(made), made.Year == Clock.UtcNow.Year ? "MMMM" : "MMMM yyyy");
            label.Text = Global.GetTermTranslationOrTerm("Storage.Tour.Date").Replace("{date}", day, StringComparison.Ordinal);
        }
    }

    /// <summary>Says how much is on the device, and offers to fetch the rest.</summary>
    private sealed class KeepingState(SettingsViewController settings, KeptPlaces places, TextGraphic share, TextGraphic text, Node download) : Component, IUiComponent
    {
        /// <summary>
        /// Starts as false to match the "Storage.KeepAll.Text" that Fill wrote, so the text is set
        /// only when the state turns.
        /// </summary>
        private bool hadAll;

        protected override void OnEnabled() => settings.OnKeptContentChanged += places.Look;

        protected override void OnDisabled() => settings.OnKeptContentChanged -= places.Look;

        protected override void OnUpdate()
        {
            bool isLoading = Database.isDownloadingContent, hasAll = !isLoading && places.AreAllKept;
            share.Node.Active = isLoading;
            // A share of 0.426 is written as "43 %".
            if (isLoading) share.Text = $"{settings.downloadContentFill.Share * 100:0} %";
            // The button outlasts the last kept place until its fill is back at 0, so that the
            // progress on it isn't cut off.
            download.Active = !hasAll || settings.downloadContentFill.Share > 0;
            if (hasAll == hadAll) return;
            hadAll = hasAll;
            text.SetTerm(hasAll ? "Storage.KeepAll.Done" : "Storage.KeepAll.Text");
        }
    }

    /// <summary>Who makes tours may take one off the device, and copy others' where they have the right.</summary>
    private sealed class AuthorRows(Node copy, Node delete) : Component, IUiComponent
    {
        protected override void OnEnabled()
        {
            Global.userManager.OnUserLogin += Show;
            Global.userManager.OnUserLogout += Show;
            Show();
        }

        protected override void OnDisabled()
        {
            Global.userManager.OnUserLogin -= Show;
            Global.userManager.OnUserLogout -= Show;
        }

        private void Show()
        {
            // Each row follows its own right, and both are asked again at login and logout, since
            // these may change who holds the device.
            copy.Active = SettingsViewController.MayCopy;
            delete.Active = UserManager.CurrentPersona.Can(Access.Timebase);
            copy.Parent!.Parent!.Active = copy.Active || delete.Active;
        }
    }
}
