/*
 * Gives a random walk through the chat program its repertoire: a table of weighted actions, and
 * the functions that carry them out with mouse and keyboard on a Playwright page. An action gets
 * the walker and a spot on the screen, and looks for further buttons itself, giving up quietly
 * when they don't come. Choices fall by `walker.pick` and `walker.random`. Changes to messages are
 * reported to `walker.words`, usually just before the click or key that makes them, because the
 * text can't be read afterwards. Some actions also check an outcome themselves and report a loss
 * with `walker.fault`.
 */
import type { Program } from "../chats/programPage.tsx";
import { chatAround, messageOf, type Spot, selectedMessages } from "./inPage.ts";
import { forms, useForm } from "./useForm.ts";
import type { Walker } from "./Walker.ts";

/**
 * These three live in the page, not in the test process. They may be used only inside functions
 * given to `page.evaluate`; elsewhere they would compile and then throw a ReferenceError.
 */
declare const program: Program;
declare const lastTarget: string | null;
declare const notices: Notification[];

interface Action {
  readonly name: string;
  /** What it needs on the screen: a selector. Without one it can always be done. */
  readonly on?: string;
  /** Leaves out what says this. */
  readonly not?: RegExp;
  /** Leaves out what says anything else. */
  readonly only?: RegExp;
  /** How many times as likely it is as the others. */
  readonly often?: number;
  readonly act: (walker: Walker, spot: Spot) => Promise<void>;
}

/**
 * `turnScreen` tells the two sizes apart by width alone, so the widths have to differ.
 */
export const phone = { width: 360, height: 800 };
export const tablet = { width: 1280, height: 800 };

export const pin = "2580";

export const field = '[contenteditable="true"]';
export const chat = '[role="option"]';
/**
 * `waitFor` compares its selector with this very string to grant a longer wait. The same menu
 * asked for with another spelling gets only the short one.
 */
const menuItem = "[role=menu] button";
/**
 * What ends a walk, says something once more, or makes the program speak or hide so that the walker is lost. The simulated
 * Telegram forgets secret chats with the page, and they bear the name of another one.
 */
const tooMuch =
  /Log out|Leave|Clear chat history|Secret chat|Remove account|Group name|\+1$|language|Restore|Decoy/i;

/** What a message's menu offers that changes where its words are. */
const moving = /^(Delete|Edit|Forward|Save to Saved Messages)$/;
/**
 * Only weighs the choice in `useMessage`. Reply is in here but not in `moving`, because it leaves
 * the words of the answered message where they are.
 */
const usual = /^(Delete|Edit|Forward|Save to Saved Messages|Reply)$/;

/**
 * A tap that first does the bookkeeping for a message's words. Choices from a message's menu or
 * the toolbar have to go through here and not straight to `walker.tap`, or `walker.words` would
 * not learn of the change. Any other text goes directly to the tap at the end.
 */
async function tap(walker: Walker, spot: Spot): Promise<void> {
  if (moving.test(spot.text)) {
    // Selected messages come first; only when there are none is the message looked up by the
    // position of the spot.
    const selected = await walker.page.evaluate(selectedMessages);
    // Nobody deletes what they can't see; and the walker wouldn't know its words.
    if (selected?.isWhole === false) return;
    // The menu may be there long after it was asked for, and the messages moved before the click.
    const message = selected?.text ?? (await walker.page.evaluate(messageOf, [spot.x, spot.y] as const));
    if (spot.text === "Delete") {
      // A whole chat is too much.
      if (message === null) return;
      // Told before the tap, while the text is still known.
      walker.words.deleted(message);
    } else if (spot.text === "Forward") return forward(walker, spot, message ?? "");
    else walker.words.repeated(message ?? "");
  }
  // Not reached for "Forward": `forward` taps the button itself, after its own preparation.
  await walker.tap(spot);
}

