import type { Locator, Page } from "playwright-core";
import { afterEach, expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { setAnswers } from "../chats/setAnswers.ts";
import { getsKeyboard } from "../support/getsKeyboard.ts";
import { openPage } from "../support/openPage.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";

declare const program: Program;

let page: Page;
afterEach(() => page.context().close());

const field = (name: string) => page.getByRole("textbox", { name, exact: true });
const button = (name: string) => page.getByRole("button", { name, exact: true });
const openChat = (title: string) => page.getByRole("option").filter({ hasText: title }).first().click();

async function begin(): Promise<void> {
  page = await openProgram({ simulator: { history: 100 } });
  await openChat("Canal Street 14");
}

async function reload(): Promise<void> {
  const rest = await page.evaluate(() => program.leave());
  await page.reload();
  await page.waitForFunction(() => "program" in window);
  await page.evaluate((given) => program.start(given), rest);
}

/** Waits until the browser wouldn't ask before it leaves the page: all files are copied. */
const mayLeave = () =>
  page.waitForFunction(() => dispatchEvent(new Event("beforeunload", { cancelable: true })));

/** As a tapped notification does. */
const goTo = (title: string, topicId?: number) =>
  page.evaluate(
    async ([query, topic]) => {
      const { openAccounts, client } = program.models!;
      const { chat_ids } = await client.query({ "@type": "searchChats", query, limit: 1 });
      const chatId = chat_ids[0]!;
      openAccounts.active!.chatDeepLinks.openChat({ chatId, topicId: topic, title: query });
      return chatId;
    },
    [title, topicId] as const,
  );

async function writePoll(question: string): Promise<void> {
  await button("More").click();
  await button("Poll").click();
  await field("Enter a question").fill(question);
  await field("Option 1").fill("Yes");
  await field("Option 2").fill("No");
}

const pick = (...names: string[]) => choose(button("Image"), ...names);

async function choose(opener: Locator, ...names: string[]): Promise<void> {
  const chooser = page.waitForEvent("filechooser");
  await opener.click();
  await (await chooser).setFiles(await pictures(...names));
}

async function pictures(...names: string[]) {
  const png = await page.evaluate(async () => {
    const canvas = new OffscreenCanvas(400, 300);
    canvas.getContext("2d")!.fillRect(0, 0, 400, 300);
    return [...new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer())];
  });
  return names.map((name) => ({ name, mimeType: "image/png", buffer: Buffer.from(png) }));
}

it("a half-written poll comes back after a reload and after a notification, until it is thrown away", async () => {
  await begin();
  await button("More").click();
  await button("Poll").click();
  await field("Enter a question").fill("When?");
  await field("Option 2").fill("Friday");
  await reload();
  await expect.poll(() => field("Option 2").inputValue()).toBe("Friday");
  await goTo("Canal Street 14");
  await page.waitForTimeout(1000);
  expect(await field("Option 2").inputValue()).toBe("Friday");
  await goTo("Ana Ferreira");
  await field("Option 2").waitFor({ state: "detached" });
  await page.keyboard.press("Escape");
  await openChat("Canal Street 14");
  await expect.poll(() => field("Enter a question").inputValue()).toBe("When?");

  await page.keyboard.press("Escape");
  await button("Cancel").click();
  expect(await field("Enter a question").inputValue()).toBe("When?");
  // The chat below has one, too.
  await button("Back").last().click();
  await button("Discard").click();
  await field("Enter a question").waitFor({ state: "detached" });
  await reload();
  await page.getByRole("textbox", { name: "Message…" }).waitFor();
  await page.waitForTimeout(500);
  expect(await field("Enter a question").count()).toBe(0);
});

