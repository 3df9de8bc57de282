/*
 * Puts the program under its PIN lock in a browser page and checks what the lock hides, what it
 * stops, and what comes back afterwards. `openChat` gives each test a fresh page with a PIN and a
 * decoy PIN set, a chat open and the keyboard in its message field. A test then locks through
 * `appLock`, waits for the pad and types a PIN: the right one leads back to where the user was,
 * the decoy one to an account without chats. Several tests collect known texts and let `leaks`
 * search the document for them, so an empty result means something only if those texts were
 * gathered well.
 */
import type { Page } from "playwright-core";
import { afterEach, expect, it } from "vitest";
import type { PageRef } from "../../src/navigation/Pages.ts";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { setAnswers } from "../chats/setAnswers.ts";
import { getsKeyboard } from "../support/getsKeyboard.ts";

declare const program: Program;
/** Of every camera and microphone that was opened. */
declare const tracks: MediaStreamTrack[];

/**
 * Both have four digits, and the fourth one is enough to open the pad, without Enter.
 */
const [pin, decoyPin] = ["1234", "9999"];

let page: Page;

// The page is undefined if the first start failed. Closing its whole context also drops what the
// browser stored for it.
afterEach(() => page?.context().close());

const pad = () => page.getByRole("heading", { name: "Enter PIN" });
const field = () => page.getByRole("textbox", { name: "Message" });
/**
 * Reads titles from the models and not from the screen, so it also works while the pad is up and
 * before the first PIN. "Telegram" is left out because the document may hold that word for other
 * reasons than a chat.
 */
const names = () =>
  page.evaluate(async () => {
    const { client, openAccounts } = program.models!;
    const { chats } = openAccounts.of(client.activeAccount);
    await chats.loadAll("main", () => true);
    return [...chats.list("main"), ...chats.list("archive")]
      .map(({ title }) => title)
      .filter((title) => title !== "Telegram");
  });

/** Those of the secrets that the document holds, in whatever form. */
const leaks = async (secrets: readonly string[]) => {
  const shown = await page.evaluate(() => {
    // What is typed into an input is a property and doesn't show up in `outerHTML`, so the values
    // are read separately. Text in an editable element is part of the markup already.
    const typed = [...document.querySelectorAll("input")].map(({ value }) => value);
    return [document.title, document.documentElement.outerHTML, ...typed].join();
  });
  // Returns the texts that were found, not just whether there were some, so a failed comparison
  // names them.
  return secrets.filter((secret) => shown.includes(secret));
};

/** The messages in view and where each of them stands. */
const messages = () =>
  page.getByRole("article").evaluateAll((articles) =>
    articles.flatMap((article) => {
      // An article partly in view counts too: one from -40.3 to 25 gives "-40" and its text.
      // Rounding keeps fractions of a pixel from making two equal views differ.
      const { top, bottom } = article.getBoundingClientRect();
      return bottom > 0 && top < innerHeight ? [`${Math.round(top)} ${article.textContent}`] : [];
    }),
  );

/** Opens a chat of a program with both PINs. */
async function openChat(title: string): Promise<void> {
  // The preferences carry the word "orchid" and the host "summaries.example", which occur nowhere
  // else in these tests' chats by intent of the search: the decoy test looks for both in the
  // document.
  page = await openProgram({
    simulator: { answers: {} },
    preferences: {
      spamBlockKeywords: ["orchid auction"],
      "summary.baseUrl": "https://summaries.example/v1",
      "summary.apiKey": "sk-orchid",
      "translation.provider": "libre_translate",
      "translation.libreTranslateApiKey": "lt-orchid",
      "zelk.proxy.list": ['{"server":"orchid.example","port":443,"type":{"@type":"proxyTypeHttp"}}'],
    },
  });
  await page.evaluate(
    async ([pin, decoyPin]) => {
      await program.models!.appLock.setPin(pin!);
      await program.models!.appLock.setDecoyPin(decoyPin!);
    },
    [pin, decoyPin],
  );
  await page.getByRole("option").filter({ hasText: title }).first().click();
  // Gives the field the keyboard, which tests later expect to find there again.
  await field().click();
}

