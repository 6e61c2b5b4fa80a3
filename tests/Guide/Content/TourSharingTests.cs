/*
 * Checks how a tour passes from its author to somebody else by link or by code. Links are taken
 * apart by SharedTour.Read alone, without a login. The other tests log in, send a tour or leave
 * that out, draw a code for that login and then open the tour by the code as a visitor or another
 * author, so the code has to be drawn before the login changes.
 */
namespace Lumavo.Tests.Content;

public class TourSharingTests : ContentTest
{
    private const string Author = "a@x.org";

    /// <summary>
    /// A code ends at the first &amp; or #, and a place at the next #: "?Ab-_09#102#103?x" gives
    /// "Ab-_09" and "102". Without a code the result is null, even if a place follows as in
    /// "?#102".
    /// </summary>
    [Theory]
    [InlineData("lumavo://join?Ab-_09", "Ab-_09", "")]
    [InlineData("lumavo://join/?Ab-_09#102", "Ab-_09", "102")]
    [InlineData("lumavo://join?Ab-_09#102#103?x", "Ab-_09", "102")]
    [InlineData("lumavo://join?Ab-_09&from=chat#102", "Ab-_09", "102")]
    [InlineData("lumavo://join?", null, "")]
    [InlineData("lumavo://join?#102", null, "")]
    [InlineData("lumavo://leave?Ab-_09", null, "")]
    [InlineData("?lumavo://join", null, "")]
    [InlineData("//", null, "")]
    [InlineData("join", null, "")]
    public void A_link_holds_a_code_and_perhaps_a_place(string link, string? code, string station) =>
        Assert.Equal(code is null ? null : new SharedTour(code, station), SharedTour.Read(link));

    [Fact]
    public void A_visitor_gets_the_tour_of_whoever_shares_a_code()
    {
        Assert.Equal(Results.NotLoggedIn, Await(UserCodeShareHandler.GenerateNewUserCode()).results);
        LogIn(Author);
        Database.ResetToEmptyDatabase();
        Database.stations[0].titleTerm = "the shared one";
        Assert.True(Await(Database.UploadDatabase(allowNotLoggedIn: false)));
        var shared = Await(UserCodeShareHandler.GenerateNewUserCode());
        Assert.Matches(@"^[\w-]{6}$", shared.code);
        Assert.Equal(shared, Await(UserCodeShareHandler.GetUserCodeForCurrentUser()));

        LogOut();
        // Emptied first, so that the shared title found below can have come only by the code.
        Database.ResetToEmptyDatabase();
        Assert.Equal(Results.NotFound, Await(UserCodeShareHandler.LoadDatabaseFromUserCode("nobody")));
        Assert.Equal(Results.Success, Await(UserCodeShareHandler.LoadDatabaseFromUserCode(shared.code!)));
        Assert.Equal("the shared one", Database.stations[0].titleTerm);
        Assert.IsType<Traveller>(UserManager.CurrentPersona);
    }

    [Theory]
    [InlineData("Stay")]
    [InlineData("Log out")]
    public void An_author_is_asked_before_somebody_elses_tour_opens(string answer)
    {
        LogIn("b@x.org");
        Database.ResetToEmptyDatabase();
        Assert.True(Await(Database.UploadDatabase(allowNotLoggedIn: false)));
        string code = Await(UserCodeShareHandler.GenerateNewUserCode()).code!;
        LogIn(Author);
        // This ends without a touch on any button, so the question waits until a tour has been
        // found.
        Assert.Equal(Results.NotFound, Await(UserCodeShareHandler.LoadDatabaseFromUserCode("nobody")));
        var opening = UserCodeShareHandler.LoadDatabaseFromUserCode(code);
        Host.Run(1);
        Assert.False(opening.IsCompleted);
        // Closing the question ends in Failure and keeps the login; going on ends in Success and
        // logs the author out.
        Touch(answer == "Stay" ? "Button.Close" : "Button.Continue");
        Assert.Equal(answer == "Stay" ? Results.Failure : Results.Success, Await(opening));
        Assert.Equal(answer == "Stay" ? Author : null, UserManager.CurrentLogin);
    }

    /// <summary>The code is there, but its author has never sent a tour, or it was taken off the server.</summary>
    [Fact]
    public void Nobody_is_asked_to_leave_for_a_tour_that_is_not_there()
    {
        LogIn("b@x.org");
        string code = Await(UserCodeShareHandler.GenerateNewUserCode()).code!;
        LogIn(Author);
        Assert.Equal(Results.NotFound, Await(UserCodeShareHandler.LoadDatabaseFromUserCode(code)));
        Assert.Equal(Author, UserManager.CurrentLogin);
    }
}
