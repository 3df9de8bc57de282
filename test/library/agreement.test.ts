import { afterAll, beforeAll, expect, it } from "vitest";
import type { $Function, chatFolderInfo, textEntity } from "../../protocol/generated/td.ts";
import { createSimulator } from "../../simulator/createSimulator.ts";
import { TdError } from "../../src/tdlib/TdError.ts";
import { TdJson } from "../../src/tdlib/TdJson.ts";
import type { TdObject } from "../../src/tdlib/TdObject.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { ClientHub } from "./ClientHub.ts";
import { createFolder, mainList, questions, text, textMessage } from "./questions.ts";
import { seeded } from "./seededAccount.ts";
import { TestClient } from "./TestClient.ts";
import { withSignedInLibrary } from "./withLibrary.ts";

/** A signed-in client, and its private chat with a contact that has at least 30 messages. */
interface Subject {
  readonly td: TestClient;
  readonly chatId: number;
}

/** What comes back, be it an answer or a refusal. */
async function ask(td: TestClient, request: $Function): Promise<TdObject> {
  try {
    return await td.query(request);
  } catch (error) {
    if (!(error instanceof TdError)) throw error;
    return { code: error.code, message: error.message };
  }
}

async function history({ td, chatId }: Subject, from: number, offset: number, limit: number) {
  const answer = await ask(td, {
    "@type": "getChatHistory",
    chat_id: chatId,
    from_message_id: from,
    offset,
    limit,
    only_local: true,
  });
  return TdJson.objects(answer, "messages")?.map((message) => TdJson.integer(message, "id") ?? 0) ?? answer;
}

/** In these both must find the same entities. */
const texts = [
  "🙂 @durov #tag, #1 #1a https://example.org/a?b=c. a@b.de /start $USD (example.com) t.me/abc 12:30",
  "foo.bar file.txt http://localhost/x http://127.0.0.1:80/x (https://x.com/a_(b)) www.x.com/a)",
  "https://x.com? HTTPS://EXAMPLE.ORG/Foo example.org:8080/x https://x.com/a, https://x.com/ x.com.",
  "tg://resolve?domain=x ton://transfer/abc ftp://x.com/a https://пример.рф/ä a.b@c.com, x@y",
  "#tag #a_b #日本 a#b @abc @a_b1 x@abcd /start@bot a/b /a/b $usd 4111111111111111 +49 170 1234567",
  "1:23 1:2 12:34:56 1:99 a1:23 100:00",
];

/** Pages around the message at a place, counted from the newest; -1 for no message at all. */
const pages: [index: number, offset: number, limit: number][] = [
  [-1, 0, 3],
  [-1, -1, 5],
  [5, 0, 3],
  [5, -1, 1],
  [5, -2, 5],
  [5, -5, 5],
  [5, -9, 10],
  [0, -3, 5],
  [5, -3, 2],
  [5, 1, 3],
  [5, 0, 0],
  [5, -100, 101],
];