it("a poll that is refused while the next one is written stays in the chat, and both can be sent", async () => {
  page = await openProgram({ simulator: { history: 100, answers: {} } });
  await openChat("Canal Street 14");
  const refusal = { refused: 1, error: "400 NOT_NOW", isRefusedAtOnce: true };
  await setAnswers(page, { sendMessage: refusal });
  const refuse = await page.evaluateHandle(() => {
    const { td } = program.models!.openAccounts.active!;
    const { query } = td;
    const { promise, resolve } = Promise.withResolvers<void>();
    td.query = async function (this: typeof td, request) {
      if (request["@type"] === "sendMessage") await promise;
      return query.call(this, request);
    } as typeof td.query;
    return resolve;
  });
  await writePoll("Shall we meet?");
  await button("Send").click();
  await field("Enter a question").waitFor({ state: "detached" });
  await writePoll("Shall we cook?");
  await refuse.evaluate((now) => now());
  await page.getByText(/^Not sent/).waitFor();
  await setAnswers(page, { sendMessage: {} });
  await reload();
  await expect.poll(() => field("Enter a question").inputValue()).toBe("Shall we cook?");
  await button("Send").click();
  const bubble = (text: string) => page.locator("[data-bubble-row]").filter({ hasText: text });
  await bubble("Shall we cook?").waitFor();
  await bubble("Shall we meet?").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Try again" }).waitFor();
});

it("the polls of deleted topics come up in the forum one after the other, behind its own", async () => {
  await begin();
  const forum = "Community Garden";
  const questions = ["The whole garden?", "Seeds?", "Tools?"];
  const topics = [undefined, 2, 3];
  let chat_id = 0;
  for (const [index, question] of questions.entries()) {
    chat_id = await goTo(forum, topics[index]);
    await writePoll(question);
    await goTo("Ana Ferreira");
    await field("Enter a question").waitFor({ state: "detached" });
  }
  await page.evaluate(async (chat) => {
    for (const forum_topic_id of [2, 3])
      await program.models!.client.query({ "@type": "deleteForumTopic", chat_id: chat, forum_topic_id });
  }, chat_id);
  await goTo(forum);
  const seen: string[] = [];
  for (const _ of questions) {
    const next = field("Enter a question").and(page.locator(":not([readonly])"));
    await expect.poll(() => next.inputValue()).not.toBe(seen.at(-1));
    seen.push(await next.inputValue());
    await button("Send").click();
  }
  await field("Enter a question").waitFor({ state: "detached" });
  expect([seen[0], ...seen.slice(1).sort()]).toEqual(questions);
});

it("a poll and photos of a deleted topic show in the open forum, and leave who writes there alone", async () => {
  await begin();
  const forum = "Community Garden";
  const chat_id = await goTo(forum, 2);
  await writePoll("Seeds?");
  await goTo(forum, 3);
  await choose(page.getByTitle("Image", { exact: true }), "one.png");
  await sheet().waitFor();
  await mayLeave();
  await goTo(forum);
  const message = page.getByRole("textbox", { name: "Message" });
  await sheet().waitFor({ state: "detached" });
  await message.click();
  await page.keyboard.type("I am ");
  await page.evaluate(async (chat) => {
    for (const forum_topic_id of [2, 3])
      await program.models!.client.query({ "@type": "deleteForumTopic", chat_id: chat, forum_topic_id });
  }, chat_id);
  await button("Unsent: Poll").waitFor();
  await button("Unsent: File").waitFor();
  await page.keyboard.type("here");
  expect(await message.innerText()).toBe("I am here");

  await button("Unsent: Poll").click();
  await expect.poll(() => field("Enter a question").inputValue()).toBe("Seeds?");
  await button("Send").last().click();
  await button("Unsent: Poll").waitFor({ state: "detached" });
  await button("Unsent: File").click();
  await sheet().waitFor();
  await button("Send").last().click();
  await button("Unsent: File").waitFor({ state: "detached" });
  expect(await message.innerText()).toBe("I am here");
});

