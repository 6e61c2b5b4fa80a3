/*
 * Holds the complete staff page, with its styles and script, as one string that SupportApi sends
 * for /support/desk. The script takes its token from the address after "#", else from the
 * session's storage, else from the form. Its load function then fetches all messages, groups them
 * by question, puts those waiting for an answer first and has show draw list and conversation. A
 * timer repeats load every three seconds while the desk is open, and sending an answer ends in
 * load too, so what is drawn comes from the server's reply. A 401 leads back to the form.
 */
namespace Lumavo.ContentServer;

/// <summary>Where staff read and answer what visitors ask. It needs the authors' token, which may stand behind its address.</summary>
internal static class SupportPage
{
    /// <summary>
    /// The script depends on SupportApi.ShowAll: on its property names and on its order by number,
    /// which makes a question's last message decide whether it waits. Sorting by moment as text
    /// works because these are UTC times of one ISO form. The relative "desk/messages" resolves
    /// rightly only while the page's address ends in "/desk" without a slash. The answer's
    /// maxlength of 10000 mirrors LongestText. Visitors' words enter as textContent or text nodes,
    /// so markup in them is shown, not run. An unchanged reply equals seen and redraws nothing.
    /// Three quotation marks in a row would end this C# string.
    /// </summary>
    public const string Text = """
        <!doctype html>
        <html lang="en">
        <meta charset="utf-8">
        <meta name="viewport" content="width=device-width">
        <title>Questions</title>
        <style>
          * { box-sizing: border-box }
          [hidden] { display: none !important }
          body { margin: 0; height: 100dvh; background: #f6f2ea; color: #16232e; font: 16px/1.5 Inter, system-ui, sans-serif }
          h1, h2, p { margin: 0 }
          h1 { font-size: 1.75rem; line-height: 1.2; letter-spacing: -.02em }
          h2 { font-size: 1.25rem; line-height: 1.3; letter-spacing: -.01em }
          small { color: #5b6873; font-size: .8125rem }
          button, input, textarea { font: inherit; color: inherit }
          button { border: 0; cursor: pointer }
          :focus-visible { outline: 3px solid #1e73d8; outline-offset: 2px }
          .act { padding: .8rem 1.25rem; border-radius: 1rem; background: #c8431f; color: #fff; font-weight: 600 }
          .act:disabled { background: #b9a79a; cursor: default }
          input, textarea { width: 100%; padding: .8rem 1rem; border: 1px solid #ede7dc; border-radius: 1rem; background: #fff; outline-offset: 0 }

          #enter { height: 100%; display: grid; place-items: center }
          #enter form { width: min(23rem, 100vw - 3rem); display: grid; gap: .75rem }
          #enter p { margin-bottom: .75rem; color: #3a4752 }
          #wrong { color: #a83216; font-weight: 600 }

          #desk { height: 100%; display: grid; grid-template-columns: minmax(17rem, 24rem) 1fr }
          #list { overflow: auto; padding: 2rem 1rem 2rem 2rem }
          #list h1 { margin: 0 0 1.25rem .75rem }
          .question { display: grid; grid-template-columns: 1fr auto; gap: 0 .75rem; width: 100%; padding: .8rem 1rem; margin-bottom: .25rem; border-radius: 1.1rem; background: none; text-align: start }
          .question:hover { background: #f1ece3 }
          .question[aria-current=true] { background: #fff; box-shadow: 0 .25rem 1rem #16232e14 }
          .question > * { overflow: hidden; white-space: nowrap; text-overflow: ellipsis }
          .question.waits b::before { content: ""; display: inline-block; width: .55rem; height: .55rem; margin-inline-end: .5rem; border-radius: 50%; background: #c8431f }
          .question:not(.waits) b { font-weight: 500; color: #3a4752 }
          .question span { grid-column: 1 / 3; color: #5b6873; font-size: .9rem }

          #talk { min-width: 0; height: 100dvh; display: grid; grid-template: auto 1fr auto / minmax(0, 1fr); background: #fff; border-radius: 1.5rem 0 0 1.5rem; box-shadow: 0 .6rem 2rem #16232e1f }
          #talk header { padding: 1.6rem 2rem 1rem; border-bottom: 1px solid #ede7dc; overflow-wrap: anywhere }
          #talk header a { color: #0e6f73 }
          #messages { overflow: auto; padding: 1.5rem 2rem; display: flex; flex-direction: column; gap: .3rem }
          .message { max-width: min(34rem, 85%); padding: .7rem 1rem; border-radius: 1.1rem; white-space: pre-wrap; overflow-wrap: anywhere }
          .asked { align-self: start; background: #f1ece3; border-end-start-radius: .35rem }
          .answer { align-self: end; background: #16232e; color: #fff; border-end-end-radius: .35rem }
          #messages small { margin: 0 .25rem .8rem }
          .answer + small { align-self: end }
          #answer { display: flex; gap: .75rem; align-items: end; padding: 1rem 2rem 1.5rem }
          #answer textarea { resize: none; max-height: 40dvh; background: #f6f2ea; field-sizing: content }
          #back { display: none; margin-bottom: .5rem; padding: .25rem 0; background: none; color: #0e6f73; font-weight: 600 }
          #none { place-self: center; max-width: 24rem; padding: 2rem; text-align: center; color: #5b6873 }
          #none h2 { color: #16232e }
          #lost { position: fixed; inset: auto 0 1rem; margin: auto; width: fit-content; padding: .6rem 1.1rem; border-radius: 2rem; background: #16232e; color: #fff }
          @media (max-width: 46rem) {
            #desk { display: block }
            #list { padding: 1.5rem .75rem }
            #list:has(.question) { height: 100% }
            #talk { position: fixed; inset: 0; border-radius: 0 }
            #talk header, #messages { padding-inline: 1.25rem }
            #answer { padding-inline: 1rem }
            #back { display: block }
            #none { margin: auto }
            #list:has(.question) + #none { display: none }
          }
        </style>

        <main id="enter" hidden>
          <form>
            <h1>Questions from visitors</h1>
            <p>The server printed a token when it started. It opens this page.</p>
            <input id="token" type="password" placeholder="Token" aria-label="Token" autocomplete="current-password" required>
            <div id="wrong" role="alert" hidden>This token doesn't fit. It stands behind the “#” in the server's first line.</div>
            <button class="act">Open</button>
          </form>
        </main>

        <div id="desk" hidden>
          <nav id="list"><h1>Questions</h1><div id="questions"></div></nav>
          <div id="none"><h2></h2><p></p></div>
          <main id="talk" hidden>
            <header><button id="back">All questions</button><h2 id="subject"></h2><small id="who"></small></header>
            <div id="messages" aria-live="polite"></div>
            <form id="answer"><textarea rows="1" placeholder="Write an answer" aria-label="Your answer" maxlength="10000" required></textarea><button class="act">Send</button></form>
          </main>
        </div>
        <div id="lost" role="status" hidden>The server doesn't answer. Trying again…</div>

        <script>
          const $ = id => document.getElementById(id), make = (tag, text, name = "") => Object.assign(document.createElement(tag), { textContent: text, className: name, dir: "auto" });
          const drafts = new Map();
          let token = location.hash.slice(1) || sessionStorage.token || "", questions = [], chosen = null, seen = "";
          if (location.hash) history.replaceState(null, "", location.pathname);

          const call = (options = {}) => fetch("desk/messages", { ...options, headers: { Authorization: "Bearer " + token, "Content-Type": "application/json" } });
          const when = moment => {
            const day = new Date(moment), isToday = day.toDateString() === new Date().toDateString();
            return day.toLocaleString([], isToday ? { timeStyle: "short" } : { dateStyle: "medium", timeStyle: "short" });
          };

          // What is there already stays, with what somebody reads or marks in it.
          function fill(place, wanted) {
            const there = [...place.childNodes];
            let same = 0;
            while (there[same]?.isEqualNode(wanted[same])) same++;
            there.slice(same).forEach(node => node.remove());
            place.append(...wanted.slice(same));
          }

          const showEnd = () => $("messages").scrollTop = $("messages").scrollHeight;

          async function load() {
            let answer;
            try { answer = await call(); } catch { $("lost").hidden = false; return; }
            $("lost").hidden = answer.ok || answer.status === 401;
            if (answer.status === 401) return ask();
            if (!answer.ok) return;
            sessionStorage.token = token;
            const text = await answer.text();
            $("enter").hidden = true;
            $("desk").hidden = false;
            if (text === seen) return;
            const isFirst = !seen;
            seen = text;
            const found = new Map();
            for (const message of JSON.parse(text)) found.has(message.question) ? found.get(message.question).push(message) : found.set(message.question, [message]);
            const waits = messages => !messages.at(-1).isAnswer;
            questions = [...found.values()].sort((a, b) => waits(b) - waits(a) || b.at(-1).moment.localeCompare(a.at(-1).moment));
            if (isFirst && questions.length && matchMedia("(min-width: 46rem)").matches) chosen = questions[0][0].question;
            show();
          }

          function ask() {
            $("wrong").hidden = !token;
            token = "";
            delete sessionStorage.token;
            $("desk").hidden = true;
            $("enter").hidden = false;
            $("token").focus();
          }

          function show() {
            const waiting = questions.filter(messages => !messages.at(-1).isAnswer).length;
            document.title = waiting ? `(${waiting}) Questions` : "Questions";
            $("questions").replaceChildren(...questions.map(messages => {
              const [first] = messages, last = messages.at(-1), entry = make("button", "", "question" + (last.isAnswer ? "" : " waits"));
              entry.append(make("b", first.name || first.email || "A visitor"), make("small", when(last.moment)), make("span", last.text));
              entry.setAttribute("aria-current", first.question === chosen);
              entry.onclick = () => choose(first.question);
              return entry;
            }));
            const messages = questions.find(([first]) => first.question === chosen);
            $("talk").hidden = !messages;
            $("none").hidden = !!messages;
            $("none").firstChild.textContent = questions.length ? "Choose a question" : "Nobody has asked yet";
            $("none").lastChild.textContent = questions.length ? "Those with a dot wait for an answer." : "What visitors ask in the guide's settings, under “Help and contact”, comes here by itself.";
            if (!messages) return;
            const [first] = messages;
            const who = [new Text(first.name && first.name !== first.email ? first.name + " · " : "")];
            if (first.email) {
              const mail = make("a", first.email);
              mail.href = `mailto:${encodeURIComponent(first.email)}?subject=${encodeURIComponent("Re: " + first.subject)}`;
              who.push(mail);
            }
            fill($("subject"), [new Text(first.subject)]);
            fill($("who"), who);
            // Whoever reads further up isn't taken away from there.
            const talk = $("messages"), isAtEnd = talk.scrollHeight - talk.scrollTop < 1.5 * talk.clientHeight;
            fill(talk, messages.flatMap(message => [make("div", message.text, "message " + (message.isAnswer ? "answer" : "asked")), make("small", when(message.moment))]));
            if (isAtEnd) showEnd();
          }

          const field = $("answer").querySelector("textarea"), send = $("answer").querySelector("button");

          function choose(question) {
            drafts.set(chosen, field.value);
            chosen = question;
            field.value = drafts.get(question) ?? "";
            show();
            showEnd();
            if (question !== null && matchMedia("(hover: hover)").matches) field.focus();
          }

          $("enter").onsubmit = event => { event.preventDefault(); token = $("token").value.trim(); load(); };
          $("back").onclick = () => choose(null);
          $("answer").onsubmit = async event => {
            event.preventDefault();
            const question = chosen, text = field.value;
            if (!text.trim()) return;
            send.disabled = true;
            try {
              const answer = await call({ method: "POST", body: JSON.stringify({ question, text }) });
              $("lost").hidden = answer.ok;
              if (answer.ok) { drafts.delete(question); if (chosen === question) { field.value = ""; showEnd(); } }
            } catch { $("lost").hidden = false; }
            send.disabled = false;
            load();
          };
          field.onkeydown = event => { if (event.key === "Enter" && (event.ctrlKey || event.metaKey)) { event.preventDefault(); $("answer").requestSubmit(); } };

          token ? load() : ask();
          setInterval(() => { if (token && $("enter").hidden) load(); }, 3000);
        </script>
        </html>
        """;
}