/** Sends a message to another chat, or thinks better of it. */
async function forward(walker: Walker, button: Spot, message: string): Promise<void> {
  const { page, words } = walker;
  // Cleared before the tap, so that the target of an earlier forwarding isn't taken for the one of
  // this.
  await page.evaluate(() => Object.assign(window, { lastTarget: null }));
  await walker.tap(button);
  const [title] = await waitFor(walker, "h1", /^Forward to$/);
  // No target was reached, so the words count as repeated and not as forwarded to a chat.
  if (!title) return words.repeated(message);
  if (walker.random() < 0.3) await walker.tap(walker.pick(await walker.find("[role=checkbox]")));
  if (walker.random() < 0.2) await walker.disturb();
  // Looked for only after the possible disturbance, which can change what is on the screen and
  // where.
  const targets = await walker.find(chat);
  if (targets.length > 0) await walker.tap(walker.pick(targets));
  const target = await page.evaluate(() => lastTarget);
  // What opens late is used later.
  if (target === null) return words.repeated(message);
  // A timeout rejects, and here it is an answer like any other: the message went out but no
  // confirmation was seen within 1.5 seconds. That is passed on as `isTold` and doesn't end the
  // walk.
  const isTold = await page
    .getByText(/^Forwarded (to|\d+ messages?)\b/)
    .waitFor({ timeout: 1500 })
    .then(
      () => true,
      () => false,
    );
  walker.note(`  to ${target}${isTold ? "" : ", and hears nothing"}`);
  words.forwarded(message, target, isTold);
}

/**
 * What a person does. Buttons are tapped and forms filled in already (a new form's title joins `forms`). A new page joins
 * with what else can be done there: `tap`, `go` through several buttons, `write`, or a function of its own. Texts that it
 * writes in another way are told to `walker.words`, which finds them again.
 */
export const actions: readonly Action[] = [
  { name: "opens", on: chat, often: 10, act: tap },
  { name: "comes back to write", on: `html:not(:has(${field}))`, often: 12, act: comeBack },
  { name: "taps", on: "button, [role=checkbox], a", not: tooMuch, often: 5, act: tap },
  { name: "changes the tab", on: "nav button", act: tap },
  { name: "writes", on: field, often: 20, act: write },
  { name: "sends by key", on: field, often: 8, act: send },
  { name: "sends", on: 'button[aria-label="Send"]', often: 8, act: tap },
  { name: "schedules", on: '[aria-label="Schedule message"]', often: 8, act: schedule },
  { name: "empties the field", on: field, act: emptyField },
  { name: "opens the menu of", on: "[data-bubble-row] [class*=content]", often: 3, act: useMessage },
  { name: "opens the menu of its own", on: "[class*=outgoing] [class*=content]", often: 8, act: useMessage },
  { name: "edits the caption of", on: "[class*=outgoing] [class*=content] img", often: 6, act: editCaption },
  { name: "selects", on: 'article [role="checkbox"]', often: 5, act: tap },
  { name: "does with what is selected", on: '[role="toolbar"] button', often: 8, act: tap },
  { name: "opens the chat's menu", on: chat, act: useChatMenu },
  { name: "opens a panel", on: "[class*=iconCell] button", often: 6, act: tap },
  { name: "takes from the panel", on: "[class*=panel] [data-cell]", often: 4, act: tap },
  { name: "chooses", on: "[class*=functions] button", often: 10, act: tap },
  { name: "has something else to send", on: '[aria-label="More"]', often: 20, act: sendSomethingElse },
  { name: "makes a group", on: '[aria-label="Add friend/group"]', often: 3, act: makeGroup },
  { name: "speaks", on: '[class*=iconCell] [aria-label^="Voice"]', often: 12, act: openAndSpeak },
  {
    name: "goes on with what was spoken",
    on: '[aria-label="Unsent voice message"] button',
    often: 6,
    act: tap,
  },
  { name: "films", on: '[aria-label="Camera"]', often: 6, act: film },
  { name: "drops files", on: "[data-bubble-row]", often: 4, act: dropFiles },
  { name: "ends the long post", on: "[data-modal] header button", often: 4, act: tap },
  { name: "uses the form", on: "h1", only: forms, often: 20, act: useForm },
  { name: "edits the picture", on: "[data-modal] button", only: /^Edit$/, often: 15, act: editPicture },
  { name: "draws on the picture", on: "h1", only: /^Edit Image$/, often: 40, act: draw },
  { name: "opens the info of the chat", on: 'header [aria-label="Chat Info"]', often: 4, act: tap },
  { name: "switches", on: "[role=switch]", not: tooMuch, often: 4, act: tap },
  { name: "opens the settings", on: 'header button[class*="avatar"]', often: 3, act: openSettings },
  { name: "goes through the settings", on: "[class*=card] > button", not: tooMuch, often: 6, act: tap },
  { name: "chooses a PIN", on: "h2", only: /^(Set|Confirm) PIN$/, often: 50, act: choosePin },
  { name: "goes to the forum", on: chat, only: /Community Garden/, often: 4, act: tap },
  { name: "looks at the topics", on: "button", only: /^(Topics|All topics)/, often: 12, act: tap },
  {
    name: "reads the topic",
    on: "[role=option], [role=tab]",
    only: /^(Tools|General|Bees|Harvest)/,
    often: 8,
    act: tap,
  },
  { name: "posts", on: "button", only: /^(Write a post|Be kind)/, often: 12, act: post },
  { name: "edits the bio", on: "button", only: /^Bio/, often: 4, act: editBio },
  { name: "reads the news", on: "nav button", only: /^Moments/, often: 5, act: go("Friends' Moments") },
  { name: "likes", on: "article button[aria-pressed]", often: 4, act: tap },
  { name: "opens the comments", on: "article button", only: /^[1-9]\d* comments?\b/, often: 40, act: tap },
  { name: "begins a post", on: '[aria-label="New post"]', often: 10, act: tap },
  { name: "comments", on: "textarea", only: /^(Comment|Reply to)/, often: 40, act: comment },
  { name: "loads the page anew", act: (walker) => walker.reload() },
  { name: "loses the library", act: (walker) => walker.reload({ isCrash: true }) },
  { name: "searches in", on: "input", often: 2, act: search },
  { name: "switches the account", on: 'header button[class*="avatar"]', often: 3, act: switchAccount },
  { name: "writes and switches the account", on: field, often: 2, act: switchWhileWriting },
  { name: "follows a notification", often: 2, act: followNotice },
  { name: "scrolls", often: 2, act: scroll },
  { name: "goes back", often: 3, act: (walker) => walker.back() },
  { name: "goes back in the browser", act: goBackInBrowser },
  { name: "gets a message", often: 3, act: (walker) => walker.receive() },
  { name: "gets a call", act: getCall },
  { name: "turns the screen", act: turnScreen },
  { name: "looks away", act: lookAway },
  { name: "has a busy processor", act: beBusy },
];

