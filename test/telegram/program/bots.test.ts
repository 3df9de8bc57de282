import { expect, it, onTestFinished } from "vitest";
import type { Written } from "../scheme/Tl.ts";
import { addForum } from "../world/addForum.ts";
import { addTopic } from "../world/addTopic.ts";
import { describeProgram } from "./describeProgram.ts";

/** A keyboard for one answer. */
const keysFor = (...labels: string[]): Written<"ReplyMarkup"> => ({
  _: "replyKeyboardMarkup",
  single_use: true,
  rows: [{ _: "keyboardButtonRow", buttons: labels.map((text) => ({ _: "keyboardButton", text })) }],
});

const buttonsFor = (...labels: string[]): Written<"ReplyMarkup"> => ({
  _: "replyInlineMarkup",
  rows: labels.map((text) => ({
    _: "keyboardButtonRow",
    buttons: [{ _: "keyboardButtonCallback", text, data: Buffer.from(text) }],
  })),
});

describeProgram("a bot over the real library", ({ mia, account, others, ana }) => {
  const shop = account.addPerson({
    id: 2001,
    firstName: "Corner Shop",
    username: "corner_shop_bot",
    bot: {
      commands: [["hours", "when we are open"]],
      menu: { text: "Shelves", url: "https://shop.example/shelves" },
      answer: async (data) => ({ message: `Put aside: ${data}`, alert: true }),
    },
  });
  account.addMessage(shop, shop.id, "Will you come today?", { keyboard: keysFor("Yes", "No") });
  const button = (name: string) => mia.page.getByRole("button", { name, exact: true });

  it("has a keyboard that goes with its one answer, buttons that are answered, and a menu", async () => {
    await mia.open("Corner Shop");
    await button("Yes").click();
    await expect.poll(() => shop.newest?.text).toBe("Yes");

    others.say(shop, shop.id, "Then what?", { keyboard: buttonsFor("bread", "milk") });
    await button("milk").click();
    await mia.page.getByText("Put aside: milk").waitFor();
    await button("OK").click();
    // By now the library has said what became of the keyboard.
    expect(await button("No").count()).toBe(0);

    await button("Menu").click();
    await mia.page.getByText("/hours").waitFor();
    await mia.page.getByText("https://shop.example/shelves", { exact: true }).waitFor();
  });

  it("is started anew when the chat was emptied elsewhere, and half a question goes on", async () => {
    // The menu is still open.
    await mia.page.keyboard.press("Escape");
    await mia.open("Corner Shop");
    await mia.field.pressSequentially("Half a question");
    await expect.poll(() => shop.draft).toMatchObject({ message: "Half a question" });
    others.remove(shop, ...shop.messages);
    await mia.page.getByRole("button", { name: "Start", exact: true }).click();
    await expect.poll(() => shop.newest?.text).toBe("/start");
    expect(await mia.field.innerText()).toBe("Half a question");
    await mia.page.waitForTimeout(1500);
    expect(shop.draft).toMatchObject({ message: "Half a question" });
  });

  it("hears in a group what answers its keyboard, and is named above its words in others' messages", async () => {
    const party = account.openChat("group", 503, { title: "Card party" }, [account.me, ana.id, shop.id]);
    const question = others.say(party, shop.id, "Who brings bread?", { keyboard: keysFor("I do", "Not me") });
    others.say(party, ana.id, "A riddle", { via: shop.id, keyboard: buttonsFor("Solve it") });
    await mia.open("Card party");
    await button("I do").click();
    await expect.poll(() => party.newest).toMatchObject({ text: "I do", replyTo: question.id });
    await button("Solve it").click();
    await mia.page.getByRole("alertdialog", { name: "Corner Shop" }).waitFor();
    await button("OK").click();
  });

  it("hears keys and commands in the topic of a forum where it offered them", async () => {
    const { forum, short } = addForum(account, 604, [ana.id, shop.id]);
    for (const topic of [forum, ...forum.topics.values()]) topic.readInbox = forum.newest!.id;
    forum.members.set(shop.id, { ...forum.own!, id: shop.id, role: "member" });
    const score = { _: "messageEntityBotCommand", offset: 0, length: 6 } as const;
    const thread = short.id;
    const offer = others.say(forum, shop.id, "/score tells who leads", {
      thread,
      entities: [score],
      keyboard: keysFor("Play on"),
    });
    others.say(forum, ana.id, "Something else");
    await mia.open("Town forum");
    await mia.page.getByText("/score", { exact: true }).dblclick();
    await expect.poll(() => forum.newest).toMatchObject({ text: "/score@corner_shop_bot", thread });
    await button("Play on").dblclick();
    await expect.poll(() => forum.newest).toMatchObject({ text: "Play on", thread, replyTo: offer.id });
    const isMine = ({ from }: { from: number }) => from === account.me;
    expect(forum.messages.filter(isMine)).toHaveLength(2);
  });
});

