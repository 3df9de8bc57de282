import { expect, it } from "vitest";
import type { Written } from "../scheme/Tl.ts";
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
    bot: {
      commands: [["hours", "when we are open"]],
      menu: { text: "Shelves", url: "https://shop.example/shelves" },
      answer: async (data) => ({ message: `Put aside: ${data}`, alert: true }),
    },
  });
  account.addMessage(shop, shop.id, "Will you come today?", { keyboard: keysFor("Yes", "No") });

  it("has a keyboard that goes with its one answer, buttons that are answered, and a menu", async () => {
    const button = (name: string) => mia.page.getByRole("button", { name, exact: true });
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
    const button = (name: string) => mia.page.getByRole("button", { name, exact: true });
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
});