/**
 * Adds one new word at the end of a field. The place is read before and after, and `walker.words`
 * gets both, as the program may change chat or text in between.
 */
async function write(walker: Walker, spot: Spot): Promise<void> {
  await walker.tap(spot);
  // The tap puts the cursor wherever it hits. From the end, the word can't split one that is
  // already there.
  await walker.page.keyboard.press("Control+End");
  const word = walker.words.next();
  const before = await walker.writingPlace();
  // Without a field to write in, the word just taken is dropped unreported.
  if (!before) return;
  // `insertText` brings the word in at once, without key events. The space keeps it apart from the
  // next one: two calls leave "one two ", not "onetwo".
  await walker.page.keyboard.insertText(`${word} `);
  const after = await walker.writingPlace();
  walker.note(`  ${word} in ${before.chat}${before.isEdit ? ", editing" : ""}`);
  walker.words.wrote(word, before, after);
}

/**
 * Does nothing outside a field, where Enter could press whatever button has the focus. The second
 * Enter, in 30% of cases, goes to whatever has the focus by then.
 */
async function send(walker: Walker): Promise<void> {
  if (!(await walker.writingPlace())) return;
  await walker.page.keyboard.press("Enter");
  if (walker.random() < 0.3) await walker.page.keyboard.press("Enter");
}

async function schedule(walker: Walker, clock: Spot): Promise<void> {
  await walker.tap(clock);
  if ((await waitFor(walker, "h2", /^Pick send time$/)).length === 0) return;
  if (walker.random() < 0.3) await walker.disturb();
  // "Schedule" stands twice to be picked in two of three cases.
  await press(walker, walker.pick(["Schedule", "Schedule", "Cancel"]));
}

async function emptyField(walker: Walker, spot: Spot): Promise<void> {
  await walker.tap(spot);
  const place = await walker.writingPlace();
  if (!place) return;
  // The text has to be read and reported before the keys, which leave nothing of it.
  walker.words.erased(place.text);
  await walker.page.keyboard.press("Control+A");
  await walker.page.keyboard.press("Delete");
}

async function useMessage(walker: Walker, message: Spot): Promise<void> {
  await walker.tap(message, "right");
  const all = await waitFor(walker, menuItem, /./);
  if (all.length === 0) return;
  const some = all.filter(({ text }) => usual.test(text));
  // Half the time only the usual entries take part, otherwise all do. With ten entries of which
  // two are usual, each usual one comes up with 0.5 × 1/2 + 0.5 × 1/10 = 30%, each other one with
  // 5%.
  const choice = walker.pick(some.length > 0 && walker.random() < 0.5 ? some : all);
  walker.note(`  ${choice.text}`);
  await tap(walker, choice);
  // Both lead to a field, and writing at once makes it likely that the edit or reply is really
  // used.
  if (/^(Edit|Reply)$/.test(choice.text)) await writeNow(walker);
}

