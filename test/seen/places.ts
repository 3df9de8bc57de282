/*
 * Maps names to ways of bringing a freshly opened English program into a certain state. An entry
 * takes the page and clicks through it or runs a script in it, and inOrder chains such steps, so a
 * message's menu is reached through its chat. Buttons and messages are found by their English
 * words, so the language may change only after an entry has run. The forms join the table under a
 * prefix.
 */
import type { Page } from "playwright-core";
import type { Program } from "../chats/programPage.tsx";
import { forms } from "../forms/forms.ts";

/**
 * Exists in the page alone, so only functions handed to `evaluate` can use it.
 */
declare const program: Program;

type Open = (page: Page) => Promise<unknown>;

const inOrder =
  (...steps: readonly Open[]): Open =>
  async (page) => {
    for (const step of steps) await step(page);
  };

/**
 * Takes the last match, as a name may occur more than once.
 */
const press =
  (name: string | RegExp): Open =>
  (page) =>
    page.getByRole("button", { name, exact: true }).last().click();

const openChat =
  (title: string): Open =>
  async (page) => {
    await page.getByRole("option").filter({ hasText: title }).first().click();
    // The menu of a message needs a row to click.
    await page.locator("[data-bubble-row]").last().waitFor();
  };
const friend = openChat("Ana Ferreira");

const openMenu: Open = async (page) => {
  const message = page.locator("[data-bubble-row]").filter({ hasText: "The kiln is open" }).last();
  await message.locator("[class*=content]").first().click({ button: "right" });
  await page.getByRole("menuitem").first().waitFor();
};
const choose =
  (item: string): Open =>
  (page) =>
    page.getByRole("menuitem", { name: item, exact: true }).click();

const ring: Open = async (page) => {
  // The key is made outside and passed in, because the page has no Buffer.
  await page.evaluate(async (key) => {
    const { user_ids } = await program.models!.client.query({ "@type": "getContacts" });
    const call = { id: "1", what: "rings", userId: user_ids[0], isVideo: true, versions: [], key };
    // A channel object doesn't hear its own messages, but others of that name do, even in the same
    // page.
    new BroadcastChannel("calls").postMessage(call);
  }, Buffer.alloc(256).toString("base64"));
  await page.getByRole("button", { name: "Decline" }).waitFor();
};

const lock: Open = (page) =>
  page.evaluate(async () => {
    const { appLock } = program.models!;
    await appLock.setPin("1234");
    appLock.lock();
  });

/** What no page opens by its name, or what opens over one, in the English program. */
export const places: Readonly<Record<string, Open>> = {
  // The program as it starts, with nothing opened.
  chats: async () => {},
  contacts: press(/^Contacts/),
  moments: press(/^Moments/),
  drawer: (page) => page.locator('header button[class*="avatar"]').first().click(),
  "menu of a chat": (page) => page.getByRole("option").first().click({ button: "right" }),
  "menu for new chats": press("Add friend/group"),
  chat: friend,
  channel: openChat("City Trams"),
  "menu of a message": inOrder(friend, openMenu),
  answer: inOrder(friend, openMenu, choose("Quote")),
  selection: inOrder(friend, openMenu, choose("Select multiple")),
  "question before deleting": inOrder(friend, openMenu, choose("Delete")),
  functions: inOrder(friend, press("More")),
  emoji: inOrder(friend, press(/Emoji/)),
  stickers: inOrder(friend, press(/Sticker/)),
  voice: inOrder(friend, press(/^Voice/)),
  camera: inOrder(friend, press("Camera")),
  call: ring,
  "call that ends": inOrder(ring, press("Accept")),
  "locked program": lock,
  ...Object.fromEntries(Object.entries(forms).map(([name, { open }]) => [`form: ${name}`, open])),
};
