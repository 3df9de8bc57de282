/*
 * Checks three kinds of links in messages: addresses that leave the program, a link to a message
 * in another chat, and a link that hands over a theme. The messages are written before the tests,
 * with entities whose offsets are computed from the text. The tests run in order in the same
 * pages, so the second one clicks in the chat that the first one opened.
 */
import { expect, it } from "vitest";
import type { Written } from "../telegram/scheme/Tl.ts";
import { describeOutcomes } from "./describeOutcomes.ts";

type EntityName = "messageEntityUrl" | "messageEntityEmail" | "messageEntityPhone";

describeOutcomes("links", ({ ana, ben, group, chat, write }) => {
  // Each row has the words in the text, their entity and the address that must be opened. A
  // missing scheme is added, a host in other letters becomes its ASCII form, and a phone number
  // keeps only its plus and digits.
  const addresses: readonly (readonly [string, EntityName, string])[] = [
    ["example.org/a?b=c&d=1#e", "messageEntityUrl", "https://example.org/a?b=c&d=1#e"],
    ["https://пример.рф/a_(x)", "messageEntityUrl", "https://xn--e1afmkfd.xn--p1ai/a_(x)"],
    ["ana@example.org", "messageEntityEmail", "mailto:ana@example.org"],
    ["+351 (21) 345-67 89", "messageEntityPhone", "tel:+351213456789"],
  ];
  const text = `See ${addresses.map(([words]) => words).join(", ")}.`;
  const entities: Written<"Vector<MessageEntity>"> = addresses.map(([words, _]) => ({
    _,
    offset: text.indexOf(words),
    length: words.length,
  }));
  write(chat, text, { entities });
  const invitation = write(group, "Bring a cake");
  // Needs the number that the invitation got when it was written, so that message comes first.
  const toMessage = `https://t.me/c/${group.id}/${invitation.id}`;
  write(chat, `Look: ${toMessage}`);

  it("open in the programs for the web, for mail and for calls", async () => {
    const { page } = ben.user;
    await ben.user.open("Ana Lima");
    // Without a window of its own, the program leaves it to the browser around it.
    await page.evaluate(() => {
      const left: string[] = [];
      Object.assign(window, { left, open: (address: string) => void left.push(address) });
    });
    // Clicks in the order of the table, since the recorded addresses are compared as a list.
    for (const [words] of addresses) await page.getByRole("link", { name: words }).click();
    await expect.poll(() => page.evaluate("left")).toEqual(addresses.map(([, , address]) => address));
  });

  it("to a message lead there", async () => {
    await ben.user.page.getByRole("link", { name: toMessage }).click();
    await ben.user.page.getByRole("heading", { name: "Picnic", level: 1 }).last().waitFor();
    await ben.user.bubble("Bring a cake").waitFor();
  });

  it("that share a look make it the other’s", async () => {
    const { page } = ana.user;
    const button = (name: string) => page.getByRole("button", { name, exact: true });
    // The link travels over the clipboard, which a page may not use without these permissions.
    await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
    await button("Ana Lima").first().click();
    await button("Settings").click();
    await button("Appearance").click();
    await page.getByRole("radio", { name: "Green" }).click();
    await page.getByRole("radio", { name: "Dark" }).click();
    await page.getByRole("button", { name: "Copy theme link" }).click();
    // Copying ends some time after the click. Pasting before this notice could bring something
    // older.
    await page.getByText("copied").waitFor();
    await button("Back").first().click();
    await button("Close").click();
    await ana.user.open("Ben Bauer");
    await ana.user.field.press("Control+V");
    await ana.user.field.press("Enter");

    await ben.user.open("Ana Lima");
    await ben.user.page.getByRole("link", { name: "zelk://theme" }).click();
    await ben.user.page.getByRole("button", { name: "Apply" }).click();
    // Takes the computed colour of one tab as a sample of the whole look, so the test names no
    // colour value itself.
    const look = ({ page: shown }: typeof ben.user) =>
      shown
        .getByRole("navigation")
        .getByRole("button", { name: "Messages" })
        .evaluate((tab) => getComputedStyle(tab).color);
    // Ben's colour is asked for repeatedly, because the theme takes effect some time after the
    // click.
    await expect.poll(() => look(ben.user)).toBe(await look(ana.user));
  });
});
