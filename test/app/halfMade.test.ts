/*
 * Fills the forms of a table halfway, leaves them in different ways and checks that what was
 * written is still there, or is gone once thrown away. Both tests share one page that is opened
 * once, so they close what they opened before going on. A form is described by how it opens and by
 * the texts of its fields; write, holds and isOpen work from that description, and treat a form
 * without fields as one in which a person is chosen.
 */
import type { Page } from "playwright-core";
import { beforeAll, expect, it } from "vitest";
import type { PageName } from "../../src/navigation/Pages.ts";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { getsKeyboard } from "../support/getsKeyboard.ts";

declare const program: Program;

let page: Page;

/**
 * Several open pages may have a button of the same name; the last in the document is taken.
 */
const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true }).last();
const field = (name: string | RegExp) => page.getByRole("textbox", { name }).last();
const person = () => page.getByRole("option", { name: "Ana Ferreira", exact: true }).last();

const group = { chatId: -1_001_420_000_014, title: "Canal Street 14" };

/**
 * Every page is given the same group, whether it needs a chat or not; the cast to never lets one
 * call serve pages with different arguments.
 */
const open = (name: PageName) =>
  page.evaluate(([given, about]) => program.open(given, about as never), [name, group] as const);

interface Form {
  readonly open: () => Promise<void>;
  /** Before it takes words. */
  readonly begin?: () => Promise<void>;
  /** By the names of its fields; without any, people are chosen. */
  readonly words?: Readonly<Record<string, string>>;
  /** Each field has a button of its own. */
  readonly areApart?: boolean;
  /** Goes back unasked: what was written there is in use at once, or is there again. */
  readonly staysAnyway?: boolean;
}

/**
 * For forms behind a row of another page. It returns a function, so nothing is opened while the
 * table is built and page isn't set yet.
 */
const row = (name: PageName, title: string) => async () => {
  await open(name);
  await page.getByText(title, { exact: true }).last().click();
};

/** What the user makes on pages of their own. Forms for chats have tests beside the composer's. */
const forms: Readonly<Record<string, Form>> = {
  proxy: {
    open: () => open("proxyEdit"),
    words: { Server: "proxy.example", Port: "1080", Username: "ana", Password: "secret" },
  },
  credentials: {
    open: () => open("apiCredentials"),
    begin: () => page.getByRole("switch", { name: "Custom Client API" }).click(),
    words: { api_id: "123", api_hash: "0123abc" },
  },
  keywords: {
    open: () => open("keywordBlocker"),
    words: { "Enter keyword": "lottery", "Keyword list URL": "https://lists.example/1" },
    areApart: true,
  },
  bio: { open: row("editProfile", "Bio"), words: { "Edit bio": "Likes soup, hot" } },
  "a group's name": {
    open: row("groupManagement", "Group name"),
    words: { "Group name": "Canal Street 15" },
  },
  channel: {
    open: () => open("createChannel"),
    words: { "Channel name": "Birds", Description: "One a week" },
  },
  group: { open: () => open("createGroup") },
  members: { open: () => open("addMembers") },
  folder: {
    async open() {
      await open("chatFolders");
      await button("New folder").click();
    },
    words: { "Folder name": "Home" },
  },
  post: { open: () => open("newPost"), words: { "Share something…": "Free lemons" }, staysAnyway: true },
  summaries: {
    open: () => open("summarySettings"),
    words: { "API base URL": "https://ai.example/v1", "API key": "sk-1", Model: "small" },
    staysAnyway: true,
  },
};

/**
 * The order of the entries is the order of writing. Without words the list is empty, by which the
 * other functions know that people are chosen.
 */
const fieldsOf = ({ words = {} }: Form) =>
  Object.entries(words).map(([name, text]) => ({ at: field(name), text }));

/** With Enter from each field to the next one: it finishes nothing before the last. */
async function write(form: Form): Promise<void> {
  const fields = fieldsOf(form);
  await form.begin?.();
  if (fields.length === 0) await person().click();
  for (const [index, { at, text }] of fields.entries()) {
    // The other fields get no focus from here: Enter in the one before has to bring them the
    // keyboard.
    if (index === 0 || form.areApart) await at.focus();
    await getsKeyboard(at);
    // Selected, so that the new text replaces what the field already held.
    await at.selectText();
    await page.keyboard.insertText(text);
    // The four fields of the proxy get three Enters; one after the last would finish the form.
    if (!form.areApart && index < fields.length - 1) await page.keyboard.press("Enter");
  }
}

async function holds(form: Form): Promise<boolean> {
  const fields = fieldsOf(form);
  if (fields.length === 0) return (await person().getAttribute("aria-selected")) === "true";
  const texts = await Promise.all(fields.map(({ at }) => at.inputValue()));
  return texts.every((text, index) => text === fields[index]!.text);
}