/**
 * Like `useMessage`, but with Edit as the only choice. If the menu doesn't offer it, the menu is
 * left as it is for the next action.
 */
async function editCaption(walker: Walker, picture: Spot): Promise<void> {
  await walker.tap(picture, "right");
  const [edit] = await waitFor(walker, menuItem, /^Edit$/);
  if (!edit) return;
  await tap(walker, edit);
  await writeNow(walker);
}

/** In the field that what was just chosen leads to. */
async function writeNow(walker: Walker): Promise<void> {
  const [place] = await waitFor(walker, field, /.*/);
  if (!place) return;
  await write(walker, place);
  // In the other 30% the text stays in the field as a draft.
  if (walker.random() < 0.7) await send(walker);
}

async function editPicture(walker: Walker, edit: Spot): Promise<void> {
  await tap(walker, edit);
  if ((await waitFor(walker, "h1", /^Edit Image$/)).length > 0) await draw(walker);
}

/** With one of the tools, and then finishes it, gives it up or loses the page. */
async function draw(walker: Walker): Promise<void> {
  const { page } = walker;
  const [area] = await waitFor(walker, "[role=application]", /.*/);
  // `press` both chooses the tool and tells whether its button was there; without a tool no stroke
  // is tried.
  if (!area || !(await press(walker, walker.pick(["Brush", "Obscure"])))) return;
  // The stroke runs from 20 pixels up and left of the spot to 20 down and right of it, in three
  // moves, with the button held.
  await page.mouse.move(area.x - 20, area.y - 20);
  await page.mouse.down();
  await page.mouse.move(area.x + 20, area.y + 20, { steps: 3 });
  await page.mouse.up();
  // An enabled Undo button is the sign that there is a line. It is read before anything disturbs,
  // since only a line that was there can be lost.
  const isDrawn = () => page.locator('[aria-label="Undo"]:enabled').count();
  const hasDrawn = (await isDrawn()) > 0;
  if (walker.random() < 0.3) await walker.disturb();
  // Done in half the cases, Close and a reload in a quarter each. Only the reload is followed by a
  // check.
  const way = walker.pick(["Done", "Done", "Close", "reload"]);
  walker.note(`  ${hasDrawn ? "a line" : "nothing"}, then ${way}`);
  if (way !== "reload") {
    await press(walker, way);
    return;
  }
  // It is kept a moment after the line.
  await page.waitForTimeout(500);
  // Remembered to compare after the reload: if another chat is open then, a missing drawing proves
  // nothing.
  const header = await page.locator("header h1").allInnerTexts();
  await walker.reload({ isCrash: walker.random() < 0.5 });
  // Up to 100 rounds of 100 ms, so about ten seconds for the drawing to come back, and less as
  // soon as it does.
  for (let waits = 0; waits < 100 && (await isDrawn()) === 0; waits++) await page.waitForTimeout(100);
  const hasChat = (await page.locator("header h1").allInnerTexts()).some((title) => header.includes(title));
  if (hasDrawn && hasChat && (await isDrawn()) === 0) walker.fault("What was drawn on a picture is gone");
}

async function useChatMenu(walker: Walker, chat: Spot): Promise<void> {
  await walker.tap(chat, "right");
  // Matches anywhere in the text, so an entry like "Delete chat" is left out as well.
  const choices = (await walker.find("[role=menuitem]")).filter(({ text }) => !/Delete/.test(text));
  if (choices.length > 0) await walker.tap(walker.pick(choices));
}

/**
 * Location has a page and bookkeeping of its own. The others are handed to `useForm` if a title
 * known to `forms` appears; if none does within about a second, the action simply ends.
 */
async function sendSomethingElse(walker: Walker, more: Spot): Promise<void> {
  const ways = ["Poll", "Checklist", "Rich text", "File", "Image", "Sticker", "Voice", "Location"];
  const way = walker.pick(ways);
  await walker.tap(more);
  if (!(await press(walker, way))) return;
  if (way === "Location") return sendPlace(walker);
  const [title] = await waitFor(walker, "h1", forms);
  if (title) await useForm(walker, title);
}

