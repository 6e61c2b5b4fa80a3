/*
 * Leads from the menu to articles, past questions and a new question, and keeps the support
 * client's identity and language up to date. Articles open directly; pages with questions go
 * through OpenKnown, which first shows the contact form if there is neither a login nor an
 * address. The form stores the identity itself and then calls back to push the waiting page. Pages
 * land on whichever stacked view is in front.
 */
namespace Lumavo.UI.ZendeskSettings;

/// <summary>The way to answers: articles to read, and questions to the support desk.</summary>
public sealed partial class ZendeskViewController : AbstractViewController
{
    public ZendeskContactFormView formView = null!;
    public SupportClient zendeskMain = null!;
    private SupportRequests requests = null!;

    private static Global Global => Global.Instance;

    /// <summary>The page in front.</summary>
    private StackedView Front => Global.uiManager.CurrentStackedView is { } page && page.Node.IsInside(Node) ? page : menu;

    protected override void Setup()
    {
        base.Setup();
        Messages.Get<OpenZendeskMenu>().AddListener(Show);
        OnViewWillBecomeVisible += FollowLanguage;
        OnViewDidBecomeInvisible += menu.DropDetails;
    }

    protected override void OnStarted()
    {
        var desk = ZendeskNotificationController.zendeskNode!;
        (zendeskMain, requests) = (desk.Get<SupportClient>()!, desk.Get<SupportRequests>()!);
        // The event below reports later logins only, so somebody already logged in is taken over
        // here.
        if (UserManager.CurrentLogin is { } login) zendeskMain.Identity = new(login, "");
        Global.userManager.OnUserLogin += TakeLogin;
        Global.userManager.OnUserLogout += ForgetWho;
    }

    protected override void OnDestroyed() => Messages.Get<OpenZendeskMenu>().RemoveListener(Show);

    /// <summary>The articles follow the guide's own language, whatever is asked for.</summary>
    public void SwitchLanguage(string language) => zendeskMain.Locale = Localisation.CurrentCode == "de-LI" ? "de" : Localisation.CurrentCode;

    public void OpenZendeskHelpCenter()
    {
        Log.Info($"The help centre opens in {Localisation.CurrentLanguage}.");
        SwitchLanguage(Localisation.CurrentLanguage);
        Open(HelpCentre.Page(zendeskMain.Locale, Ask));
    }

    /// <summary>
    /// The list gets both ways onward: Ask for a new question, and a conversation for the one that
    /// is chosen.
    /// </summary>
    public void OpenZendeskRequests() => OpenKnown(QuestionList.Page(requests, Ask, question => Open(Conversation.Page(requests, question))));

    /// <summary>A new question to the desk.</summary>
    public void Ask() => OpenKnown(Conversation.Page(requests, null));

    private void Open(Template page)
    {
        // A tap during an animation is dropped, not kept for later.
        if (Global.uiManager.ViewControllersAnimating == 0) Front.OpenStackedSubview(page);
    }

    /// <summary>The desk must know where to answer; who isn't logged in says it once.</summary>
    private void OpenKnown(Template page)
    {
        if (Global.userManager.isLoggedIn || zendeskMain.Identity.Email.Length > 0)
        {
            Open(page);
            return;
        }
        // Runs after the form has stored the identity and before it hides. Leaving the form unsent
        // clears it, so the page is then forgotten.
        formView.submitted = () =>
        {
            // Looked up on submitting, not when the page was asked for, and held so that push and
            // cover use the same view.
            var front = Front;
            if (front.PushView(page, deferAnimation: true) is { } view) front.CoverWith(view);
        };
        formView.Show(true, showBackButton: true);
    }

    /// <summary>
    /// Needs the client from OnStarted. The locale is set first, because the articles and topics
    /// below are loaded by it.
    /// </summary>
    private void FollowLanguage()
    {
        SwitchLanguage(Localisation.CurrentLanguage);
        articles?.Fill(zendeskMain.Locale);
        if (topics is not null) topics.Text = string.Join(" · ", HelpArticles.Load(zendeskMain.Locale).Select(static topic => topic.name));
    }

    private void TakeLogin()
    {
        if (UserManager.CurrentLogin is { } login) zendeskMain.Identity = new(login, login);
    }

    /// <summary>
    /// An empty address makes OpenKnown show the form again.
    /// </summary>
    private void ForgetWho() => zendeskMain.Identity = new("", "");
}