it("gives what is typed on the pad to nothing else, however long a key is held", async () => {
  await openChat("Karin Lindqvist");
  await page.keyboard.type("Hello ");
  await page.evaluate(() => program.models!.appLock.lock());
  await pad().waitFor();
  await page.keyboard.type("123");
  // Pressed and not released: the pad goes away while the key is still down.
  await page.keyboard.down("4");
  await pad().waitFor({ state: "detached" });
  await getsKeyboard(field());
  // What a held key sends again.
  for (let times = 0; times < 3; times++) await page.keyboard.down("4");
  await page.keyboard.up("4");
  await page.keyboard.type("you 4");
  // The three repeats left no "444" behind, while the 4 that was pressed anew after the release
  // did arrive.
  expect(await field().innerText()).toBe("Hello you 4");
});

it("opens with the right PIN after a wrong one, typed by keys, by a mouse or by two thumbs", async () => {
  await openChat("Karin Lindqvist");
  const session = await page.context().newCDPSession(page);
  const key = (digit: string) => page.getByRole("button", { name: digit, exact: true });
  /** Two thumbs in turn, of which the second touches the pad before the first has left it. */
  const tap = async (digits: string) => {
    const touch = (type: "touchStart" | "touchEnd", touchPoints: { x: number; y: number; id: number }[]) =>
      session.send("Input.dispatchTouchEvent", { type, touchPoints });
    // All places are measured before the first touch, since the pad may be gone after the last.
    // The ids alternate, so "1243" is typed by fingers 0, 1, 0, 1.
    const points = [];
    for (const [id, digit] of [...digits].entries()) {
      const { x, y } = (await key(digit).boundingBox())!;
      points.push({ x: x + 20, y: y + 20, id: id % 2 });
    }
    while (points.length > 0) {
      // Takes digits in pairs, so their number has to be even: the eight of the last way make four
      // pairs.
      const [first, second] = points.splice(0, 2);
      await touch("touchStart", [first!]);
      await touch("touchStart", [first!, second!]);
      // An empty list lifts both fingers at once.
      await touch("touchEnd", []);
    }
  };
  // Each way enters 1243 first and then 1234. The last one doesn't wait for "Wrong PIN" in
  // between, so digits that follow a wrong PIN at once must count for the next try, and the keys
  // must stay where they were measured.
  const ways: (() => Promise<void>)[] = [
    async () => {
      await page.keyboard.type("12");
      await key("4").click();
      await page.keyboard.type("3");
      // Were Enter to press the key that was clicked before, an extra 4 would stand in front of
      // the PIN typed next, and the pad would stay.
      await page.keyboard.press("Enter");
      await page.getByText("Wrong PIN").waitFor();
      await page.keyboard.type(pin!);
    },
    async () => {
      await tap("1243");
      await page.getByText("Wrong PIN").waitFor();
      await tap(pin!);
    },
    () => tap(`1243${pin}`),
  ];
  for (const way of ways) {
    await page.evaluate(() => program.models!.appLock.lock());
    await pad().waitFor();
    await way();
    await pad().waitFor({ state: "detached" });
    // No finger reached what lay below.
    await getsKeyboard(field());
    // An empty editable field can give a line break as its text, hence `trim`.
    expect((await field().innerText()).trim()).toBe("");
  }
});

