import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll } from "vitest";
import { importSessionString } from "../../host/tdlib/sessionStrings.ts";
import { encodeSessionString } from "../../protocol/sessionString.ts";
import { TdJson } from "../../src/tdlib/TdJson.ts";
import type { TdObject } from "../../src/tdlib/TdObject.ts";
import { OwnNetwork } from "../telegram/line/OwnNetwork.ts";
import { type SmallTown, smallTown } from "../telegram/smallTown.ts";
import { Telegram } from "../telegram/Telegram.ts";
import { TelegramAccount } from "../telegram/TelegramAccount.ts";
import { ClientHub } from "./ClientHub.ts";
import { IsolatedLibrary } from "./IsolatedLibrary.ts";
import { authKey, markChatListsComplete, seeded, writeSeededDatabase } from "./seededAccount.ts";
import { TestClient } from "./TestClient.ts";

/** One process serves all tests of a file; after a crash the next test gets a new one. */
let running: { library: IsolatedLibrary; hub: ClientHub } | null = null;
afterAll(() => running?.library.close());

function start(): { library: IsolatedLibrary; hub: ClientHub } {
  if (!running) {
    const library = new IsolatedLibrary((error) => {
      started.hub.fail(error);
      if (running === started) running = null;
    });
    const started = { library, hub: new ClientHub(library) };
    running = started;
  }
  return running;
}

/** Runs a test on a client of the real library that has not begun, on an empty directory. */
export async function withLibrary(test: (td: TestClient) => Promise<void>): Promise<void> {
  const directory = mkdtempSync(join(tmpdir(), "zelk-library-"));
  const td = new TestClient(start().hub, directory);
  try {
    await test(td);
  } finally {
    await td.close().catch(() => {});
    rmSync(directory, { recursive: true, force: true });
  }
}

/** The same on a signed-in client that knows what `seeded` lists, with a chat for each. */
export function withSignedInLibrary(test: (td: TestClient) => Promise<void>): Promise<void> {
  return withLibrary(async (td) => {
    writeSeededDatabase(td.databaseFile);
    await td.start();
    const chatCount = await openSeededChats(td);
    await td.close();
    markChatListsComplete(td.databaseFile, chatCount);
    await td.start();
    await td.query({ "@type": "loadChats", chat_list: { "@type": "chatListMain" }, limit: 100 });
    await test(td);
  });
}

/** The same, connected to a small Telegram that knows the same people. */
export function withConnectedLibrary(
  test: (td: TestClient, telegram: TelegramAccount) => Promise<void>,
): Promise<void> {
  return withSignedInLibrary(async (td) => {
    const telegram = new TelegramAccount(seeded.me, start().library.line);
    telegram.addDevice(authKey);
    for (const person of [seeded.anna, seeded.boris, seeded.bot]) telegram.addPerson(person);
    await connect(td);
    await test(td, telegram);
  });
}

/** Runs a test on a client that is signed in to a small town's Telegram, with all chats in its list. */
export function withTown(test: (td: TestClient, town: SmallTown) => Promise<void>): Promise<void> {
  return withLibrary(async (td) => {
    const town = smallTown(new Telegram(start().library.line));
    const { account } = town;
    const session = { dcId: 2, apiId: 12345, userId: account.me, authKey: account.addDevice(), isBot: false };
    importSessionString(encodeSessionString(session), td.databaseFile);
    await td.start();
    await connect(td);
    await test(td, town);
  });
}

async function connect(td: TestClient): Promise<void> {
  const type = { "@type": "proxyTypeSocks5" } as const;
  const proxy = { "@type": "proxy", server: "127.0.0.1", port: OwnNetwork.proxyPort, type } as const;
  // Whoever opens the account hears of it, too.
  const connected = new Promise<void>((resolve) => {
    td.updates.listen((update) => isConnected(update) && resolve());
  });
  await td.query({ "@type": "addProxy", proxy, enable: true });
  await connected;
}

export const isConnected = (update: TdObject): boolean =>
  update["@type"] === "updateConnectionState" &&
  TdJson.obj(update, "state")?.["@type"] === "connectionStateReady";

async function openSeededChats(td: TestClient): Promise<number> {
  const users = [seeded.me, seeded.anna, seeded.boris, seeded.bot];
  for (const { id, firstName } of users) {
    await td.query({ "@type": "createPrivateChat", user_id: id, force: true });
    // Without a message the chat would be in no list.
    await td.query({
      "@type": "addLocalMessage",
      chat_id: id,
      sender_id: { "@type": "messageSenderUser", user_id: id },
      input_message_content: {
        "@type": "inputMessageText",
        text: { "@type": "formattedText", text: `Hello from ${firstName}` },
      },
    });
  }
  await td.query({ "@type": "createBasicGroupChat", basic_group_id: seeded.group.id, force: true });
  for (const { id } of [seeded.supergroup, seeded.channel]) {
    await td.query({ "@type": "createSupergroupChat", supergroup_id: id, force: true });
  }
  return users.length + 3;
}