async function sendPlace(walker: Walker): Promise<void> {
  const isOpen = async () => (await walker.find("h1")).some(({ text }) => text === "Location");
  // Read first, while the field is still at hand, so that the location is later reported for the
  // chat it was begun in.
  const place = await walker.page.evaluate(chatAround, field);
  if ((await waitFor(walker, "h1", /^Location$/)).length === 0) return;
  if (walker.random() < 0.3) await walker.disturb();
  const [send] = await waitFor(walker, "button:enabled", /^Send$/);
  // Asked again, because the disturbance or the wait for an enabled button may have outlived the
  // page, and the click would hit something else.
  if (!send || !(await isOpen())) return;
  // One click or two, but what is reported below is one location either way.
  await walker.page.mouse.click(send.x, send.y, { clickCount: walker.pick([1, 2]) });
  await walker.page.waitForTimeout(500);
  // Where messages cost something, the program asks first.
  const isAsked = (await walker.find("[role=alertdialog]")).length > 0;
  // Counts as sent only when the page has closed and no question is open. Otherwise `walker.words`
  // would expect a message that nobody sent.
  if (!isAsked && !(await isOpen())) walker.words.sentThings("Location", place);
}

async function makeGroup(walker: Walker, add: Spot): Promise<void> {
  await walker.tap(add);
  if (!(await press(walker, "Create group"))) return;
  // The last two options, or fewer if there aren't as many.
  for (const { x, y } of (await waitFor(walker, "[role=option]", /./)).slice(-2))
    await walker.page.mouse.click(x, y);
  // The brackets matter, since `press` puts the name into a pattern. Without them `^Next|Done\b`
  // would also find "Done" in the middle of a text.
  await press(walker, "(Next|Done)");
  const [title] = await waitFor(walker, "h1", forms);
  if (title) await useForm(walker, title);
}

/** Taps it, and then the buttons with these names, as far as they come. */
function go(...names: readonly string[]): Action["act"] {
  return async (walker, spot) => {
    await walker.tap(spot);
    for (const name of names) if (!(await press(walker, name))) return;
  };
}

/** False when there is no such button. */
async function press(walker: Walker, name: string): Promise<boolean> {
  // The name is the source of a pattern and matches whole words at the beginning: "Send" finds
  // "Send now" but not "Sender". Characters with a meaning in patterns would have to be escaped.
  const [button] = await waitFor(walker, "button", new RegExp(`^${name}\\b`));
  if (button) await walker.tap(button);
  return button !== undefined;
}

/** What comes into reach soon. A message's menu first asks Telegram what may be done with it. */
async function waitFor(walker: Walker, selector: string, text: RegExp): Promise<Spot[]> {
  for (let waits = 0; waits < (selector === menuItem ? 30 : 10); waits++) {
    const spots = (await walker.find(selector)).filter((spot) => text.test(spot.text));
    if (spots.length > 0) return spots;
    await walker.page.waitForTimeout(100);
  }
  return [];
}

async function openAndSpeak(walker: Walker, microphone: Spot): Promise<void> {
  await walker.page.mouse.click(microphone.x, microphone.y);
  const [button] = await waitFor(walker, '[aria-label="Hold to talk"]', /.*/);
  if (button) await speak(walker, button);
}

async function speak(walker: Walker, { x, y }: Spot): Promise<void> {
  const { page } = walker;
  // Taken before the first press, since an interruption may open another chat while the note still
  // belongs to this one.
  const place = await page.evaluate(chatAround, '[aria-label="Hold to talk"]');
  await page.mouse.move(x, y);
  for (let presses = walker.pick([1, 1, 2]); presses > 0; presses--) {
    await page.mouse.down();
    // 50 ms is too short for a note, the other times pass a second. What counts is not the time
    // held but whether the counter on the screen shows 0:01 to 0:09.
    await page.waitForTimeout(walker.pick([50, 1200, 1500, 2500]));
    const hasSpoken = (await page.locator("[data-recording]", { hasText: /0:0[1-9]/ }).count()) > 0;
    if (hasSpoken) {
      walker.note("  more than a second");
      // Reported while the button is still down, before an interruption can end the recording.
      walker.words.sentThings("VoiceNote", place);
      if (walker.random() < 0.6) await interrupt(walker);
    }
    // Released even after an interruption, or the mouse would stay pressed during the actions that
    // follow.
    await page.mouse.up();
  }
}