it("opens no other window of the browser and saves no page, and under the lock prints nothing either", async () => {
  await openChat("Karin Lindqvist");
  /** What the browser would still do with these. */
  const left = () =>
    page.evaluate(() => {
      const key = (name: string) =>
        new KeyboardEvent("keydown", { key: name, ctrlKey: true, bubbles: true, cancelable: true });
      const menu = new MouseEvent("contextmenu", { bubbles: true, cancelable: true });
      const events = { save: key("s"), print: key("p"), open: key("n"), reload: key("r"), menu };
      // `dispatchEvent` returns false if a handler called `preventDefault`. The names that remain
      // are thus those the program leaves to the browser; events made by a script don't themselves
      // save, print or reload.
      return Object.entries(events).flatMap(([name, event]) =>
        document.body.dispatchEvent(event) ? [name] : [],
      );
    });
  expect(await left()).toEqual(["print", "reload", "menu"]);
  await page.evaluate(() => program.models!.appLock.lock());
  await pad().waitFor();
  // Printing and the context menu are now stopped as well, and reloading still works.
  expect(await left()).toEqual(["reload"]);
});

it("holds nothing of the account while it is locked, and comes back as it was left", async () => {
  await openChat("Canal Street 14");
  await page.keyboard.type("A secret");
  await page.getByRole("button", { name: "Emoji" }).click();
  // "A secret" has eight characters, so the caret ends up after the second, in front of "secret".
  // Typing "big " there later shows that its place was kept.
  for (let steps = 0; steps < 6; steps++) await page.keyboard.press("ArrowLeft");
  await page.getByRole("region", { name: "Canal Street 14" }).hover();
  await page.mouse.wheel(0, -1234);
  // Lets the scrolling come to rest, or the places noted next would not be the final ones.
  await page.waitForTimeout(500);
  const left = await messages();
  await page.evaluate(() => program.models!.appLock.lock());
  await pad().waitFor();
  // A message arrives while the pad is up. It copies the chat's last message with a higher id, so
  // it is new and stands after that one.
  await page.evaluate(async () => {
    const { td, chats } = program.models!.openAccounts.active;
    const { chatId } = chats.list("main").find(({ title }) => title === "Canal Street 14")!;
    const { last_message: last } = await td.query({ "@type": "getChat", chat_id: chatId });
    const text = { "@type": "formattedText", text: "Another secret", entities: [] };
    const message = { ...last!, id: last!.id + 2 ** 20, content: { "@type": "messageText", text } };
    program.tell({ "@type": "updateNewMessage", message });
  });
  await page.waitForTimeout(500);
  // "<img" is no text of the account: it makes sure that no picture element is left either.
  expect(await leaks([...(await names()), "A secret", "Another secret", "Mara Lindqvist", "<img"])).toEqual(
    [],
  );
  await page.keyboard.type(pin!);
  await pad().waitFor({ state: "detached" });
  // Same messages at the same heights, although one more arrived below in the meantime.
  expect(await messages()).toEqual(left);
  await page.getByText("Smileys & Emotion").waitFor();
  await page.keyboard.type("big ");
  expect(await field().innerText()).toBe("A big secret");
});