const question = () => page.getByRole("alertdialog").filter({ hasText: "Discard" });
/**
 * isVisible answers at once and says false for what isn't there, so callers poll it.
 */
const isOpen = (form: Form) => (fieldsOf(form)[0]?.at ?? person()).isVisible();

const waysBack: readonly (() => Promise<unknown>)[] = [
  () => page.keyboard.press("Escape"),
  () => page.evaluate(() => history.back()),
  () =>
    page
      .getByRole("button", { name: /^(Back|Cancel)$/ })
      .last()
      .click(),
];

/** As a tapped notification does. */
const openChat = () =>
  page.evaluate(() => {
    const { chats, chatDeepLinks } = program.models!.openAccounts.active;
    const { chatId, title } = chats.list("main")[0]!;
    chatDeepLinks.openChat({ chatId, title });
  });

/**
 * Waits for the phone number's field before cancelling, so the other view has really been shown in
 * between.
 */
async function lookAtOtherAccount(): Promise<void> {
  await page.evaluate(() => program.models!.accounts.addAccount(program.models!.auth));
  await field("Phone number").waitFor();
  await page.evaluate(() => program.models!.accounts.cancelAddAccount(program.models!.auth));
  await ready();
}

beforeAll(async () => {
  page = await openProgram({ simulator: { answers: {}, history: 300 } }, { reducedMotion: "reduce" });
  // Without a graphics card they take most of the time.
  await page.addStyleTag({ content: "* { backdrop-filter: none !important }" });
  // ready is defined further down, which works because this runs after the whole module has been
  // evaluated.
  await ready();
});

const ready = () => page.getByRole("option").filter({ hasText: group.title }).first().waitFor();

/** All ways back are one road, and so are those elsewhere: each form takes the next ones. */
const ways = Object.entries(forms).map(([name, form], index) => ({
  name,
  form,
  goBack: waysBack[index % waysBack.length]!,
  goElsewhere: [openChat, lookAtOtherAccount][index % 2]!,
}));

it("asks before it is thrown away, and is there again in another layout and in the next run", async () => {
  // With three ways back and two elsewhere, the first six forms go through all six pairs: the
  // first has Escape and a chat, the second has history and the other account. Each form is left
  // half written before the next one opens.
  for (const { name, form, goBack, goElsewhere } of ways) {
    await form.open();
    await write(form);
    if (!form.staysAnyway) {
      await goBack();
      await question().waitFor();
      // Escape answers the question here, not the form: the question goes away and the texts stay.
      await page.keyboard.press("Escape");
      await question().waitFor({ state: "detached" });
      expect(await holds(form), name).toBe(true);
    }
    await goElsewhere();
  }
  await page.setViewportSize({ width: 1280, height: 800 });
  // What the program hands over on leaving is kept by the test across the reload, which wipes the
  // page's memory, and is given to the next start.
  const rest = await page.evaluate(() => program.leave());
  await page.reload();
  await page.waitForFunction(() => "program" in window);
  await page.evaluate((given) => program.start(given), rest);
  await ready();
  for (const { name, form } of ways) {
    await form.open();
    await expect.poll(() => holds(form), { message: name }).toBe(true);
    // After the restart the form still counts as changed, so Escape brings up the question, except
    // for those that stay anyway.
    await page.keyboard.press("Escape");
    if (form.staysAnyway) continue;
    await question().getByRole("button", { name: "Discard" }).click();
    await question().waitFor({ state: "detached" });
    await page.evaluate(() => program.closePages());
    await form.open();
    // Waits for the form first, as holds is asked just once after it.
    await expect.poll(() => isOpen(form), { message: name }).toBe(true);
    expect(await holds(form), name).toBe(false);
    // Nothing was made there.
    await page.keyboard.press("Escape");
    await expect.poll(() => isOpen(form), { message: name }).toBe(false);
    await page.evaluate(() => program.closePages());
  }
});

it("is over once Enter in the last field has finished it", async () => {
  for (const name of ["proxy", "a group's name", "folder"]) {
    const form = forms[name]!;
    await form.open();
    await write(form);
    await page.keyboard.press("Enter");
    await expect.poll(() => isOpen(form), { message: name }).toBe(false);
    // A draft left over from the finished form would make Escape ask, and the form would stay
    // open.
    await form.open();
    await expect.poll(() => isOpen(form), { message: name }).toBe(true);
    await page.keyboard.press("Escape");
    await expect.poll(() => isOpen(form), { message: name }).toBe(false);
    await page.evaluate(() => program.closePages());
  }
});
