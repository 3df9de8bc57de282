import { afterEach, expect, test } from "vitest";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { quiet, SimulatedAccount } from "./SimulatedAccount.ts";

// What somebody is writing when the chat changes or ends.

let account: SimulatedAccount;

afterEach(() => account.close());

async function leave(model: ChatViewModel): Promise<void> {
  model.onDisappear();
  model.dispose();
  await quiet();
}

/** Writes something and goes elsewhere; Telegram has it by then. */
async function begin(title: string, text: string, options?: { topicId: number }): Promise<number> {
  const model = await account.open(title, options);
  model.setDraft(text, []);
  await leave(model);
  return model.chatId;
}

/** What somebody finds in the field who opens the chat now. */
async function find(title: string, options?: { topicId?: number; chatId?: number }): Promise<string> {
  const model = await account.open(title, options);
  await quiet();
  const { draftText } = model;
  await leave(model);
  return draftText;
}

const wordsOnDisk = () =>
  account.account.td.preferences.keys().filter((key) => key.startsWith("unfinishedForm"));

const draftOnPhone = (chat_id: number, text: string) =>
  account.client.query({
    "@type": "setChatDraftMessage",
    chat_id,
    draft_message: {
      "@type": "draftMessage",
      content: {
        "@type": "draftMessageContentText",
        text: { "@type": "formattedText", text },
      },
    },
  });

const makeForum = async (chat_id: number, is_forum: boolean) => {
  const { type } = await account.client.query({ "@type": "getChat", chat_id });
  if (type["@type"] !== "chatTypeSupergroup") throw new Error("No supergroup");
  const { supergroup_id } = type;
  await account.client.query({ "@type": "toggleSupergroupIsForum", supergroup_id, is_forum });
};

test.each([
  {
    what: "a group that the user leaves, and joins again",
    title: "Slow Hikers",
    end: (chat_id: number) => account.client.query({ "@type": "leaveChat", chat_id }),
    undo: (chat_id: number) => account.client.query({ "@type": "joinChat", chat_id }),
  },
  {
    what: "a group that becomes a forum for a while",
    title: "Canal Street 14",
    end: (chatId: number) => makeForum(chatId, true),
    undo: (chatId: number) => makeForum(chatId, false),
  },
])("a text isn't lost in $what; later another device may change it", async ({ title, end, undo }) => {
  account = await SimulatedAccount.start();
  const chatId = await begin(title, "Half a sentence");
  await end(chatId);
  await quiet();
  expect(await find(title)).toBe("Half a sentence");
  await undo(chatId);
  await quiet();
  expect(await find(title)).toBe("Half a sentence");
  await draftOnPhone(chatId, "From the phone");
  expect(await find(title)).toBe("From the phone");
  await account.client.query({ "@type": "setChatDraftMessage", chat_id: chatId });
  expect(await find(title)).toBe("");
  expect(wordsOnDisk()).toEqual([]);
});

test("what was thrown away in a group that the user left doesn't come back with it", async () => {
  account = await SimulatedAccount.start();
  const chatId = await begin("Slow Hikers", "Half a sentence");
  await account.client.query({ "@type": "leaveChat", chat_id: chatId });
  const model = await account.open("Slow Hikers");
  model.discardDraft();
  await leave(model);
  await account.client.query({ "@type": "joinChat", chat_id: chatId });
  await quiet();
  expect(await find("Slow Hikers")).toBe("");
  const chat = await account.client.query({ "@type": "getChat", chat_id: chatId });
  expect(chat.draft_message).toBeUndefined();
});

test("a text among all topics of a forum is there in the next run; one from another device wins over it", async () => {
  account = await SimulatedAccount.start();
  const forum = "Community Garden";
  await begin(forum, "Half a sentence");
  expect(await find(forum)).toBe("Half a sentence");
  account.close();
  account = await SimulatedAccount.start({}, account);
  expect(await find(forum)).toBe("Half a sentence");
  const chatId = account.chatId(forum);
  await draftOnPhone(chatId, "From the phone");
  await makeForum(chatId, false);
  await quiet();
  expect(await find(forum)).toBe("From the phone");
});

test("a text in a secret chat outlives its end", async () => {
  account = await SimulatedAccount.start();
  const secret_chat_id = 31;
  const { id: chatId } = await account.client.query({ "@type": "createSecretChat", secret_chat_id });
  const model = await account.open("Canal Street 14", { chatId });
  model.setDraft("Half a secret", []);
  await leave(model);
  await account.client.query({ "@type": "closeSecretChat", secret_chat_id });
  const again = await account.open("Canal Street 14", { chatId });
  await quiet();
  expect([again.canSendMessages, again.draftText]).toEqual([false, "Half a secret"]);
});

test.each([
  { what: "topic", where: { topicId: 3 } },
  { what: "whole forum", where: {} },
])(
  "the new text of a message that was deleted waits in its own topic, not in the $what opened next",
  async ({ where }) => {
    account = await SimulatedAccount.start();
    const forum = "Community Garden";
    const topic = { topicId: 2 };
    const model = await account.open(forum, topic);
    await model.sendText({ text: "My beans", entities: [] });
    await quiet();
    const own = model.messages.at(-1)!;
    model.setEdit(own);
    model.setDraft("My better beans", []);
    await leave(model);
    const { chatId: chat_id } = model;
    await account.client.query({ "@type": "deleteMessages", chat_id, message_ids: [own.id], revoke: true });
    expect(await find(forum, where)).toBe("");
    expect(await find(forum, topic)).toBe("My better beans");
  },
);