it("another layout of the window opens nothing that only waits, and closes nothing that is open", async () => {
  await begin();
  const forum = "Community Garden";
  const chat_id = await goTo(forum, 2);
  await writePoll("Seeds?");
  await goTo(forum);
  const message = page.getByRole("textbox", { name: "Message" });
  await message.click();
  await page.evaluate(
    (chat) => program.models!.client.query({ "@type": "deleteForumTopic", chat_id: chat, forum_topic_id: 2 }),
    chat_id,
  );
  await button("Unsent: Poll").waitFor();
  const turn = async (width: number) => {
    await page.setViewportSize({ width, height: 800 });
    // So long a form that opens by itself may take.
    await page.waitForTimeout(1000);
  };
  for (const width of [1280, 360]) {
    await page.keyboard.type(`${width} `);
    await turn(width);
    await button("Unsent: Poll").waitFor();
    expect(await field("Enter a question").count()).toBe(0);
  }
  expect(await message.innerText()).toBe("1280 360 ");
  await button("Unsent: Poll").click();
  for (const width of [1280, 360]) {
    await field("Enter a question").fill(`${width}?`);
    await turn(width);
    expect(await field("Enter a question").inputValue()).toBe(`${width}?`);
  }
});

it("a post whose topic is deleted while it is written goes on in the forum, with its picture", async () => {
  await begin();
  const forum = "Community Garden";
  const chat_id = await goTo(forum);
  await button("All topics").click();
  await page.getByRole("tab", { name: "Harvest swap" }).click();
  await button("Write a post…").click();
  const post = page.getByRole("dialog").getByRole("textbox").last();
  await post.click();
  await page.keyboard.type("Half a");
  await choose(button("Photo/video"), "one.png");
  await button("Remove: one.png").waitFor();
  await mayLeave();
  await page.evaluate(async (chat) => {
    const { client, openAccounts } = program.models!;
    const topics = openAccounts.active!.topics.of(chat);
    const forum_topic_id = topics.topics.find(({ name }) => name === "Harvest swap")!.id;
    await client.query({ "@type": "deleteForumTopic", chat_id: chat, forum_topic_id });
    while (!topics.wasDeleted(forum_topic_id)) await new Promise(requestAnimationFrame);
  }, chat_id);
  await post.click();
  await page.keyboard.press("Control+End");
  await page.keyboard.type(" post");
  await goTo(forum);
  await sheet().waitFor();
  await button("Send").last().click();
  await expect.poll(() => page.getByRole("textbox", { name: "Message" }).innerText()).toBe("Half a post");
});

it("picked photos come back with their caption, and are sent once", async () => {
  await begin();
  await pick("one.png", "two.png");
  await getsKeyboard(field("Add description..."));
  await page.keyboard.type("From my trip");
  await reload();
  await expect.poll(() => field("Add description...").inputValue()).toBe("From my trip");
  await page.keyboard.type(" home");
  await goTo("Ana Ferreira");
  await button("Send 2").waitFor({ state: "detached" });
  await page.keyboard.press("Escape");
  await openChat("Canal Street 14");
  await button("Send 2").click();
  await page.locator("[data-bubble-row]").filter({ hasText: "From my trip home" }).waitFor();
  await reload();
  await page.getByRole("textbox", { name: "Message…" }).waitFor();
  await page.waitForTimeout(500);
  expect(await button("Send 2").count()).toBe(0);
});

it("two sets of picked files wait beside each other, each with its caption", async () => {
  await begin();
  await page.locator("[contenteditable=true]").waitFor();
  for (const [count, caption] of [
    [2, "Two notes"],
    [3, "Three notes"],
  ] as const) {
    await page.evaluate((count) => {
      const clipboardData = new DataTransfer();
      for (let index = 0; index < count; index++) clipboardData.items.add(new File(["Milk"], "note.txt"));
      const event = new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true });
      document.querySelector("[contenteditable=true]")!.dispatchEvent(event);
    }, count);
    await button(`Send ${count}`).waitFor();
    await field("Add description...").last().fill(caption);
  }
  await reload();
  await button("Send 3").click();
  await button("Send 2").click();
  await page.locator("[data-bubble-row]").filter({ hasText: "Three notes" }).waitFor();
});

