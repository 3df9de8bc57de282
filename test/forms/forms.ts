import type { Locator, Page } from "playwright-core";
import type { PageName } from "../../src/navigation/Pages.ts";
import type { Program } from "../chats/programPage.tsx";

declare const program: Program;

export interface Form {
  readonly open: (page: Page) => Promise<unknown>;
  /** Goes back unasked: what was written there is in use at once, or is there again. */
  readonly staysAnyway?: boolean;
  /** What opens it changes it already. */
  readonly isBegun?: boolean;
  /** How it is finished, and what TDLib is asked for then. */
  readonly done?: {
    readonly button: string;
    readonly request: string;
    /** What was refused is elsewhere then. */
    readonly isMoved?: boolean;
  };
}

const group = { chatId: -1_001_420_000_014, title: "Canal Street 14" };

const openPage = (name: PageName) => (page: Page) =>
  page.evaluate(([given, about]) => program.open(given, about as never), [name, group] as const);

const row = (name: PageName, title: string) => async (page: Page) => {
  await openPage(name)(page);
  await page.getByText(title, { exact: true }).last().click();
};

export const openChat = (page: Page) =>
  page.evaluate((target) => program.models!.openAccounts.active.chatDeepLinks.openChat(target), group);

/** False when nothing was left there. What was opens by itself after a new start, or with a tap in its chat. */
async function goOn(page: Page, kind: string, form: Locator): Promise<boolean> {
  const isLeft = await page.evaluate((name) => {
    const { preferences } = program.models!.openAccounts.active.td;
    return preferences.keys().some((key) => key.startsWith(`unfinishedForm.${name}.`));
  }, kind);
  if (!isLeft) return false;
  const waiting = page.getByRole("button", { name: /^Unsent: / });
  await form.or(waiting).first().waitFor();
  // The page may be about to open it.
  await page.waitForTimeout(500);
  if (!(await form.isVisible())) await waiting.click();
  await form.waitFor();
  return true;
}

/** What opens from the composer: one that was left behind opens by itself. */
const fromChat = (button: string, title: string) => async (page: Page) => {
  await openChat(page);
  const form = page.getByRole("heading", { name: title, exact: true });
  const more = page.getByRole("button", { name: "More", exact: true });
  await form.or(more).first().waitFor();
  if (await goOn(page, button.toLowerCase(), form)) return;
  const offer = page.getByRole("button", { name: button, exact: true });
  if (!(await offer.isVisible())) await more.click();
  await offer.click();
};

/** As somebody does who pastes a picture into the field. */
async function openMedia(page: Page): Promise<void> {
  await openChat(page);
  const caption = page.locator("[data-modal] textarea");
  const field = page.locator("[contenteditable=true]").last();
  await field.waitFor();
  if (await goOn(page, "media", caption)) return;
  await field.evaluate((element) => {
    const clipboardData = new DataTransfer();
    clipboardData.items.add(new File(["some notes"], "notes.txt"));
    element.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
  });
  await caption.waitFor();
}

async function openSendDate(page: Page): Promise<void> {
  await openChat(page);
  const field = page.locator("[contenteditable=true]").last();
  await field.fill("Soup at noon");
  await page.getByRole("button", { name: "Schedule message" }).click();
}

/** All that somebody can be in the middle of filling in. */
export const forms: Readonly<Record<string, Form>> = {
  proxy: { open: openPage("proxyEdit") },
  "api access": {
    async open(page) {
      await openPage("apiCredentials")(page);
      await page.getByRole("switch", { name: "Custom Client API" }).last().setChecked(true);
    },
    isBegun: true,
  },
  keywords: { open: openPage("keywordBlocker") },
  name: { open: row("editProfile", "First name"), done: { button: "Save", request: "setName" } },
  username: {
    open: row("editProfile", "Username"),
    done: { button: "Save", request: "setUsername" },
  },
  bio: { open: row("editProfile", "Bio"), done: { button: "Save", request: "setBio" } },
  birthday: { open: row("editProfile", "Birthday"), done: { button: "Done", request: "setBirthdate" } },
  colour: { open: row("editProfile", "Name color"), done: { button: "Save", request: "setAccentColor" } },
  "a group's name": {
    open: row("groupManagement", "Group name"),
    done: { button: "Save", request: "setChatTitle" },
  },
  channel: { open: openPage("createChannel") },
  group: { open: openPage("createGroup") },
  members: { open: openPage("addMembers") },
  folder: {
    async open(page) {
      await openPage("chatFolders")(page);
      await page.getByRole("button", { name: "New folder" }).last().click();
    },
    done: { button: "Create", request: "createChatFolder" },
  },
  post: { open: openPage("newPost"), staysAnyway: true },
  summaries: { open: openPage("summarySettings"), staysAnyway: true },
  translation: { open: openPage("translationSettings"), staysAnyway: true },
  message: { open: openChat, staysAnyway: true },
  poll: { open: fromChat("Poll", "Create poll") },
  checklist: { open: fromChat("Checklist", "New checklist") },
  files: { open: openMedia },
  // It is the chat's draft.
  "long post": { open: fromChat("Rich text", "Rich text"), staysAnyway: true },
  "send date": { open: openSendDate, done: { button: "Schedule", request: "sendMessage", isMoved: true } },
};