describeLibrary("the simulator and the real library", () => {
  const faults: string[] = [];
  const simulator = createSimulator({ latency: 20, onFault: (fault) => faults.push(fault) });
  const simulated = new TestClient(new ClientHub(simulator), "/simulated");
  let simulatedChat = 0;

  beforeAll(async () => {
    await simulated.start();
    // The other account has none.
    for (const chat_folder_id of [2, 3, 4, 5])
      await simulated.query({ "@type": "deleteChatFolder", chat_folder_id, leave_chat_ids: [] });
    await simulated.query({ "@type": "loadChats", chat_list: mainList, limit: 1000 });
    simulatedChat = await findLongPrivateChat(simulated);
  });
  afterAll(() => {
    simulator.close();
    expect(faults).toEqual([]);
  });

  /** Runs the same on both; what it returns must be equal. */
  async function compare(run: (subject: Subject) => Promise<unknown>): Promise<void> {
    await withSignedInLibrary(async (td) => {
      await writeHistory(td, seeded.anna.id);
      const real = await run({ td, chatId: seeded.anna.id });
      expect(await run({ td: simulated, chatId: simulatedChat })).toEqual(real);
    });
  }

  it("answer single requests alike", () =>
    compare(async (subject) => {
      const answers: Record<string, TdObject> = {};
      const newest = (await history(subject, 0, 0, 1)) as number[];
      for (const [name, request] of Object.entries(questions(subject.chatId, newest[0]!))) {
        answers[name] = await ask(subject.td, request);
      }
      return answers;
    }));

  it("find the same in texts", () =>
    compare(async ({ td }) => {
      const results: unknown[] = [];
      for (const value of texts) {
        const { entities } = await td.query({ "@type": "getTextEntities", text: value });
        results.push(
          (entities as textEntity[]).map(({ offset, length, type }) => [
            value.slice(offset, offset + length),
            type,
          ]),
        );
      }
      return results;
    }));

  it("describe a chat and its people with the same fields", async () => {
    const ask = async ({ td, chatId }: Subject) => [
      kinds(await td.query({ "@type": "getChat", chat_id: chatId })),
      kinds(await td.query({ "@type": "getUser", user_id: chatId })),
      kinds(await td.query({ "@type": "getMe" })),
    ];
    const answer = await ask({ td: simulated, chatId: simulatedChat });
    await withSignedInLibrary(async (td) => {
      // The simulated ones may have more: a photo, a status.
      expect(answer).toMatchObject(await ask({ td, chatId: seeded.anna.id }));
    });
  });

  it("cut the same pages out of a history", () =>
    compare(async (subject) => {
      const newest = await history(subject, 0, 0, 30);
      if (!Array.isArray(newest)) return newest;
      const results: unknown[] = [];
      for (const [index, offset, limit] of pages) {
        const page = await history(subject, newest[index] ?? 0, offset, limit);
        results.push([
          index,
          offset,
          limit,
          Array.isArray(page) ? page.map((id) => newest.indexOf(id)) : page,
        ]);
      }
      return results;
    }));

  it("keep a draft alike", () =>
    compare(async (subject) => {
      const { td, chatId } = subject;
      td.takeUpdates();
      const content = { "@type": "draftMessageContentText", text: text(" Not yet ") } as const;
      const draft_message = { "@type": "draftMessage", content } as const;
      await td.query({ "@type": "setChatDraftMessage", chat_id: chatId, draft_message });
      const kept = await td.query({ "@type": "getChat", chat_id: chatId });
      await td.query({ "@type": "setChatDraftMessage", chat_id: chatId });
      return { kept: comparable(kept.draft_message, subject), updates: updatesOf(subject) };
    }));

  it("keep a folder alike", () =>
    compare(async (subject) => {
      const { td, chatId } = subject;
      const created = await td.query(createFolder("Close", { included_chat_ids: [chatId], color_id: 3 }));
      const { id: chat_folder_id } = created as chatFolderInfo;
      const chat_list = { "@type": "chatListFolder", chat_folder_id } as const;
      const results = [
        created,
        await ask(td, { "@type": "getChatFolder", chat_folder_id }),
        await ask(td, { "@type": "loadChats", chat_list, limit: 10 }),
        await ask(td, { "@type": "getChats", chat_list, limit: 10 }),
        await ask(td, { "@type": "loadChats", chat_list, limit: 10 }),
        await ask(td, { "@type": "deleteChatFolder", chat_folder_id, leave_chat_ids: [] }),
        await ask(td, { "@type": "getChatFolder", chat_folder_id }),
      ];
      return results.map((result) => comparable(result, subject));
    }));

  it("change a chat's place and marks alike", () =>
    compare(async (subject) => {
      const { td, chatId: chat_id } = subject;
      const archive = { "@type": "chatListArchive" } as const;
      const muted = { use_default_mute_for: false, mute_for: 1000, use_default_sound: true } as const;
      const changes: $Function[] = [
        { "@type": "toggleChatIsPinned", chat_list: mainList, chat_id, is_pinned: true },
        { "@type": "toggleChatIsPinned", chat_list: mainList, chat_id, is_pinned: false },
        { "@type": "toggleChatIsMarkedAsUnread", chat_id, is_marked_as_unread: true },
        { "@type": "toggleChatIsMarkedAsUnread", chat_id, is_marked_as_unread: false },
        {
          "@type": "setChatNotificationSettings",
          chat_id,
          notification_settings: { "@type": "chatNotificationSettings", ...muted },
        },
        { "@type": "addChatToList", chat_id, chat_list: archive },
        { "@type": "addChatToList", chat_id, chat_list: mainList },
      ];
      const results: unknown[] = [];
      for (const change of changes) {
        td.takeUpdates();
        results.push([change["@type"], await ask(td, change), updatesOf(subject)]);
      }
      return results;
    }));

  it("delete messages alike", () =>
    compare(async (subject) => {
      const { td, chatId: chat_id } = subject;
      const ids = await history(subject, 0, 0, 3);
      td.takeUpdates();
      const message_ids = (ids as number[]).slice(0, 2);
      const answer = await ask(td, { "@type": "deleteMessages", chat_id, message_ids, revoke: true });
      const left = await history(subject, 0, 0, 1);
      return [
        answer,
        (left as number[])[0] === (ids as number[])[2],
        updatesOf(subject).map(({ type }) => type),
      ];
    }));

  it("send a text alike", () =>
    compare(async (subject) => {
      const { td, chatId } = subject;
      td.takeUpdates();
      const sent = await td.query({
        "@type": "sendMessage",
        chat_id: chatId,
        input_message_content: textMessage("  Look at https://example.org/  "),
      });
      return { sent: comparable(sent, subject), updates: updatesOf(subject) };
    }));
});

