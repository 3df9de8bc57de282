import { afterAll, beforeAll, expect, it } from "vitest";
import type { $Function } from "../../protocol/generated/td.ts";
import { createSimulator } from "../../simulator/createSimulator.ts";
import { TdError } from "../../src/tdlib/TdError.ts";
import { TdJson } from "../../src/tdlib/TdJson.ts";
import type { TdObject } from "../../src/tdlib/TdObject.ts";
import { ClientHub } from "./ClientHub.ts";
import { seeded } from "./seededAccount.ts";
import { TestClient } from "./TestClient.ts";
import { describeLibrary, withSignedInLibrary } from "./withLibrary.ts";

/** A signed-in client, and its private chat with a contact that has at least 30 messages. */
interface Subject {
  readonly td: TestClient;
  readonly chatId: number;
}

const text = (value: string) => ({ "@type": "formattedText", text: value, entities: [] }) as const;
const textMessage = (value: string) => ({ "@type": "inputMessageText", text: text(value) }) as const;
const mainList = { "@type": "chatListMain" } as const;
const unknownId = 987_654_321;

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

const folder = (name: string, more: object = {}): $Function => ({
  "@type": "createChatFolder",
  folder: { "@type": "chatFolder", name: { "@type": "chatFolderName", text: text(name) }, ...more },
});

/** Requests that both must refuse in the same words, or answer with the same. */
const requests: Record<string, (subject: Subject) => $Function> = {
  "an unknown chat": () => ({ "@type": "getChat", chat_id: unknownId }),
  "an unknown chat opened": () => ({ "@type": "openChat", chat_id: unknownId }),
  "an unknown user": () => ({ "@type": "getUser", user_id: unknownId }),
  "an unknown supergroup": () => ({ "@type": "getSupergroup", supergroup_id: unknownId }),
  "an unknown message": ({ chatId }) => ({
    "@type": "getMessageLocally",
    chat_id: chatId,
    message_id: 7 * 2 ** 20,
  }),
  "an unknown folder": () => ({ "@type": "getChatFolder", chat_folder_id: 999 }),
  "an unknown folder's chats": () => ({
    "@type": "getChats",
    chat_list: { "@type": "chatListFolder", chat_folder_id: 999 },
    limit: 10,
  }),
  "no chats wanted": () => ({ "@type": "getChats", chat_list: mainList, limit: 0 }),
  "a blank text sent": ({ chatId }) => ({
    "@type": "sendMessage",
    chat_id: chatId,
    input_message_content: textMessage(" \n "),
  }),
  "nothing sent": ({ chatId }) => ({ "@type": "sendMessage", chat_id: chatId }),
  "a message sent to an unknown chat": () => ({
    "@type": "sendMessage",
    chat_id: unknownId,
    input_message_content: textMessage("x"),
  }),
  "a folder without a name": () => folder("", { include_contacts: true }),
  "a folder without chats": () => folder("Empty"),
  "a code after signing in": () => ({ "@type": "checkAuthenticationCode", code: "12345" }),
  "an unknown option": () => ({ "@type": "getOption", name: "x_unknown" }),
  "an option of TDLib's own": () => ({
    "@type": "setOption",
    name: "version",
    value: { "@type": "optionValueString", value: "1" },
  }),
  "the version": () => ({ "@type": "getOption", name: "version" }),
  "the link of a message": () => ({ "@type": "getInternalLinkType", link: "https://t.me/durov/12" }),
  "a link to elsewhere": () => ({ "@type": "getInternalLinkType", link: "https://example.org/" }),
  "a proxy with a bad secret": () => ({
    "@type": "addProxy",
    proxy: {
      "@type": "proxy",
      server: "127.0.0.1",
      port: 443,
      type: { "@type": "proxyTypeMtproto", secret: "xyz" },
    },
    enable: false,
  }),
  "entities of a text": () => ({
    "@type": "getTextEntities",
    text: "🙂 @durov #tag, https://example.org/a?b=c. a@b.de /start $USD (example.com) t.me/abc 12:30",
  }),
  "all of Markdown": () => ({
    "@type": "parseMarkdown",
    text: text("🙂 **b** __i__ `c` ||s|| ~~x~~ [l](https://a.de) ```js\nx\n``` **open __both__"),
  }),
  "Markdown of a text": () => ({
    "@type": "getMarkdownText",
    text: {
      "@type": "formattedText",
      text: "bold and code",
      entities: [
        { "@type": "textEntity", offset: 0, length: 4, type: { "@type": "textEntityTypeBold" } },
        { "@type": "textEntity", offset: 9, length: 4, type: { "@type": "textEntityTypeCode" } },
      ],
    },
  }),
  "Markdown without an end": () => ({
    "@type": "parseTextEntities",
    text: "*b",
    parse_mode: { "@type": "textParseModeMarkdown", version: 2 },
  }),
};

/** Pages around the message at a place, counted from the newest; -1 for no message at all. */
const pages: [place: number, offset: number, limit: number][] = [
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
  const simulator = createSimulator({ onFault: (fault) => faults.push(fault) });
  const simulated = new TestClient(new ClientHub(simulator), "/simulated");
  let simulatedChat = 0;

  beforeAll(async () => {
    await simulated.start();
    await simulated.query({ "@type": "loadChats", chat_list: mainList, limit: 1000 });
    simulatedChat = await findLongPrivateChat(simulated);
  });
  afterAll(() => simulator.close());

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
      for (const [name, request] of Object.entries(requests)) {
        answers[name] = await ask(subject.td, request(subject));
      }
      return answers;
    }));

  it("cut the same pages out of a history", () =>
    compare(async (subject) => {
      const newest = await history(subject, 0, 0, 30);
      if (!Array.isArray(newest)) return newest;
      const results: unknown[] = [];
      for (const [place, offset, limit] of pages) {
        const page = await history(subject, newest[place] ?? 0, offset, limit);
        results.push([
          place,
          offset,
          limit,
          Array.isArray(page) ? page.map((id) => newest.indexOf(id)) : page,
        ]);
      }
      return results;
    }));
});

async function findLongPrivateChat(td: TestClient): Promise<number> {
  const { chat_ids } = await td.query({ "@type": "getChats", chat_list: mainList, limit: 1000 });
  for (const chat_id of chat_ids as number[]) {
    const { type } = await td.query({ "@type": "getChat", chat_id });
    if (TdJson.type(type as TdObject) !== "chatTypePrivate") continue;
    const user = await td.query({ "@type": "getUser", user_id: chat_id });
    if (user.is_contact !== true) continue;
    const page = { chat_id, from_message_id: 0, offset: 0, limit: 30, only_local: false };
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