it("the words that stand below a photo when its sheet closes go with it", async () => {
  await begin();
  await pick("one.png");
  await field("Add description...").fill("I");
  const written = await page.evaluate(async () => {
    const sheet = document.querySelector("[data-modal]")!;
    const caption = sheet.querySelector("textarea")!;
    [...sheet.querySelectorAll("button")].at(-1)!.click();
    let text = "";
    while (!sheet.ariaHidden) {
      caption.focus();
      document.execCommand("insertText", false, "i");
      text = caption.value;
      await new Promise((resolve) => setTimeout(resolve));
    }
    return text;
  });
  // The time stands behind them.
  await page
    .locator("[data-bubble-row]")
    .getByText(new RegExp(`^${written}(?!i)`))
    .waitFor();
});

it("who loads the page anew while files are being copied is asked first", async () => {
  page = await openPage({ viewport: { width: 360, height: 800 } });
  let copy = () => {};
  const isSlow = new Promise<void>((resolve) => {
    copy = resolve;
  });
  await page.route("**/upload/*", async (route) => {
    await isSlow;
    await route.continue();
  });
  const questions: string[] = [];
  page.on("dialog", (dialog) => {
    questions.push(dialog.type());
    void dialog.dismiss();
  });
  await page.goto((await runSetUpHost()).address);
  await openChat("Canal Street 14");
  await pick("one.png", "two.png");
  await field("Add description...").fill("Both");
  await page.evaluate(() => setTimeout(() => location.reload()));
  await expect.poll(() => questions).toEqual(["beforeunload"]);
  copy();
  await mayLeave();
  await page.reload();
  await button("Send 2").waitFor();
  expect(await field("Add description...").inputValue()).toBe("Both");
  expect(questions).toHaveLength(1);
});

async function film(): Promise<void> {
  await page.getByRole("textbox", { name: "Message…" }).waitFor();
  await button("Camera").click();
  await button("Record video").click();
  await button("Record video").click();
  await page.getByText(/^0:0[1-9]$/).waitFor();
}

const question = () => page.getByRole("heading", { name: "Discard the recording?" });
const sheet = () => field("Add description...");

it("a film is thrown away only by who says so, while it is recorded and on the way to the chat", async () => {
  await begin();
  await film();
  await page.keyboard.press("Escape");
  await question().waitFor();
  await page.keyboard.press("Escape");
  await question().waitFor({ state: "detached" });
  await button("Close").click();
  await button("Discard").click();
  await button("Close").waitFor({ state: "detached" });
  expect(await sheet().count()).toBe(0);

  await film();
  await button("Send").click();
  await sheet().waitFor();
  await reload();
  await sheet().waitFor();
  await page.keyboard.press("Escape");
  await question().waitFor();
  await button("Cancel").click();
  await button("Send").click();
  await page.locator("[data-bubble-row] video, [data-bubble-row] [class*=video]").last().waitFor();
});

const interruptions: Record<string, () => Promise<unknown>> = {
  "a notification leads elsewhere": () => goTo("Ana Ferreira"),
  "another account is added": async () => {
    await page.evaluate(() => program.models!.accounts.addAccount(program.models!.auth));
    await button("Send").waitFor({ state: "detached" });
    await page.evaluate(() => program.models!.accounts.cancelAddAccount(program.models!.auth));
  },
  "the microphone is unplugged": () =>
    page.evaluate(() => {
      const [track] = (
        document.querySelector<HTMLVideoElement>("[data-modal] video")!.srcObject as MediaStream
      ).getAudioTracks();
      track!.stop();
      track!.dispatchEvent(new Event("ended"));
    }),
};
it.each(Object.keys(interruptions))("a film waits in its chat when %s", async (name) => {
  await begin();
  await film();
  await interruptions[name]!();
  await mayLeave();
  await goTo("Canal Street 14");
  await sheet().waitFor();
  await page.waitForTimeout(500);
  await button("Send").last().click();
  await sheet().waitFor({ state: "detached" });
});