/** The updates on the subject's chat since they were last taken, but for the unread count, which differs. */
function updatesOf(subject: Subject): { type: unknown; update: unknown }[] {
  return subject.td
    .takeUpdates()
    .filter((update) => update["@type"] !== "updateChatReadInbox")
    .filter((update) => (update.chat_id ?? TdJson.obj(update, "message")?.chat_id) === subject.chatId)
    .map((update) => ({ type: update["@type"], update: comparable(update, subject) }));
}

/** Replaces what differs between two accounts: ids, times and the order that follows from them. */
function comparable(value: unknown, subject: Subject): unknown {
  if (Array.isArray(value)) return value.map((one) => comparable(one, subject));
  if (value === subject.chatId) return "the chat";
  if (typeof value !== "object" || value === null) return value;
  return Object.fromEntries(
    Object.entries(value)
      .filter(([key]) => key !== "@client_id")
      .map(([key, inner]) => [key, accountsOwn.has(key) && inner !== 0 ? key : comparable(inner, subject)]),
  );
}
const accountsOwn = new Set(["id", "user_id", "date", "order", "last_message", "sending_id"]);

/** What kind of value each field has; lists are not looked into. */
function kinds(value: unknown): unknown {
  if (Array.isArray(value)) return "list";
  if (typeof value === "string") return /^-?\d+$/.test(value) ? "number as text" : "text";
  if (typeof value !== "object" || value === null) return typeof value;
  return Object.fromEntries(
    Object.entries(value)
      .filter(([key]) => !["last_message", "status", "usernames"].includes(key))
      .map(([key, inner]) => [key, key === "phone_number" ? "text" : kinds(inner)]),
  );
}

async function findLongPrivateChat(td: TestClient): Promise<number> {
  const { chat_ids } = await td.query({ "@type": "getChats", chat_list: mainList, limit: 1000 });
  for (const chat_id of chat_ids as number[]) {
    const { type, positions, last_message } = await td.query({ "@type": "getChat", chat_id });
    const isPinned = (positions as TdObject[]).some((position) => position.is_pinned);
    if (isPinned || (type as TdObject)["@type"] !== "chatTypePrivate") continue;
    const user = await td.query({ "@type": "getUser", user_id: chat_id });
    if (user.is_contact !== true) continue;
    const from_message_id = (last_message as TdObject).id as number;
    const page = { chat_id, from_message_id, offset: 0, limit: 30, only_local: false };
    const { messages } = await td.query({ "@type": "getChatHistory", ...page });
    if ((messages as unknown[]).length === 30) return chat_id;
  }
  throw new Error("The simulator has no long chat with a contact");
}

async function writeHistory(td: TestClient, chatId: number): Promise<void> {
  for (let count = 1; count <= 30; count += 1) {
    const user_id = count % 3 === 0 ? seeded.me.id : chatId;
    await td.query({
      "@type": "addLocalMessage",
      chat_id: chatId,
      sender_id: { "@type": "messageSenderUser", user_id },
      disable_notification: true,
      input_message_content: textMessage(`Message ${count}`),
    });
  }
}