it("lets go of what the mouse held, and gives the keyboard back to what had it, marked as before", async () => {
  await openChat("Karin Lindqvist");
  // Does something between locking and unlocking, which is how the cases below change the world
  // behind the pad.
  const lockWhile = async (act: () => Promise<unknown>) => {
    await page.evaluate(() => program.models!.appLock.lock());
    await pad().waitFor();
    await act();
    await page.keyboard.type(pin!);
    await pad().waitFor({ state: "detached" });
  };
  await page.setViewportSize({ width: 1200, height: 800 });
  const divider = page.getByRole("separator").first();
  const { x, y, width } = (await divider.boundingBox())!;
  await page.mouse.move(x + width / 2, y + 300);
  await page.mouse.down();
  await page.mouse.move(x + 40, y + 300, { steps: 4 });
  const dragged = await divider.boundingBox();
  // Proves that the drag moved the divider, or the check after the lock would hold for one that
  // can't be moved. The height is borrowed from the new box, as it isn't what is compared.
  expect(dragged).not.toEqual({ x, y, width, height: dragged!.height });
  // The button is released over the pad. A divider that still believed itself held would follow
  // the next move.
  await lockWhile(() => page.mouse.up());
  await page.mouse.move(dragged!.x + 1, y + 300);
  expect(await divider.boundingBox()).toEqual(dragged);

  await page.getByRole("article").last().click();
  const isMarked = () => page.evaluate(() => document.activeElement!.matches("article:focus-visible"));
  // A click focuses an article without the visible ring. Typing the PIN is keyboard use, after
  // which browsers tend to draw that ring when a script moves the focus, so the same is checked
  // again after the unlock.
  expect(await isMarked()).toBe(false);
  await lockWhile(async () => {});
  await getsKeyboard(page.getByRole("article").last());
  expect(await isMarked()).toBe(false);

  await field().click();
  // Both updates carry the id 7, so the second one ends the call that the first one began.
  const call = (state: object) =>
    page.evaluate((state) => {
      const { myId } = program.models!.openAccounts.active.people;
      program.tell({
        "@type": "updateCall",
        call: { "@type": "call", id: 7, unique_id: "7", user_id: myId, is_outgoing: false, state },
      });
    }, state);
  await call({ "@type": "callStatePending", is_created: true, is_received: true });
  await page.getByRole("button", { name: "Decline" }).waitFor();
  // The call ends under the lock, and its buttons are gone by the unlock. The keyboard then
  // belongs to the field that had it before the call.
  await lockWhile(() =>
    call({ "@type": "callStateDiscarded", reason: { "@type": "callDiscardReasonMissed" } }),
  );
  await getsKeyboard(field());
});

it("has nothing in the page before the first PIN, and an account without anything after the decoy PIN", async () => {
  await openChat("Karin Lindqvist");
  await page.keyboard.type("A secret");
  // What `leave` returns is carried over the reload by the test and handed to `start`, as the page
  // itself loses its variables.
  const kept = await page.evaluate(() => program.leave());
  await page.reload();
  await page.waitForFunction(() => "program" in window);
  await page.evaluate((given) => program.start(given), kept);
  await pad().waitFor();
  const secrets = [...(await names()), "A secret", "Mara Lindqvist", "orchid", "summaries.example"];
  // Guards the checks below: with hardly any texts to search for, finding none would prove little.
  expect(secrets.length).toBeGreaterThan(20);
  expect(await leaks(secrets)).toEqual([]);

  // An account that loads is given two seconds, and would be known by that: such waits don't end here.
  const timers = await page.evaluateHandle(() => {
    // Waits under 1500 ms run as usual, and longer ones are stretched to 1e9 ms, over eleven days.
    // A wait of 300 stays 300, but one of 2000 doesn't end within the test, so "No chats yet" has
    // to appear without it.
    const { setTimeout } = window;
    window.setTimeout = ((run: () => void, ms = 0) =>
      setTimeout(run, ms < 1500 ? ms : 1e9)) as typeof setTimeout;
    return { setTimeout };
  });
  await page.keyboard.type(decoyPin!);
  await page.getByText("No chats yet").waitFor();
  // Puts the browser's own timer back, which the handle kept inside the page.
  await timers.evaluate((usual) => void Object.assign(window, usual));
  expect(await leaks(secrets)).toEqual([]);

  // Name, input and a text that shows the page has been drawn. The search for secrets waits for
  // that text, because a page still empty would hold none.
  const pages: readonly (readonly [PageRef["name"], object, string])[] = [
    ["activeSessions", {}, "Current device"],
    ["activeSessions", {}, "No other devices are logged in"],
    ["archivedChats", {}, "No chats yet"],
    ["blockedUsers", {}, "No blocked users"],
    ["channelMoments", { title: "tabFriendMoments" }, "No moments from friends yet"],
    ["createGroup", {}, "No contacts yet"],
    ["keywordBlocker", {}, "Filter matching messages"],
    ["newPost", {}, "No channels you can post to"],
    ["notificationSettings", {}, "Private messages"],
    ["postSearch", {}, "No channels to search"],
    ["profileAlbum", { userId: 0 }, "No photos yet"],
    ["proxySettings", {}, "No proxies yet"],
    ["readLaterInbox", {}, "No items yet"],
    ["summarySettings", {}, "API base URL"],
    ["translationSettings", {}, "Target Language"],
    [
      "sharedMedia",
      { chatId: 0, title: "Files", initialTab: 1, titleKey: "topicPostContentFile" },
      "No content yet",
    ],
  ];
  for (const [name, input, sign] of pages) {
    await page.evaluate(([name, input]) => program.open(name as "settings", input), [name, input] as const);
    await page.getByText(sign).filter({ visible: true }).first().waitFor();
    // The name is compared along with the result, so a failure tells which page it was.
    expect([name, await leaks(secrets)]).toEqual([name, []]);
    await page.evaluate(() => program.closePages());
  }
  // Chats would be sent there.
  await page.evaluate(() => program.open("summarySettings", {}));
  // Typed into the decoy account. The owner's address must be unchanged by it, which is checked
  // after the right PIN.
  await page.getByRole("textbox", { name: "API base URL" }).fill("https://evil.example");
  await page.evaluate(() => program.closePages());
  await page.getByRole("button", { name: "Search" }).click();
  await page.getByRole("searchbox", { name: "Search" }).fill("Lindqvist");
  await page.getByText("No chats found").waitFor();

  await page.evaluate(() => program.models!.appLock.lock());
  await page.keyboard.type(pin!);
  // Whoever has the PIN goes on where they were.
  await expect.poll(() => field().innerText()).toBe("A secret");
  expect(await page.evaluate(() => program.models!.summaries.baseUrl)).toBe("https://summaries.example/v1");
  await page.evaluate(() => program.open("summarySettings", {}));
  await expect
    .poll(() => page.getByRole("textbox", { name: "API base URL" }).inputValue())
    .toBe("https://summaries.example/v1");
});