describeProgram("questions to a bot over the real library", ({ mia, account, others, program }) => {
  const heard: string[] = [];
  const club = account.addPerson({
    id: 2001,
    firstName: "Cinema club",
    bot: {
      answer: async (data) => {
        heard.push(data);
        if (data.startsWith("page")) await new Promise(() => {});
        return { message: `Noted: ${data}`, alert: data === "Book" };
      },
    },
  });
  const seats = account.addMessage(club, club.id, "Tonight?", { keyboard: buttonsFor("Book") });
  const button = (name: string) => mia.page.getByRole("button", { name });
  const change = (text: string, data: string) => {
    const only = { _: "keyboardButtonCallback", text, data: Buffer.from(data) } as const;
    seats.keyboard = { _: "replyInlineMarkup", rows: [{ _: "keyboardButtonRow", buttons: [only] }] };
    others.edit(club, seats, `Tonight? (${data})`);
  };

  it("are asked once when there is a line, and answered to whoever came back", async () => {
    await mia.open("Cinema club");
    const tunnel = await program.enterTunnel();
    await button("Book").click();
    await mia.open("Ana Lima");
    await mia.open("Cinema club");
    await button("Book").and(mia.page.locator("[aria-busy=true]")).click();
    tunnel.end();
    await mia.page.getByRole("alertdialog", { name: "Cinema club" }).getByText("Noted: Book").waitFor();
    await mia.page.keyboard.press("Escape");
    await mia.page.waitForTimeout(1000);
    expect(heard).toEqual(["Book"]);
  });

  it("count though the number on the button changes all the time", async () => {
    heard.length = 0;
    let votes = 12;
    const count = () => change(`👍 ${votes++}`, "yes");
    count();
    const counting = setInterval(count, 200);
    onTestFinished(() => clearInterval(counting));
    for (let number = 1; number <= 6; number++) {
      await button("👍").and(mia.page.locator("[aria-busy=false]")).dblclick();
      await expect.poll(() => heard.length).toBe(number);
    }
  });

  it("lead from page to page though the bot answers none", async () => {
    heard.length = 0;
    for (const page of ["page 2", "page 3", "page 2"]) {
      change("Next", page);
      await mia.bubble(page).waitFor();
      await button("Next").click();
      await expect.poll(() => heard.at(-1)).toBe(page);
    }
  });

  it("switch something on and off though the bot answers none and others do so, too", async () => {
    heard.length = 0;
    change("🔔", "page of news");
    await button("🔔").click({ trial: true });
    for (const [number, states] of [["🔕"], ["🔔"], ["🔕", "🔔"]].entries()) {
      // Sooner it would be a double click.
      await mia.page.waitForTimeout(500);
      for (const state of states) {
        change(state, "page of news");
        await button(state).waitFor();
      }
      // At once, as whoever knows what comes next.
      const { x, y } = (await button(states.at(-1)!).boundingBox())!;
      await mia.page.mouse.click(x + 9, y + 9);
      await expect.poll(() => heard.length).toBe(number + 1);
    }
  });
});

describeProgram("a bot with a topic for each talk over the real library", ({ mia, account, others }) => {
  const tutor = account.addPerson({ id: 2001, firstName: "Tutor", bot: { hasTopics: true } });
  const [maths, music] = ["Maths", "Music"].map((title) => addTopic(account, tutor, title, account.me).id);
  account.addMessage(tutor, tutor.id, "One and one?", { thread: maths });
  account.addMessage(tutor, tutor.id, "Which key?", { thread: music });

  it("hears everything in the talk that goes on, and an answer where its question is", async () => {
    await mia.open("Tutor");
    await mia.send("C major");
    await expect.poll(() => tutor.newest).toMatchObject({ text: "C major", thread: music });
    await mia.choose("One and one?", "Quote");
    await mia.send("Two");
    await expect.poll(() => tutor.newest).toMatchObject({ text: "Two", thread: maths });
    others.say(tutor, tutor.id, "And two and two?", { thread: maths });
    await mia.bubble("And two and two?").waitFor();
    await mia.send("Four");
    await expect.poll(() => tutor.newest).toMatchObject({ text: "Four", thread: maths });
  });
});