/** Whatever comes in between, the film waits in the chat that it was made for. */
async function film(walker: Walker, camera: Spot): Promise<void> {
  const { page } = walker;
  // Counts the marks of films in all stored strings of the page. Values without one, or keys
  // without a string, add nothing: one value with two marks and one with none make 2.
  const waiting = () =>
    page.evaluate(() => {
      const { preferences } = program.models!.platform;
      return preferences.keys().flatMap((key) => preferences.getString(key)?.match(/"isFilm":true/g) ?? [])
        .length;
    });
  await walker.tap(camera);
  if (!(await press(walker, "Record video"))) return;
  // Films from earlier may still be waiting, so only a rise above this number shows that the new
  // one was kept.
  const before = await waiting();
  const [shutter] = await waitFor(walker, 'button[aria-label="Record video"]:enabled', /.*/);
  if (!shutter) return;
  await page.mouse.click(shutter.x, shutter.y);
  await page.waitForTimeout(1000);
  // Without a second on the counter there may be no film worth keeping, and none is demanded
  // below.
  if ((await waitFor(walker, "span", /^0:0[1-9]$/)).length === 0) return;
  walker.note("  more than a second");
  if (walker.random() < 0.6) await interrupt(walker);
  // Otherwise it ended by itself.
  if ((await walker.find("span")).some(({ text }) => /^0:\d\d$/.test(text))) {
    const [send] = await waitFor(walker, 'button[aria-label="Send"]', /.*/);
    if (send) await page.mouse.click(send.x, send.y, { clickCount: walker.pick([1, 2]) });
  }
  // Keeping a film takes time, so the number gets about ten seconds to rise before the film counts
  // as lost.
  for (let waits = 0; waits < 100 && (await waiting()) <= before; waits++) await page.waitForTimeout(100);
  if ((await waiting()) <= before) walker.fault("A film is lost");
}

/** What ends a recording, or is meant to leave it alone. */
async function interrupt(walker: Walker): Promise<void> {
  // Half the picks are a disturbance; a reload, a notification and Escape share the other half
  // equally.
  const way = walker.pick(["disturb", "disturb", "disturb", "reload", "notice", "Escape"]);
  if (way === "disturb") return walker.disturb();
  walker.note(`  ${way}`);
  if (way === "reload") return walker.reload({ isCrash: walker.random() < 0.5 });
  if (way === "notice") return followNotice(walker);
  // The question that the first key brings is taken back by the second.
  for (const _ of [1, 2]) await walker.back();
}

async function dropFiles(walker: Walker, spot: Spot): Promise<void> {
  // One file or three, under random names that are unlikely to meet again. A second drop below
  // brings the same names once more.
  const names = Array.from(
    { length: walker.pick([1, 1, 3]) },
    () => `${Math.floor(walker.random() * 1e9)}.txt`,
  );
  for (let drops = walker.pick([1, 1, 2]); drops > 0; drops--)
    await walker.page.evaluate(
      ([x, y, all]) => {
        const dataTransfer = new DataTransfer();
        for (const name of all) dataTransfer.items.add(new File(["Milk, bread"], name));
        // They have to bubble to reach a listener further up, and be cancelable so that it can
        // claim the drop with `preventDefault`.
        const options = { bubbles: true, cancelable: true, dataTransfer };
        // The element is looked up anew for each event, because the program may lay something over
        // the chat on "dragover", which then has to get the "drop".
        for (const type of ["dragover", "drop"])
          document.elementFromPoint(x, y)?.dispatchEvent(new DragEvent(type, options));
      },
      [spot.x, spot.y, names] as const,
    );
  if (walker.random() < 0.3) await interrupt(walker);
}

/** Somebody rings, and thinks better of it after a while. The user may do something meanwhile. */
async function getCall(walker: Walker): Promise<void> {
  const id = String(walker.log.length + 1);
  // A BroadcastChannel doesn't hear its own messages, but others of the same name do, even in the
  // same page. The shared `id` ties the end of the call to its ringing.
  const call = (what: string, more: object = {}) =>
    walker.page.evaluate((news) => new BroadcastChannel("calls").postMessage(news), {
      id,
      what,
      ...more,
    });
  const key = Buffer.alloc(256).toString("base64");
  const ring = async () => {
    await walker.page.waitForTimeout(walker.pick([0, 300]));
    await call("rings", { userId: walker.friend, isVideo: false, versions: [], key });
    await walker.page.waitForTimeout(walker.pick([100, 1000, 3000]));
    await call("over", { reason: { "@type": "callDiscardReasonMissed" }, duration: 0 });
    await walker.page.waitForTimeout(200);
  };
  // Half the time the walker waits for the call to end; otherwise it goes on while the phone
  // rings. Then nobody awaits the promise, and a reload in the middle makes it fail, so the error
  // is swallowed here.
  if (walker.random() < 0.5) await ring();
  else void ring().catch(() => {});
}

