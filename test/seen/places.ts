import type { Page } from "playwright-core";
import type { Program } from "../chats/programPage.tsx";
import { forms } from "../forms/forms.ts";

declare const program: Program;

type Open = (page: Page) => Promise<unknown>;

const ana = 5020000001;

const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name, exact: true }).last();

const openChat =
  (title: string): Open =>
  async (page) => {
    await page.getByRole("option").filter({ hasText: title }).first().click();
    await page.locator("[data-bubble-row], article").last().waitFor();
  };

const chat =
  (title: string, next: Open): Open =>
  async (page) => {
    await openChat(title)(page);
    await next(page);
  };

const press =
  (...names: readonly (string | RegExp)[]): Open =>
  async (page) => {
    for (const name of names) await button(page, name).click();
  };

const pageThen =
  (name: "settings", next: Open, input: object = {}): Open =>
  async (page) => {
    await page.evaluate(([to, given]) => program.open(to, given), [name, input] as const);
    await next(page);
  };

const messageMenu =
  (text: string, item?: string): Open =>
  async (page) => {
    await page
      .locator("[data-bubble-row]")
      .filter({ hasText: text })
      .last()
      .locator("[class*=content]")
      .first()
      .click({ button: "right" });
    await page.getByRole("menuitem").first().waitFor();
    if (item) await page.getByRole("menuitem", { name: item, exact: true }).click();
  };

const ring: Open = async (page) => {
  const userId = ana;
  const key = Buffer.alloc(256).toString("base64");
  await page.evaluate((news) => new BroadcastChannel("calls").postMessage(news), {
    id: "1",
    what: "rings",
    userId,
    isVideo: true,
    versions: [],
    key,
  });
  await button(page, "Decline").waitFor();
};

/** What opens over pages or takes their place, in the English program. */
export const places: Readonly<Record<string, Open>> = {
  chats: async () => {},
  contacts: press(/^Contacts/),
  moments: press(/^Moments/),
  news: async (page) => {
    await press(/^Moments/)(page);
    await press("Friends' Moments")(page);
  },
  drawer: async (page) => page.locator('header button[class*="avatar"]').first().click(),
  "chat menu": async (page) => page.getByRole("option").first().click({ button: "right" }),
  "new menu": press("Add friend/group"),
  "private chat": openChat("Ana Ferreira"),
  group: openChat("Canal Street 14"),
  "many kinds": pageThen("chat" as never, async () => {}, { chatId: -1_001_420_000_900, title: "Scrapbook" }),
  bot: openChat("Transit app"),
  channel: openChat("City Trams"),
  forum: async (page) => page.getByRole("option").filter({ hasText: "Community Garden" }).first().click(),
  "message menu": chat("Ana Ferreira", messageMenu("The kiln is open")),
  reply: chat("Ana Ferreira", messageMenu("The kiln is open", "Quote")),
  select: chat("Ana Ferreira", messageMenu("The kiln is open", "Select multiple")),
  delete: chat("Ana Ferreira", messageMenu("The kiln is open", "Delete")),
  "chat header menu": chat("Ana Ferreira", press("Chat Info")),
  more: chat("Ana Ferreira", press("More")),
  emoji: chat("Ana Ferreira", press(/Emoji/)),
  stickers: chat("Ana Ferreira", press(/Sticker/)),
  voice: chat("Ana Ferreira", press(/^Voice/)),
  camera: chat("Ana Ferreira", press("Camera")),
  ring,
  talk: async (page) => {
    await ring(page);
    await press("Accept")(page);
    await page.waitForTimeout(500);
  },
  lock: async (page) =>
    page.evaluate(async () => {
      await program.models!.appLock.setPin("1234");
      program.models!.appLock.lock();
    }),
  "choose pin": pageThen("appLockSettings" as never, async (page) => {
    await page.getByRole("switch").last().click();
  }),
  "log out": pageThen("settings", async (page) => {
    await page
      .getByRole("button", { name: /log out/i })
      .last()
      .click();
  }),
  status: pageThen("profile" as never, async () => {}, { userId: ana, name: "Ana" }),
  ...Object.fromEntries(Object.entries(forms).map(([name, { open }]) => [`form: ${name}`, open])),
};
