/*
 * Plays voice notes, music and films in one browser page and checks what is seen, heard and drawn.
 * The setup opens a chat at a voice note, and the tests then go on from where the one before left
 * the page, so their order matters. Sounds come from sample files in place of the library's, and
 * play is wrapped so that they run slowly and the last element played can be reached from a test.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { Locator, Page } from "playwright-core";
import { beforeAll, expect, it } from "vitest";
import type { SearchMessagesFilter$Input } from "../../protocol/generated/td.ts";
import type { Program } from "../chats/programPage.tsx";
import { openPage } from "../support/openPage.ts";
import { pageAddress } from "../support/pageAddress.ts";

declare const program: Program;
declare let lastPlayed: HTMLMediaElement;

let page: Page;

/**
 * Read from the simulator's own samples, relative to this directory, so it doesn't matter where
 * the tests are started from.
 */
const sample = (name: string) =>
  readFileSync(join(import.meta.dirname, "../../simulator/media/samples", name));

beforeAll(async () => {
  page = await openPage({ viewport: { width: 390, height: 800 }, locale: "en" });
  // Reading a name that was never defined throws, even with "?." after it. This defines it before
  // anything has played.
  await page.addInitScript("globalThis.lastPlayed = undefined");
  await page.addInitScript(() => {
    // Nothing comes to its end while a busy machine scrolls.
    const { play } = HTMLMediaElement.prototype;
    HTMLMediaElement.prototype.play = function () {
      this.playbackRate = 0.25;
      lastPlayed = this;
      // The original has to be called on the element itself, and its promise is returned, as
      // callers may wait for it.
      return play.call(this);
    };
  });
  // Set before the page is opened, so that no request slips past. Whatever voice note or tune is
  // asked for, the sound is the same.
  await page.route("**/file/**/*.ogg", (route) => route.fulfill({ body: sample("voice/voice23.ogg") }));
  await page.route("**/file/**/*.mp3", (route) => route.fulfill({ body: sample("music/tune.mp3") }));
  await page.goto(pageAddress("test/chats/program.html"));
  await page.waitForFunction(() => "program" in window);
  await page.evaluate(() => program.start({ simulator: { answers: {} } }));
  await page.getByRole("option").first().waitFor();
  await page.evaluate(async () => {
    const { chats, td } = program.models!.openAccounts.active;
    // The chat may lie beyond the first part of the list, so the list is loaded in full before the
    // search by title.
    await chats.loadAll("main", () => true);
    const chat = chats.list("main").find(({ title }) => title === "Scrapbook")!;
    const { messages } = await td.query({
      "@type": "searchChatMessages",
      chat_id: chat.chatId,
      query: "",
      from_message_id: 0,
      offset: 0,
      limit: 5,
      filter: { "@type": "searchMessagesFilterVoiceNote" },
    });
    // Results come newest first, so the last of at most five is the oldest among them. There is
    // conversation below it to scroll through.
    program.open("chat", { chatId: chat.chatId, title: chat.title, messageId: messages.at(-1)!.id });
  });
});

/** The message with the voice note. */
const note = () =>
  page
    .locator("[data-bubble-row]")
    .filter({ has: page.getByRole("slider", { name: "Position" }) })
    .first();

/** Scrolls the conversation until something is there. */
async function scrollTo(target: Locator, step: number): Promise<void> {
  // The wheel turns what lies under the mouse, so it is put over the conversation first.
  await page.mouse.move(200, 400);
  await expect
    .poll(async () => {
      // Looks before it scrolls, so a target that is already there isn't moved away. A negative
      // step goes up, towards older messages.
      if (await target.count()) return true;
      await page.mouse.wheel(0, step);
      return false;
    })
    .toBe(true);
}

it("a voice note plays on out of sight, where it can be paused, and obeys the arrow keys", async () => {
  await note().getByRole("button", { name: "Play" }).click();
  await note().getByRole("button", { name: "Pause" }).waitFor();
  // It begins at its start once its file is here, wherever the slider was moved before.
  await page.waitForFunction(() => lastPlayed?.currentTime > 0);
  const position = async () => Number(await note().getByRole("slider").inputValue());
  await note().getByRole("slider").press("PageUp");
  await note().getByRole("slider").press("PageUp");
  // Read from the slider, whose value is compared as a plain number. At a quarter of the speed,
  // the two key presses and not the playing have to account for it.
  expect(await position()).toBeGreaterThan(0.15);

  await scrollTo(page.getByText("Kitchen Waltz"), 500);
  // A little further than the music, so that the row of the voice note is taken out of the page
  // and not just out of sight.
  await page.mouse.wheel(0, 900);
  await note().waitFor({ state: "detached" });
  // Whoever doesn't find it any more can end it all the same.
  const pause = page.getByRole("button", { name: "Pause", exact: true });
  await pause.click();
  await pause.waitFor({ state: "detached" });
  await scrollTo(note(), -300);
  await note().getByRole("button", { name: "Play" }).click();
  await note().getByRole("button", { name: "Pause" }).waitFor();
  // With the note in sight again its own button is the only one; the bar must not offer a second.
  expect(await pause.count()).toBe(1);
  // Pausing out of sight and playing again goes on from the same place instead of from the start.
  expect(await position()).toBeGreaterThan(0.15);
});