async function editBio(walker: Walker, spot: Spot): Promise<void> {
  await walker.tap(spot);
  const field = walker.page.locator('textarea[aria-label="Bio"]');
  const isOpen = await field.waitFor({ timeout: 1000 }).then(
    () => true,
    () => false,
  );
  if (!isOpen) return;
  // Goes to whatever has the focus, so this relies on the bio's field having taken it on opening.
  await walker.page.keyboard.insertText("I walk. ");
  if (walker.random() < 0.3) await walker.disturb();
  const [save] = (await walker.find("button")).filter(({ text }) => /^Save/.test(text));
  if (save) await walker.tap(save);
}

/** Writes a post or a comment, and publishes it or leaves that for later. */
async function post(walker: Walker, spot: Spot): Promise<void> {
  await walker.tap(spot);
  // Among all topics, one has to be chosen first.
  const [topic] = await waitFor(walker, "[data-modal] button", /^(Tools|General)/);
  if (topic) await walker.tap(topic);
  // Restricted to the modal, so that the post isn't written into a chat's field behind it.
  const [sheet] = await waitFor(walker, `[data-modal] ${field}`, /.*/);
  if (!sheet) return;
  await write(walker, sheet);
  if (walker.random() < 0.7) await press(walker, "Post");
}

/** In the thread of a post or a message. */
async function comment(walker: Walker, field: Spot): Promise<void> {
  await walker.tap(field);
  const word = walker.words.next();
  await walker.page.keyboard.insertText(word);
  // Text and account are read in one go, so that they belong to the same moment. An active element
  // without a value counts as empty.
  const place = await walker.page.evaluate(() => {
    const { value = "" } = document.activeElement as HTMLTextAreaElement;
    return { slot: program.models!.client.activeSlot, value };
  });
  // The word went somewhere else, so it must not be expected among the comments.
  if (!place.value.includes(word)) return;
  walker.note(`  ${word}`);
  walker.words.answered(word, place.slot);
  // The second Enter, in a third of the cases, tries whether the comment goes out twice.
  for (let presses = walker.pick([1, 1, 2]); presses > 0; presses--)
    await walker.page.keyboard.press("Enter");
}

async function search(walker: Walker, spot: Spot): Promise<void> {
  await walker.tap(spot);
  await walker.page.keyboard.type(walker.pick(["a", "an", "ben", "the", "x@"]));
}

/**
 * Changes to another account and checks that nothing of the former one stays open over it. Sheets
 * are told apart by their `data-modal` key, collected before and after the change.
 */