it("whoever has sent a photo writes on", async () => {
  await begin();
  await pick("one.png");
  await button("Send").click();
  await field("Add description...").waitFor({ state: "detached" });
  await page.keyboard.type("That was it");
  await page.keyboard.press("Enter");
  await page.locator("[data-bubble-row]").filter({ hasText: "That was it" }).waitFor();
});

it("a half-written comment waits at its post, and a notification closes its sheet", async () => {
  await begin();
  const answer = async () => {
    await goTo("Community Garden");
    await button("All topics").click();
    await button("0 comments").first().click();
    await button("Be kind").click();
  };
  const comment = page.getByRole("dialog").getByRole("textbox").last();
  await answer();
  await comment.click();
  await page.keyboard.type("Half a sen");
  await choose(button("Photo/video"), "one.png");
  await button("Remove: one.png").waitFor();
  await page.keyboard.type("tence");
  await mayLeave();
  await goTo("Ana Ferreira");
  await comment.waitFor({ state: "detached" });
  await reload();
  await answer();
  await expect.poll(() => comment.innerText()).toBe("Half a sentence");
  await button("Remove: one.png").waitFor();
  await page.mouse.click(180, 10);
  await button("Discard").click();
  await button("Be kind").click();
  expect((await comment.innerText()).trim()).toBe("");
});

it("a new post in a channel comes back with its photos, and is published once", async () => {
  page = await openPage({ viewport: { width: 360, height: 800 } });
  await page.goto((await runSetUpHost()).address);
  const write = async () => {
    await button("Moments").click();
    await page.getByRole("button", { name: "Friends' Moments" }).click();
    await button("New post").click();
  };
  await write();
  await field("Share something…").fill("From the garden");
  // Below the page, the posts have pictures that are called so.
  await choose(button("Image").last(), "one.png", "two.png");
  await button("Remove: two.png").waitFor();
  await mayLeave();
  await page.reload();
  await write();
  await button("Remove: one.png").click();
  expect(await field("Share something…").inputValue()).toBe("From the garden");
  await button("Post").click();
  await field("Share something…").waitFor({ state: "detached" });
  await page.getByText("Posted to Mara's Plants").waitFor();
  await button("New post").click();
  expect(await field("Share something…").inputValue()).toBe("");
  expect(await page.getByRole("button", { name: /^Remove/ }).count()).toBe(0);
  const chooser = page.waitForEvent("filechooser");
  await button("Image").last().click();
  const buffer = Buffer.from("RIFF1234AVI LIST");
  await (await chooser).setFiles({ name: "old.avi", mimeType: "", buffer });
  await page.getByText("Cannot open old.avi").waitFor();
  await button("Remove: old.avi").waitFor({ state: "detached" });
});

it("a drawing on a photo comes back, and asks before it is thrown away", async () => {
  page = await openPage({ viewport: { width: 360, height: 800 } });
  await page.goto((await runSetUpHost()).address);
  await openChat("Canal Street 14");
  await pick("one.png");
  await button("Edit").click();
  await button("Brush").click();
  await page.mouse.move(100, 400);
  await page.mouse.down();
  await page.mouse.move(200, 420, { steps: 5 });
  await page.mouse.up();
  await expect.poll(() => button("Undo").isEnabled()).toBe(true);
  await page.reload();
  await expect.poll(() => button("Undo").isEnabled()).toBe(true);
  await page.keyboard.press("Escape");
  await button("Discard").click();
  await button("Edit").waitFor();
  // There are no words, and photos are soon picked again.
  await page.keyboard.press("Escape");
  await button("Edit").waitFor({ state: "detached" });
});