it("the music bar leaves room to write, and redraws nothing but its own progress", async () => {
  // The voice note still plays from the test before; it is ended here so that the music can begin
  // at once.
  await note().getByRole("button", { name: "Pause" }).click();
  await scrollTo(page.getByText("Kitchen Waltz"), 500);
  await page.getByText("Kitchen Waltz").click();
  const bar = page.getByRole("region", { name: "Music" });
  await bar.getByRole("button", { name: "Pause" }).waitFor();
  const [top, field] = [await bar.boundingBox(), await page.getByRole("textbox").last().boundingBox()];
  // The lower edge of the text field must not reach below the upper edge of the bar. With a field
  // at 700 that is 40 high, the bar may begin at 740 or lower.
  expect(field!.y + field!.height).toBeLessThanOrEqual(top!.y);

  const redrawnOutside = () =>
    page.evaluate(async () => {
      const changes = { inside: 0, outside: 0 };
      const observer = new MutationObserver((records) => {
        for (const { target } of records) {
          // Changes of text are reported on a text node, which has no closest, so its parent is
          // asked instead.
          const element = target instanceof Element ? target : target.parentElement;
          changes[element?.closest("section[aria-label=Music] button") ? "inside" : "outside"] += 1;
        }
      });
      observer.observe(document.body, {
        subtree: true,
        childList: true,
        attributes: true,
        characterData: true,
      });
      // Waits for six changes inside the bar, which proves that the progress was moving while the
      // outside was watched. Without that, a still page would pass too.
      while (changes.inside < 6) await new Promise((resolve) => setTimeout(resolve, 100));
      observer.disconnect();
      return changes.outside;
    });
  // The chat may still be settling when the music begins.
  await expect.poll(redrawnOutside).toBe(0);
});

it("a piece of music shows in its own card how far it is, and plays on when the chat is left", async () => {
  const card = page.locator("[data-bubble-row]", { hasText: "Slow Ferry" }).first();
  await scrollTo(card, -300);
  await card.getByRole("button", { name: "Play" }).click();
  await card.getByRole("slider", { name: "Position" }).waitFor();
  // Closes the chat but not the player: the card has to go while the bar stays and still offers a
  // pause.
  await page.evaluate(() => program.closePages());
  await card.waitFor({ state: "detached" });
  await page.getByRole("region", { name: "Music" }).getByText("Slow Ferry").waitFor();
  await page.getByRole("region", { name: "Music" }).getByRole("button", { name: "Pause" }).waitFor();
});

/**
 * Starting from message 0 means from the newest, so with a limit of 1 the answer is the latest
 * message of that kind.
 */
const newestInScrapbook = (filter: SearchMessagesFilter$Input["@type"]) =>
  page.evaluate(async (type) => {
    const { chats, td } = program.models!.openAccounts.active;
    const { chatId } = chats.list("main").find(({ title }) => title === "Scrapbook")!;
    const { messages } = await td.query({
      "@type": "searchChatMessages",
      chat_id: chatId,
      query: "",
      from_message_id: 0,
      offset: 0,
      limit: 1,
      filter: { "@type": type },
    });
    return messages[0]!;
  }, filter);

it("a voice note that is heard while it is being sent plays on when it has arrived, and music after it", async () => {
  const setNetwork = (type: "networkTypeNone" | "networkTypeOther") =>
    page.evaluate(
      (name) => program.models!.client.query({ "@type": "setNetworkType", type: { "@type": name } }),
      type,
    );
  // An empty filter takes messages of any kind. Opening the chat at its newest one puts the end in
  // view, where the copy will appear.
  const { chat_id, id: messageId } = await newestInScrapbook("searchMessagesFilterEmpty");
  const { id: voiceId } = await newestInScrapbook("searchMessagesFilterVoiceNote");
  await page.evaluate((place) => program.open("chat", { ...place, title: "Scrapbook" }), {
    chatId: chat_id,
    messageId,
  });
  await page.getByRole("article").last().waitFor();
  // Without a network the copy stays unsent for as long as the test needs to start playing it.
  await setNetwork("networkTypeNone");
  await page.evaluate((request) => program.models!.client.query(request), {
    "@type": "forwardMessages",
    chat_id,
    from_chat_id: chat_id,
    message_ids: [voiceId],
    send_copy: true,
    remove_caption: true,
  } as const);
  // Means the last message with a slider at the time of use, so it fits the copy before and after
  // its id changes.
  const sent = page
    .getByRole("article")
    .filter({ has: page.getByRole("slider") })
    .last();
  await sent.getByRole("button", { name: "Play" }).click();
  await sent.getByRole("button", { name: "Pause" }).waitFor();
  // The state is the last part of the label, after the last comma, so a label ending in ", being
  // sent" gives "being sent".
  const state = async () => (await sent.getAttribute("aria-label"))!.split(", ").at(-1);
  const position = async () => Number(await sent.getByRole("slider").inputValue());
  await expect.poll(position).toBeGreaterThan(0);
  const before = await position();
  expect(await state()).toBe("being sent");
  await setNetwork("networkTypeOther");
  await expect.poll(state).not.toBe("being sent");
  // Not less than before: starting over under the new id would show a smaller position.
  expect(await position()).toBeGreaterThanOrEqual(before);

  // The music has waited for its end.
  const music = page.getByRole("region", { name: "Music" });
  // The bar offers Play while the voice note is heard, so the music is held and not closed.
  await music.getByRole("button", { name: "Play", exact: true }).waitFor();
  await page.evaluate(() => {
    // The voice note was the last to play, so this hurries it to its end, and the music must then
    // go on without a click.
    lastPlayed.playbackRate = 16;
  });
  await music.getByRole("button", { name: "Pause" }).waitFor();
});