async function switchAccount(walker: Walker, own: Spot): Promise<void> {
  await walker.tap(own);
  const others = await waitFor(walker, "button:not([aria-pressed=true])", /\+1 ?\(?202/);
  if (others.length === 0) return;
  const slot = () => walker.page.evaluate(() => program.models!.client.activeSlot);
  const before = await slot();
  const sheets = () =>
    walker.page.locator("[data-modal]:not([aria-hidden])").evaluateAll((all) =>
      all.map((one) => ({
        key: one.dataset.modal,
        title: one.querySelector("h1, h2")?.textContent ?? one.textContent,
      })),
    );
  const earlier = new Set((await sheets()).map(({ key }) => key));
  await walker.tap(walker.pick(others));
  await walker.page.waitForTimeout(walker.pick([0, 300, 2000]));
  // The account may not have changed yet, above all when the pause was 0. Then sheets may rightly
  // be open and nothing is judged.
  if ((await slot()) === before) return;
  walker.note("  another account is there");
  for (const { key, title } of await sheets()) {
    // The other account has forms of its own to go on with.
    const isItsOwn = !earlier.has(key) && forms.test(title);
    if (!isItsOwn) walker.fault(`Stays open over another account: ${title.slice(0, 100)}`);
  }
}

/**
 * Looks for the list of chats up to four times, by the first navigation button if there is one and
 * else by going back, and then opens one of them.
 */
async function comeBack(walker: Walker): Promise<void> {
  for (let tries = 0; tries < 4 && (await walker.find(chat)).length === 0; tries++) {
    const [messages] = await walker.find("nav button");
    if (messages) await walker.tap(messages);
    else await walker.back();
    await walker.page.waitForTimeout(100);
  }
  const chats = await walker.find(chat);
  if (chats.length > 0) await walker.tap(walker.pick(chats));
}

/** Goes on writing at once, wherever that is by now. */
async function switchWhileWriting(walker: Walker, place: Spot): Promise<void> {
  // Left unsent on purpose of the sequence: the word stays in the first account's field while the
  // second one is opened and written in.
  await write(walker, place);
  const own = 'header button[class*="avatar"]';
  for (let tries = 0; tries < 3 && (await walker.find(own)).length === 0; tries++) await walker.back();
  const [avatar] = await walker.find(own);
  if (!avatar) return;
  await switchAccount(walker, avatar);
  const chats = await waitFor(walker, chat, /./);
  if (chats.length > 0) await walker.tap(walker.pick(chats));
  const [next] = await waitFor(walker, field, /.*/);
  if (next) await write(walker, next);
}

/** It leads away from whatever is being done. */
async function followNotice(walker: Walker): Promise<void> {
  // The message has to arrive while the page seems hidden, which is when a program has reason to
  // notify.
  await lookAway(walker);
  const text = await walker.page.evaluate(() => {
    // Empties the list and keeps the newest, so that an old notification isn't followed another
    // time. With none, the rest does nothing.
    const notice = notices.splice(0).at(-1);
    notice?.onclick?.(new MouseEvent("click") as never);
    return notice?.title;
  });
  if (text) walker.note(`  of ${text}`);
}

async function openSettings(walker: Walker, own: Spot): Promise<void> {
  const further = ["Privacy and security", "App Lock", "Lock with PIN"];
  // In 30% of cases it goes on to the PIN, where `choosePin` can take over as an action of its
  // own.
  await go("Settings", ...(walker.random() < 0.7 ? [] : further))(walker, own);
}

async function choosePin(walker: Walker, { text: title }: Spot): Promise<void> {
  // Only the confirmation is ever mistyped, in one of ten cases. The first entry is always `pin`,
  // so a PIN confirmed by an equal entry is the one known here.
  const isMistyped = title === "Confirm PIN" && walker.random() < 0.1;
  await walker.page.keyboard.type(isMistyped ? "1111" : pin);
  if (walker.random() < 0.1) await walker.disturb();
  await walker.page.keyboard.press("Enter");
  if (walker.random() < 0.2) await walker.reload();
}

async function scroll(walker: Walker): Promise<void> {
  const { width, height } = walker.page.viewportSize()!;
  // The wheel scrolls what lies under the pointer, so a random place reaches different lists.
  await walker.page.mouse.move(width * walker.random(), height * walker.random());
  await walker.page.mouse.wheel(0, walker.pick([-3000, -300, 300, 3000]));
}

async function goBackInBrowser(walker: Walker): Promise<void> {
  await walker.giveUpEdit();
  await walker.page.evaluate(() => history.back());
}

async function turnScreen(walker: Walker): Promise<void> {
  const isPhone = walker.page.viewportSize()!.width === phone.width;
  await walker.page.setViewportSize(isPhone ? tablet : phone);
}

/**
 * Makes the page believe that it was hidden and shown again, with a message arriving in between.
 * The browser's own state doesn't change.
 */
async function lookAway(walker: Walker): Promise<void> {
  const show = (state: string) =>
    walker.page.evaluate((visibility) => {
      // Set before the events, because listeners read them. Without `configurable`, the second
      // call, for "visible", would throw.
      Object.defineProperty(document, "visibilityState", { configurable: true, value: visibility });
      Object.defineProperty(document, "hidden", { configurable: true, value: visibility === "hidden" });
      document.dispatchEvent(new Event("visibilitychange", { bubbles: true }));
      window.dispatchEvent(new Event(visibility === "hidden" ? "blur" : "focus"));
    }, state);
  await show("hidden");
  await walker.receive();
  await walker.page.waitForTimeout(walker.pick([0, 100, 1000]));
  await show("visible");
  // Comes last, as the program may have locked itself while it was hidden.
  await walker.unlock();
}

async function beBusy(walker: Walker): Promise<void> {
  const slowDown = (rate: number) => walker.browser.send("Emulation.setCPUThrottlingRate", { rate });
  await slowDown(walker.pick([4, 10]));
  // Not awaited: the actions of the next five seconds are meant to run on the slowed processor, 4
  // or 10 times slower. The browser may be gone by then, so a failure is ignored.
  setTimeout(() => void slowDown(1).catch(() => {}), 5000);
}
