/*
 * Sends requests through Http and checks the outcome, the status, the text and the files that are
 * left. Serve books an answer for a single request on a local HttpListener, then Send makes the
 * call and waits for it, so a test whose server is asked twice has to book twice. A few tests do
 * without the server, by file addresses or by a handler of their own in Http.Handler. Tests that
 * change the longest silence, the patience with others or the default proxy put them back in a
 * finally block, as these are static and shared with later tests.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Lumavo.Engine.Tests.Network;

using Network = Lumavo.Engine.Network;

/// <summary>Against a real server on this machine.</summary>
public sealed class HttpTests : HostTest
{
    private readonly HttpListener server = new();
    private readonly string address;
    private readonly string folder = Directory.CreateTempSubdirectory("lumavo-test").FullName;

    public HttpTests()
    {
        // HttpListener can't choose a free port by itself, so a TcpListener on port 0 finds one.
        // It has to stop before the server starts, or the port would still be taken.
        using var probe = new TcpListener(IPAddress.Loopback, 0);
        probe.Start();
        address = $"http://127.0.0.1:{((IPEndPoint)probe.LocalEndpoint).Port}/";
        probe.Stop();
        server.Prefixes.Add(address);
        server.Start();
    }

    [Theory]
    [InlineData(200, HttpOutcome.Success)]
    [InlineData(204, HttpOutcome.Success)]
    [InlineData(404, HttpOutcome.HttpError)]
    [InlineData(503, HttpOutcome.HttpError)]
    public void Only_2xx_is_a_success_and_errors_keep_their_body(int status, HttpOutcome outcome)
    {
        Serve(async context =>
        {
            context.Response.StatusCode = status;
            // An answer with status 204 may not have a body, so nothing is written for it.
            if (status != 204) await context.Response.OutputStream.WriteAsync("why"u8.ToArray());
        });
        var answer = Send(new("GET", address));
        Assert.Equal((outcome, status, status == 204 ? "" : "why"), (answer.Outcome, answer.Status, answer.Text));
    }

    /// <summary>It may name a time. Nobody waits for minutes.</summary>
    [Theory]
    [InlineData(null, 2, 200, 3)]
    [InlineData("7", 1, 200, 7)]
    [InlineData(null, 99, 503, 27)]
    [InlineData("90", 99, 503, 0)]
    public void A_busy_server_is_asked_again(string? retryAfter, int refusals, int status, double seconds)
    {
        Serve(Answer);
        // Time is measured on the program's clock. Two refusals without a named time cost 3
        // seconds, and a named 7 is kept to. A server that goes on refusing is given up after
        // about 27 seconds, and one that names 90 at once, both with the last 503 as the answer.
        double began = Clock.RealTime;
        Assert.Equal(status, Await(Http.SendPatiently(new("GET", address))).Status);
        Assert.Equal(seconds, Clock.RealTime - began, 0.5);

        Task Answer(HttpListenerContext context)
        {
            // Serve takes one request, so the next one is booked before this one is answered.
            Serve(Answer);
            if (retryAfter is not null) context.Response.AddHeader("Retry-After", retryAfter);
            // The count is shared by all calls of Answer. From 2 it refuses twice, as 2 and 1 are
            // above zero, and the third request gets 200.
            context.Response.StatusCode = refusals-- > 0 ? 503 : 200;
            return Task.CompletedTask;
        }
    }

    [Fact]
    public void A_file_appears_complete_with_progress_up_to_one()
    {
        var bytes = new byte[300_000];
        // The fixed seed gives the same bytes in each run, and random ones show up pieces that are
        // lost or out of order.
        new Random(1).NextBytes(bytes);
        Serve(async context =>
        {
            context.Response.ContentLength64 = bytes.Length;
            await context.Response.OutputStream.WriteAsync(bytes);
        });
        // The folder "media" does not exist yet, so the download has to create it.
        var path = Path.Combine(folder, "media", "film.mp4");
        var progress = new List<float>();
        Assert.True(Send(new("GET", address) { SaveTo = path, Progress = progress.Add }).IsSuccess);
        Assert.Equal(bytes, File.ReadAllBytes(path));
        Assert.Equal(1, progress[^1]);
        // A list that equals itself without doubles and sorted rises strictly: progress neither
        // repeats a value nor falls back.
        Assert.Equal(progress.Distinct().Order(), progress);
    }

    /// <summary>So answer hotels and trains, whatever they are asked for, until one has logged in there.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_page_never_takes_the_place_of_a_file(bool isElsewhere)
    {
        var path = Path.Combine(folder, "tour.json");
        // An older file is already there, and it has to survive the refused download.
        File.WriteAllText(path, "my tour");
        Serve(isElsewhere ? SendOn : ShowPage);
        Assert.Equal(HttpOutcome.HttpError, Send(new("GET", address) { SaveTo = path, RefusesPages = true }).Outcome);
        // Single also proves that no half-written file is left beside the old one.
        Assert.Equal("my tour", File.ReadAllText(Assert.Single(Directory.GetFiles(folder))));

        Task SendOn(HttpListenerContext context)
        {
            // The client follows the redirect with a second request, which gets the page. So the
            // refusal must hold for the last answer, not just for the first.
            Serve(ShowPage);
            (context.Response.StatusCode, context.Response.RedirectLocation) = (302, address + "login");
            return Task.CompletedTask;
        }

        static async Task ShowPage(HttpListenerContext context)
        {
            context.Response.ContentType = "text/html; charset=utf-8";
            await context.Response.OutputStream.WriteAsync("<html>"u8.ToArray());
        }
    }

    [Fact]
    public void A_connection_that_breaks_leaves_no_file()
    {
        Serve(async context =>
        {
            context.Response.ContentLength64 = 1000;
            await context.Response.OutputStream.WriteAsync(new byte[10]);
            // Flushing sends the ten bytes on their way, so the break comes in the middle of the
            // body and not before the answer.
            await context.Response.OutputStream.FlushAsync();
            context.Response.Abort();
        });
        Assert.Equal(HttpOutcome.ConnectionError, Send(new("GET", address) { SaveTo = Path.Combine(folder, "half") }).Outcome);
        Assert.Empty(Directory.EnumerateFileSystemEntries(folder));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_file_that_is_longer_than_it_may_be_is_given_up(bool isLengthTold)
    {
        Serve(async context =>
        {
            // With a told length of 3000 the limit of 2000 is known to be passed before the body
            // is read. In chunks it shows only while reading, and what was stored until then must
            // go.
            if (isLengthTold) context.Response.ContentLength64 = 3000;
            else context.Response.SendChunked = true;
            await context.Response.OutputStream.WriteAsync(new byte[3000]);
        });
        var answer = Send(new("GET", address) { SaveTo = Path.Combine(folder, "long"), LongestFile = 2000 });
        Assert.Equal((HttpOutcome.DataError, 200), (answer.Outcome, answer.Status));
        Assert.Empty(Directory.EnumerateFileSystemEntries(folder));
    }

    [Theory]
    [InlineData("file:///etc/hostname")]
    [InlineData("ftp://127.0.0.1/")]
    public void A_server_that_sends_us_to_no_server_is_a_failure_with_words(string elsewhere)
    {
        Serve(context =>
        {
            (context.Response.StatusCode, context.Response.RedirectLocation) = (302, elsewhere);
            return Task.CompletedTask;
        });
        var answer = Send(new("GET", address));
        // The kind of failure is left open here. What counts is that the call returns an answer
        // with a text and doesn't throw.
        Assert.False(answer.IsSuccess);
        Assert.NotEmpty(answer.Error!);
    }

    [Fact]
    public void What_can_not_be_stored_is_a_data_error()
    {
        Serve(async context => await context.Response.OutputStream.WriteAsync("text"u8.ToArray()));
        // The target is an existing folder, so the answer arrives but can't be written as a file.
        var answer = Send(new("GET", address) { SaveTo = folder });
        Assert.Equal(HttpOutcome.DataError, answer.Outcome);
        Assert.Contains("Data Processing Error", answer.Error);
    }

    /// <summary>
    /// The first two have schemes that are not fetched. In the third, "%00" decodes to a null
    /// character, which no file path may contain.
    /// </summary>
    [Theory]
    [InlineData("gs://bucket/stone.png", HttpOutcome.ConnectionError)]
    [InlineData("data:text/plain,here", HttpOutcome.ConnectionError)]
    [InlineData("file:///tmp/a%00b", HttpOutcome.DataError)]
    public void An_address_that_nobody_can_read_is_a_failure(string address, HttpOutcome outcome) => Assert.Equal(outcome, Send(new("GET", address)).Outcome);

    [Fact]
    public void A_form_streams_its_file_and_tells_how_much_was_sent()
    {
        // The letter outside ASCII checks that the file name goes out as readable UTF-8.
        var path = Path.Combine(folder, "Möwe.ogg");
        File.WriteAllText(path, "sound of the sea");
        var received = "";
        Serve(async context => received = await new StreamReader(context.Request.InputStream).ReadToEndAsync());
        long sent = 0;
        var call = new HttpCall("POST", address)
        {
            Form = [new("title", "Quay"), new("file", FilePath: path, ContentType: "audio/ogg")],
            Uploaded = bytes => sent = bytes,
        };
        Assert.True(Send(call).IsSuccess);
        // The text part may carry a header of its own between the name and the value. It is taken
        // out so that the two stand next to each other.
        Assert.Contains("name=\"title\"\r\n\r\nQuay", received.Replace("Content-Type: text/plain; charset=utf-8\r\n", ""));
        Assert.Contains("filename=\"Möwe.ogg\"", received);
        Assert.Contains("sound of the sea", received);
        // The last number told covers the whole body, with the boundaries and headers and not just
        // the file. It counts bytes: "ö" is one character but two bytes.
        Assert.Equal(Encoding.UTF8.GetByteCount(received), sent);
    }

    [Fact]
    public void File_addresses_are_read_from_disk_also_offline()
    {
        // The space becomes "%20" in the address and must be turned back to find the file.
        var path = Path.Combine(folder, "a b.txt");
        File.WriteAllText(path, "here");
        Network.IsOffline = true;
        Assert.Equal("here", Send(new("GET", new Uri(path).AbsoluteUri)).Text);
        // A missing file answers like a server, with status 404.
        Assert.Equal(404, Send(new("GET", new Uri(path + "x").AbsoluteUri)).Status);
        Assert.Equal(HttpOutcome.ConnectionError, Send(new("GET", address)).Outcome);
    }

    [Theory]
    [InlineData("offline", HttpOutcome.ConnectionError)]
    [InlineData("timeout", HttpOutcome.ConnectionError)]
    [InlineData("cancel", null)]
    public void A_silent_server_can_be_left(string how, HttpOutcome? outcome)
    {
        // This handler takes 60 seconds of the program's clock unless it is stopped, so no real
        // server has to be slow.
        Http.Handler = async (_, stop) =>
        {
            await Clock.Delay(60, token: stop);
            return new(HttpOutcome.Success, 200, [], null, null);
        };
        using var own = new CancellationTokenSource();
        var request = Http.Send(new("GET", address) { Timeout = how == "timeout" ? 2 : null }, own.Token);
        Host.Run(1);
        // After one second nothing has ended the request yet. For "timeout" one of its two seconds
        // is left, which the limit of 1.1 below just covers.
        Assert.False(request.IsCompleted);
        if (how == "offline") Network.IsOffline = true;
        if (how == "cancel") own.Cancel();
        // A caller who cancels gets an exception, while going offline or running out of time gives
        // an ordinary answer.
        if (outcome is null) Assert.Throws<TaskCanceledException>(() => Await(request, limit: 1.1));
        else Assert.Equal(outcome, Await(request, limit: 1.1).Outcome);
    }

    [Theory]
    [InlineData("GET")]
    [InlineData("POST")]
    public void A_server_that_stops_halfway_holds_nobody_up(string method)
    {
        HttpTransfer.LongestSilence = TimeSpan.FromSeconds(0.3);
        try
        {
            using var enough = new ManualResetEventSlim();
            Serve(async context =>
            {
                context.Response.ContentLength64 = 1000;
                await context.Response.OutputStream.WriteAsync(new byte[10]);
                await context.Response.OutputStream.FlushAsync();
                // The server holds the connection open and says nothing more, until the test has
                // its result and sets the event.
                enough.Wait();
            });
            Assert.Equal(HttpOutcome.ConnectionError, Send(new(method, address) { Json = method == "POST" ? "{}" : null }).Outcome);
            enough.Set();
        }
        finally
        {
            HttpTransfer.LongestSilence = TimeSpan.FromMinutes(1);
        }
    }

    /// <summary>Else the limit of a request would be over in an instant, as the program's clock runs ahead.</summary>
    [Fact]
    public void A_program_that_is_stepped_waits_for_a_server_on_the_same_busy_machine()
    {
        var before = Work.PatienceWithOthers;
        // The server needs 300 milliseconds, far more than this patience, and still the request
        // must not run into its limit of one second.
        Work.PatienceWithOthers = TimeSpan.FromMilliseconds(1);
        try
        {
            Serve(_ => Task.Delay(300));
            Assert.Equal(HttpOutcome.Success, Send(new("GET", address) { Timeout = 1 }).Outcome);
        }
        finally
        {
            Work.PatienceWithOthers = before;
        }
    }

    /// <summary>As many a company sets one for all its machines.</summary>
    [Fact]
    public void No_proxy_hears_what_is_said_to_a_server_on_this_machine()
    {
        var before = HttpClient.DefaultProxy;
        HttpClient.DefaultProxy = new Nobody();
        try
        {
            Serve(_ => Task.CompletedTask);
            Assert.Equal(HttpOutcome.Success, Send(new("GET", address)).Outcome);
            // This address does go through the dead proxy and fails. Without it, the success above
            // could just mean that the proxy was not in use.
            Assert.NotEqual(HttpOutcome.Success, Send(new("GET", "http://example.org/")).Outcome);
        }
        finally
        {
            HttpClient.DefaultProxy = before;
        }
    }

    /// <summary>It may have to turn a film into another one before it says that it has it.</summary>
    [Fact]
    public void A_server_may_take_its_time_over_a_file_that_it_was_sent()
    {
        HttpTransfer.LongestSilence = TimeSpan.FromSeconds(0.3);
        try
        {
            var film = Path.Combine(folder, "film.mp4");
            File.WriteAllBytes(film, new byte[300_000]);
            Serve(async context =>
            {
                // The file is read to its end first, so the silence of one second falls after the
                // upload. It is longer than the 0.3 seconds allowed, and LongestWork makes room
                // for it.
                await context.Request.InputStream.CopyToAsync(Stream.Null);
                await Task.Delay(1000);
            });
            Assert.Equal(HttpOutcome.Success, Send(new("POST", address) { Form = [new("file", FilePath: film)], LongestWork = 60 }).Outcome);
        }
        finally
        {
            HttpTransfer.LongestSilence = TimeSpan.FromMinutes(1);
        }
    }

    [Theory]
    [InlineData("json")]
    [InlineData("file")]
    public void What_is_sent_follows_to_where_the_server_sends_us_on(string what)
    {
        var file = Path.Combine(folder, "sound.ogg");
        File.WriteAllText(file, "sound of the sea");
        var received = "";
        Serve(async context =>
        {
            await context.Request.InputStream.CopyToAsync(Stream.Null);
            (context.Response.StatusCode, context.Response.RedirectLocation) = (307, address + "folders/");
            // Status 307 asks for the same method and body at the new address. The first body has
            // been read to its end by now, so the file must be sent again from its start.
            Serve(async next => received = await new StreamReader(next.Request.InputStream).ReadToEndAsync());
        });
        var call = new HttpCall("POST", address + "folders");
        // Comparing the error text, not a flag, shows the reason when the test fails.
        Assert.Equal("", Send(what == "json" ? call with { Json = "\"sound of the sea\"" } : call with { Form = [new("file", FilePath: file)] }).Error ?? "");
        Assert.Contains("sound of the sea", received);
    }

    /// <summary>Some editors put a mark before the first letter.</summary>
    [Fact]
    public void A_text_begins_with_its_first_letter()
    {
        var path = Path.Combine(folder, "tour.json");
        // This encoding writes the three bytes EF BB BF first, which must not appear as a
        // character in the text.
        File.WriteAllText(path, "{}", new UTF8Encoding(encoderShouldEmitUTF8Identifier: true));
        Assert.Equal("{}", Send(new("GET", new Uri(path).AbsoluteUri)).Text);
    }

    private sealed class Nobody : IWebProxy
    {
        public ICredentials? Credentials { get; set; }
        /// <summary>
        /// Whatever is sent through this proxy goes to a port of this machine where no proxy is
        /// expected to listen.
        /// </summary>
        public Uri GetProxy(Uri destination) => new("http://127.0.0.1:9");
        public bool IsBypassed(Uri host) => false;
    }

    private static HttpAnswer Send(HttpCall call) => Await(Http.Send(call));

    /// <summary>
    /// Answers one request in the background and then closes the response, which sends off what is
    /// left of it. An answer must set the status and headers before it writes to the body.
    /// </summary>
    private void Serve(Func<HttpListenerContext, Task> answer) => _ = Task.Run(async () =>
    {
        var context = await server.GetContextAsync();
        await answer(context);
        context.Response.Close();
    });
}
