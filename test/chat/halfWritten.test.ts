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

/** What somebody finds in the field who opens the chat now. */
async function find(title: string, options?: { topicId?: number; chatId?: number }): Promise<string> {
  const model = await account.open(title, options);
  await quiet();
  const { draftText } = model;
  await leave(model);
  return draftText;
}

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
