import { expect, it } from "vitest";
import { Others } from "../telegram/Others.ts";
import type { End } from "../telegram/program/TwoEnds.ts";
import type { ServerMessage } from "../telegram/world/ServerMessage.ts";
import { describeOutcomes } from "./describeOutcomes.ts";

describeOutcomes("messages", ({ ana, ben, group, chat, write }) => {
  const bot = ana.account.addPerson({
    id: 1100,
    firstName: "Kiln Bot",
    bot: { commands: [["heat", "how hot it is"]] },
  });
  const others = new Others(ana.account);

  /** Opens the menu of a message, and takes what has exactly this name. */
  const choose = async ({ user }: End, words: string, action: string) => {
    await user.bubble(words).getByText(words).first().click({ button: "right" });
    await user.page.getByRole("menuitem", { name: action, exact: true }).click();
  };
  /** A message as a screen reader says it, without its time. */
  const heard = async ({ user }: End, words: string) => {
    const bubble = user.bubble(words);
    await bubble.waitFor();
    return (await bubble.getAttribute("aria-label"))!.replace(/, \d\d:\d\d,/, ":");
  };

  it("are still by whoever wrote them once they are saved, and nobody is blocked there", async () => {
    const recipe = "My recipe:\n2 eggs 🥚, 100 g sugar";
    others.say(chat, ben.account.me, recipe);
    await ana.user.open("Ben Bauer");
    await choose(ana, "My recipe", "Save");
    await ana.user.open("Saved Messages");
    expect(await heard(ana, "My recipe")).toBe(
      "Ben Bauer: Forwarded from Ben Bauer, My recipe: 2 eggs 🥚, 100 g sugar",
    );
    await choose(ana, "My recipe", "Delete");
    const dialog = ana.user.page.getByRole("alertdialog");
    expect(await dialog.getByRole("checkbox").count()).toBe(1);
    await dialog.getByRole("button", { name: "Cancel" }).click();
    await ana.user.bubble("My recipe").getByRole("button", { name: "Ben Bauer" }).click();
    await ana.user.page.getByText("ID: 1002").waitFor();
  });

  it("say what is sold in them, and what it costs", async () => {
    const sold: Partial<ServerMessage>["media"][] = [
      {
        _: "messageMediaInvoice",
        title: "Glazes",
        description: "Blue, green and white",
        currency: "EUR",
        total_amount: 1995,
        start_param: "",
      },
      {
        _: "messageMediaPaidMedia",
        stars_amount: 25,
        extended_media: [{ _: "messageExtendedMediaPreview", w: 300, h: 200 }],
      },
    ];
    for (const media of sold)
      write(group, media?._ === "messageMediaInvoice" ? "" : "In the kiln", { media });
    await ben.user.open("Picnic");
    expect(await heard(ben, "Glazes")).toBe("Ana Lima: Glazes Blue, green and white €19.95");
    expect(await heard(ben, "kiln")).toBe("Ana Lima: In the kiln [Paid Content] ⭐ 25");
  });

  it("of a bot with commands alone have these in their menu, and no mini app", async () => {
    others.say(bot, bot.id, "Hello");
    await ana.user.open("Kiln Bot");
    const { page } = ana.user;
    await page.getByRole("button", { name: "Menu", exact: true }).click();
    const menu = page.getByRole("dialog", { name: "Menu" });
    await menu.waitFor();
    expect(await menu.getByRole("button").allInnerTexts()).toEqual(["/heat\nhow hot it is"]);
    await page.keyboard.press("Escape");
  });
});
