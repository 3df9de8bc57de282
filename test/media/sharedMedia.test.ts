import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import type { AnswerRule } from "../../simulator/AnswerRules.ts";
import { SharedMedia } from "../../src/media/shared/SharedMedia.ts";
import { SimulatedAccount } from "../chat/SimulatedAccount.ts";

const photoTab = 0;
const fileTab = 1;
const answers: Record<string, AnswerRule> = {};

let account: SimulatedAccount;
let media: SharedMedia;

beforeAll(async () => {
  account = await SimulatedAccount.start({ photos: 250, answers });
});

afterAll(() => account.close());

beforeEach(() => {
  for (const name of Object.keys(answers)) delete answers[name];
});

/** The media of a chat, or of all chats. */
function open(tab: number, title = ""): SharedMedia {
  const chatId = title ? account.chatId(title) : 0;
  media = new SharedMedia({ account: account.account, chatId, title, tab });
  return media;
}

function until(holds: () => boolean): Promise<void> {
  return new Promise((resolve) => {
    const look = () => {
      if (!holds()) return;
      subscription.dispose();
      resolve();
    };
    const subscription = media.addListener(look);
    look();
  });
}

async function loadAll(): Promise<void> {
  while (media.search.state !== "complete") {
    media.retry();
    await until(() => media.search.state !== "loading");
  }
}

const idsOf = ({ items }: SharedMedia) => new Set(items.map(({ chatId, id }) => `${chatId}:${id}`)).size;

test("finds everything, page after page", async () => {
  open(photoTab, "Photo diary");
  await loadAll();
  expect([media.items.length, idsOf(media)]).toEqual([250, 250]);

  open(fileTab);
  await loadAll();
  const { total_count } = await account.client.query({
    "@type": "searchMessages",
    filter: { "@type": "searchMessagesFilterDocument" },
    limit: 1,
  });
  expect([media.items.length, idsOf(media)]).toEqual([total_count, total_count]);
});

test("keeps what it has when a page fails, and goes on from there", async () => {
  open(photoTab, "Photo diary");
  await until(() => media.search.state === "idle");
  answers.searchChatMessages = { refused: 1, error: "500 Busy" };
  media.retry();
  await until(() => media.search.state === "failed");
  expect(media.items.length).toBe(80);
  delete answers.searchChatMessages;
  await loadAll();
  expect(idsOf(media)).toBe(250);
});

test("shows only what the latest search found, however late the others answer", async () => {
  open(fileTab, "Scrapbook");
  await until(() => media.search.state === "complete");
  answers.searchChatMessages = { takes: 900 };
  media.type("notes");
  await until(() => media.search.state === "loading");
  answers.searchChatMessages = { takes: 0 };
  media.type("garden");
  await until(() => media.search.state === "complete");
  await new Promise((resolve) => setTimeout(resolve, 1000));
  expect(media.items.map(({ document }) => document?.fileName)).toEqual([expect.stringMatching(/^Garden/)]);
  // By the name of who sent it, which Telegram doesn't look at.
  media.type("novotný");
  await until(() => media.search.state === "complete" && media.items[0]?.document?.fileName === "notes.txt");
});

test("knows which files are here, and frees their space", async () => {
  open(fileTab, "Scrapbook");
  await until(() => media.search.state === "complete");
  media.setFileFilter("downloaded");
  expect(media.items).toEqual([]);
  media.setFileFilter("notDownloaded");
  const message = media.items[0]!;
  await account.account.files.path(message.document!.file!.id);
  media.setFileFilter("downloaded");
  expect(media.items).toEqual([message]);

  const unknown = { ...message, document: { ...message.document!, file: { id: 99_999 } } };
  await expect(media.deleteLocalCopy(unknown)).rejects.toThrow();
  await media.deleteLocalCopy(message);
  expect(media.items).toEqual([]);
  expect(media.fileState(message)).toMatchObject({ downloadedSize: 0, totalSize: message.document!.size });
});

test("what is deleted meanwhile goes from the list, and nothing else", async () => {
  open(photoTab, "Scrapbook");
  await until(() => media.search.state === "complete");
  const ids = () => media.items.map(({ id }) => id);
  const [first, ...others] = ids();
  const news = { chat_id: account.chatId("Scrapbook"), message_ids: [first], is_permanent: true };
  account.tell({ "@type": "updateDeleteMessages", ...news, from_cache: true });
  account.tell({ "@type": "updateDeleteMessages", ...news, chat_id: 1 });
  expect(ids()).toEqual([first, ...others]);
  account.tell({ "@type": "updateDeleteMessages", ...news, from_cache: false });
  expect(ids()).toEqual(others);
});

test("looks for names among everything before it says that there is no more", async () => {
  open(photoTab, "Photo diary");
  await until(() => media.state === "idle");
  media.type("diary photo");
  await until(() => media.state !== "loading" && media.search.state === "complete");
  while (media.state !== "complete") {
    media.retry();
    await until(() => media.state !== "loading");
  }
  expect([media.items.length, idsOf(media)]).toEqual([250, 250]);
});
