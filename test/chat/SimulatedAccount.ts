import type { AnswerRule } from "../../simulator/AnswerRules.ts";
import { MemoryFileStore } from "../../simulator/core/FileStore.ts";
import type { SimulatorOptions } from "../../simulator/SimulatorOptions.ts";
import { SimulatedBindings } from "../../simulator/testing/SimulatedBindings.ts";
import type { OpenAccounts } from "../../src/app/accounts/OpenAccounts.ts";
import { openTestAccounts } from "../../src/app/testing/openTestAccounts.ts";
import type { PrepareLocalMedia } from "../../src/chat/model/ChatModelServices.ts";
import { ChatViewModel, type ChatViewModelOptions } from "../../src/chat/model/ChatViewModel.ts";
import type { Account } from "../../src/models/Account.ts";
import { installPlatform } from "../../src/platform/Platform.ts";
import { createTestPlatform, type TestPlatform } from "../../src/platform/testing/createTestPlatform.ts";
import { KeywordBlocker } from "../../src/settings/keywords/KeywordBlocker.ts";
import { TdClient } from "../../src/tdlib/TdClient.ts";
import { TdJson } from "../../src/tdlib/TdJson.ts";
import type { TdFunctionName, TdObject } from "../../src/tdlib/TdObject.ts";
import type { TdUpdate } from "../../src/tdlib/TdUpdate.ts";

/** A signed-in account of the simulator, and the conversations opened on it. */
export class SimulatedAccount {
  private readonly models: ChatViewModel[] = [];
  private readonly chats = new Map<string, number>();
  private readonly accounts: OpenAccounts;
  /** What the user doesn't want to read. */
  readonly keywords: KeywordBlocker;
  private readonly services = { ghostMode: { suppressReadReceipts: false } };

  /** Makes a picked file ready to be sent. */
  prepare: PrepareLocalMedia = async ({ path, kind }, _, sendAsFile) => ({
    path,
    kind: sendAsFile ? "document" : kind,
  });

  private constructor(
    private readonly platform: TestPlatform,
    readonly client: TdClient,
    readonly library: SimulatedBindings,
    readonly files: MemoryFileStore,
    readonly answers: Record<string, AnswerRule>,
  ) {
    this.keywords = new KeywordBlocker(platform.preferences);
    this.accounts = openTestAccounts(client, this.keywords, (...file) => this.prepare(...file));
  }

  get account(): Account {
    return this.accounts.active;
  }

  /** What the program remembers of the account and Telegram doesn't have. */
  get kept(): readonly string[] {
    const { preferences } = this.account.td;
    const all = preferences.keys().map((key) => `${key}: ${preferences.get(key)}`);
    return all.filter((entry) => !entry.includes('"isTold":true') && !entry.startsWith("blockedPeople"));
  }

  /** As if TDLib had told it. */
  tell(update: TdObject): void {
    this.account.td.emitLocalUpdate(update as TdUpdate);
  }

  /** Another run of the program finds what the one before it left. */
  static async start(options: SimulatorOptions = {}, before?: SimulatedAccount): Promise<SimulatedAccount> {
    const files = before?.files ?? new MemoryFileStore();
    const answers = {};
    const library = new SimulatedBindings({ files, history: 2000, answers, ...options });
    const stored = before?.platform.preferences;
    const platform = createTestPlatform({
      preferences: Object.fromEntries(stored?.keys().map((key) => [key, stored.get(key)!]) ?? []),
    });
    // The library finds what the page takes in.
    platform.files.takeIn = async (content, name) => {
      const path = `${platform.files.temporaryDirectory}/${name}`;
      await files.write(path, new Uint8Array(await content.arrayBuffer()));
      return path;
    };
    platform.files.delete = (path) => files.remove(path);
    installPlatform(platform);
    const client = new TdClient(library, platform);
    const account = new SimulatedAccount(platform, client, library, files, answers);
    const ready = account.until((update) => update["@type"] === "updateConnectionState");
    await client.start();
    await ready;
    for (const [title, id] of before?.chats ?? []) account.chats.set(title, id);
    const loading = account.loadChats();
    // Who knows the chats from the last run may be in one of them at once.
    if (!before) await loading;
    return account;
  }

  private async loadChats(): Promise<void> {
    for (const list of ["chatListMain", "chatListArchive"] as const) {
      const reply = await this.client.query({
        "@type": "getChats",
        chat_list: { "@type": list },
        limit: 100,
      });
      for (const id of TdJson.integerArray(reply, "chat_ids") ?? []) {
        const chat = await this.client.query({ "@type": "getChat", chat_id: id });
        this.chats.set(String(chat.title), id);
      }
    }
  }

  chatId(title: string): number {
    const id = this.chats.get(title);
    if (id === undefined) throw new Error(`No chat "${title}" among ${[...this.chats.keys()].join(", ")}`);
    return id;
  }

  model(title: string, options: Partial<ChatViewModelOptions> = {}): ChatViewModel {
    const { account, services } = this;
    const model = new ChatViewModel({ chatId: this.chatId(title), account, services, ...options });
    this.models.push(model);
    return model;
  }

  /** The conversation once its first history is there. */
  async open(title: string, options: Partial<ChatViewModelOptions> = {}): Promise<ChatViewModel> {
    const model = this.model(title, options);
    model.onAppear();
    await settled(model, () => model.isInitialLoadDone);
    return model;
  }

  until(fits: (update: TdObject) => boolean): Promise<TdObject> {
    return new Promise((resolve) => {
      const subscription = this.client.subscribe().listen((update) => {
        if (!fits(update)) return;
        subscription.dispose();
        resolve(update);
      });
    });
  }

  /** Telegram says no to every such request from now on. */
  refuse(type: TdFunctionName, message = "REFUSED"): void {
    this.answers[type] = { refused: 1, error: message, isRefusedAtOnce: true };
  }

  allow(type: TdFunctionName): void {
    delete this.answers[type];
  }

  /** What was sent of one kind, in order. */
  sent(type: string): TdObject[] {
    return this.library.sent.filter((request) => request["@type"] === type);
  }

  close(): void {
    for (const model of this.models) model.dispose();
    this.library.dispose();
  }
}

/** Waits until everything under way is done: turns of the program, since time means little on a busy machine. */
export async function quiet(): Promise<void> {
  for (let turn = 0; turn < 20; turn++) await new Promise((resolve) => setTimeout(resolve, 2));
}

/** Waits for notifications of the model until the condition holds. */
export function settled(model: Pick<ChatViewModel, "addListener">, holds: () => boolean): Promise<void> {
  return new Promise((resolve) => {
    if (holds()) return resolve();
    const subscription = model.addListener(() => {
      if (!holds()) return;
      subscription.dispose();
      resolve();
    });
  });
}