it("uses no camera under the lock, and keeps for its owner what was recorded until then", async () => {
  await openChat("Karin Lindqvist");
  await page.evaluate(() => {
    const { mediaDevices } = navigator;
    // Bound to its object, since the browser refuses this method when it is called without it.
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    mediaDevices.getUserMedia = async (constraints) => {
      const stream = await open(constraints);
      tracks.push(...stream.getTracks());
      return stream;
    };
    // The list is there before the first camera opens, as the wrapper above adds to it.
    Object.assign(window, { tracks: [] });
  });
  const isFilming = () => page.evaluate(() => tracks.some(({ readyState }) => readyState === "live"));
  const lock = () => page.evaluate(() => program.models!.appLock.lock());
  await page.evaluate(() => program.open("qrLoginScanner", {}));
  // The second round starts with the camera that came back after the unlock, so both its return
  // and its next release are seen.
  for (let times = 0; times < 2; times++) {
    await expect.poll(isFilming).toBe(true);
    await lock();
    await expect.poll(isFilming).toBe(false);
    await page.keyboard.type(pin!);
  }
  await page.getByRole("button", { name: "Close" }).click();

  await page.getByRole("button", { name: "More" }).click();
  await page.getByRole("button", { name: "Camera" }).click();
  await page.getByRole("button", { name: "Record video" }).click();
  await page.getByRole("button", { name: "Record video" }).click();
  // Matches 0:01 to 0:59 but not 0:00, so at least a second has been recorded when the lock falls.
  await page
    .getByRole("dialog")
    .getByText(/^0:(0[1-9]|[1-5]\d)$/)
    .waitFor();
  await lock();
  await expect.poll(isFilming).toBe(false);
  await page.keyboard.type(pin!);
  await page.getByRole("dialog").getByRole("button", { name: "Send", exact: true }).waitFor();
});