it.each([
  ["is gone once it was closed", false],
  ["stays when it broke off", true],
])("a film that can be seen once %s", async (_, breaksOff) => {
  await page.route("**/no-stream", (route) => route.fulfill({ body: sample("videos/sailing.mp4") }));
  const { chat_id: chatId, id, content } = await newestInScrapbook("searchMessagesFilterVideo");
  // Narrows the type for the line below; a message of another kind would give false.
  const video = content["@type"] === "messageVideo" && content.video.video;
  const message = { id, chatId, isVanishing: true, isSeenOnce: true, video };
  const asked = await page.evaluate(
    async ([film, isBroken]) => {
      const { openAccounts, video } = program.models!;
      const { td } = openAccounts.active;
      const types: string[] = [];
      const ask = td.ask.bind(td);
      // Notes the kind of every request on its way to the library and passes it on unchanged. The
      // original is put back below, as later tests use the same page.
      td.ask = ((request: { "@type": string }) => {
        types.push(request["@type"]);
        return ask(request as never);
      }) as never;
      video.playMessage(film.chatId, film as never);
      const { player } = video;
      // An error before the film is ready would be a different case, so the player is waited for
      // in both.
      while (!player!.isReady) await new Promise((resolve) => setTimeout(resolve, 50));
      // A made-up event on the picture's element stands for a film that breaks off, and it has to
      // come before the close.
      if (isBroken) player!.picture.element.dispatchEvent(new Event("error"));
      video.close();
      td.ask = ask as never;
      return types;
    },
    [message, breaksOff] as const,
  );
  // Telling the library that the content was opened is what uses the film up. After a break it
  // must not be told, so that the film can be seen again. The list ends with the close, so the
  // request has to be made by then.
  expect(asked.includes("openMessageContent")).toBe(!breaksOff);
});

it("a finger sorts the playlist without pulling its sheet away", async () => {
  await page.evaluate(() => {
    const { music } = program.models!;
    // Takes the piece left over from the earlier tests as a pattern; ids and titles differ so that
    // the four count as separate entries.
    const { current } = music;
    for (const id of [1, 2, 3, 4])
      music.addToPlaylist({
        ...current!,
        id,
        music: { ...current!.music, title: `Song ${id}`, file: { id } },
      });
  });
  await page.getByRole("button", { name: "Playlist" }).click();
  const sheet = page.getByRole("dialog");
  const handle = sheet.getByRole("button", { name: "Move" }).first();
  // A trial waits until the button is still and can be pressed, but doesn't press it. Measured
  // earlier, the sheet could still be sliding in.
  await handle.click({ trial: true });
  const { x, y, height } = (await handle.boundingBox())!;
  const before = await sheet.boundingBox();
  // Touches go through the browser's debugging protocol, because a drag needs separate start, move
  // and end events.
  const finger = await page.context().newCDPSession(page);
  const touch = (type: "touchEnd" | "touchMove" | "touchStart", by: number) => {
    // The end of a touch lists no points, since no finger is left on the screen. The start lies
    // within the handle, half its height in from the left and from the top.
    const touchPoints = type === "touchEnd" ? [] : [{ x: x + height / 2, y: y + height / 2 + by }];
    return finger.send("Input.dispatchTouchEvent", { type, touchPoints });
  };
  await touch("touchStart", 0);
  // Moves in steps, as a finger does, and ends 108 pixels down, which takes the first song past
  // the next two.
  for (const by of [20, 50, 80, 108]) await touch("touchMove", by);
  // Compared while the finger is still down, as a sheet that followed it could spring back
  // afterwards.
  expect(await sheet.boundingBox()).toEqual(before);
  await touch("touchEnd", 108);
  // Only the last character is kept, so "Song 2" becomes "2" and the order can be read at a
  // glance.
  const titles = async () => (await sheet.getByText(/^Song/).allInnerTexts()).map((title) => title.at(-1));
  await expect.poll(titles).toEqual(["2", "3", "1", "4"]);
});