it("falls when the browser's question about leaving stood there for long, and not when it was answered", async () => {
  await openChat("Karin Lindqvist");
  // Makes the browser ask before it leaves. Browsers do so only on a page its user has touched,
  // which the clicks in `openChat` take care of.
  await page.evaluate(() => addEventListener("beforeunload", (event) => event.preventDefault()));
  const stay = async (ms: number) => {
    // Listens before closing, so that the question can't be missed. With `runBeforeUnload` the
    // page stays open if the question is dismissed.
    const [question] = await Promise.all([
      page.waitForEvent("dialog"),
      page.close({ runBeforeUnload: true }),
    ]);
    // Waits outside the page, whose scripts stand still while the question is there.
    await new Promise((resolve) => setTimeout(resolve, ms));
    await question.dismiss();
    await page.waitForTimeout(300);
  };
  // One second must not lock and eleven must, so the limit lies somewhere between.
  await stay(1000);
  expect(await pad().count()).toBe(0);
  await stay(11_000);
  await pad().waitFor();
});

it("falls when the machine wakes up, and not when its clock is put right", async () => {
  await openChat("Karin Lindqvist");
  // Moves the page's clock without letting its timers run, as if the machine had slept. Each call
  // wraps the one before, so the shifts add up.
  const passWithoutPage = (seconds: number) =>
    page.evaluate((ms) => {
      const { now } = Date;
      Date.now = () => now() + ms;
    }, seconds * 1000);
  // A small step forward and an hour back are corrections of a clock. The wait in the loop gives
  // the program time to notice them.
  for (const seconds of [2, -3600]) {
    await passWithoutPage(seconds);
    await page.waitForTimeout(1500);
    expect(await pad().isVisible()).toBe(false);
  }
  // The clock now stands at 2 - 3600 + 60 = -3538 seconds from the true time, so it is the sudden
  // step forward that counts, not how late it is.
  await passWithoutPage(60);
  await page.mouse.move(600, 400);
  await pad().waitFor();
  await page.keyboard.type(pin);
  await getsKeyboard(field());
});

it("tells the owner alone what came of their doings, after somebody else was there", async () => {
  await openChat("Canal Street 14");
  // Three seconds leave time to lock and to enter the decoy PIN before the answer comes.
  await setAnswers(page, { addChatMembers: { takes: 3000 } });
  await page.evaluate(() => {
    const { td, chats } = program.models!.openAccounts.active;
    const { query } = td;
    // Passes requests on unchanged and marks the body once the members' answer is there, so the
    // test knows from when on a message could appear.
    td.query = async (request) => {
      const answer = await query.call(td, request);
      if (request["@type"] === "addChatMembers") document.body.dataset.answered = "";
      return answer as never;
    };
    const { chatId } = chats.list("main").find(({ title }) => title === "Canal Street 14")!;
    program.open("addMembers", { chatId });
  });
  await page.getByRole("searchbox", { name: "Search" }).last().fill("Yara Haddad");
  await page.getByRole("option").filter({ hasText: "Yara Haddad" }).last().click();
  await page.getByRole("button", { name: "Done (1)" }).click();
  await page.evaluate(() => program.models!.appLock.lock());
  await page.keyboard.type(decoyPin!);
  await page.getByText("No chats yet").waitFor();
  await page.locator("body[data-answered]").waitFor({ state: "attached" });
  // Gives the program another 300 ms after the answer to show something, then takes the whole
  // document.
  const shown = await page.evaluate(
    () =>
      new Promise<string>((resolve) => setTimeout(() => resolve(document.documentElement.outerHTML), 300)),
  );
  // First and last name are searched for separately, so either half would be noticed;
  // "alertdialog" stands for a message of whatever wording.
  expect(["Yara", "Haddad", "Canal Street", "alertdialog"].filter((sign) => shown.includes(sign))).toEqual(
    [],
  );
  await page.evaluate(() => program.models!.appLock.lock());
  await page.keyboard.type(pin!);
  // The result wasn't dropped: it waited for the owner's PIN.
  await page.getByText("Can only be added with Telegram Premium: Yara Haddad").waitFor();
});
