/*
 * Runs the program's own client and models on simulated bindings and turns chats into plain lists
 * of messages for display. Opening has to finish first, as it starts the client and waits for a
 * connection update. A chat is then found by title, its history gathered page by page, and names
 * and answered texts are filled in. Pictures take another path: a download puts the bytes in the
 * file store shared with the simulator, and they are read back from there as object URLs.
 */
import { MemoryFileStore } from "../../simulator/core/FileStore.ts";
import { SimulatedBindings } from "../../simulator/testing/SimulatedBindings.ts";
import { createModels } from "../../src/app/createModels.ts";
import { Broadcast } from "../../src/base/Broadcast.ts";
import type { PictureFiles } from "../../src/components/pictures/PictureFiles.ts";
import type { AppModels } from "../../src/models/AppModels.ts";
import { installPlatform } from "../../src/platform/Platform.ts";
import { createTestPlatform } from "../../src/platform/testing/createTestPlatform.ts";
import type { ChatMessage } from "../../src/records/ChatMessage.ts";
import { TDParse } from "../../src/records/TDParse.ts";
import type { TdFileProgress } from "../../src/tdlib/files/TdFileProgress.ts";
import { TdClient } from "../../src/tdlib/TdClient.ts";

/**
 * For a channel both `isGroup` and `isChannel` are true.
 */
export interface SampleChat {
  readonly title: string;
  readonly isGroup: boolean;
  readonly isChannel: boolean;
  readonly messages: readonly ChatMessage[];
}

/** The simulator's chats as the program would show them, with their pictures. */
export class SampleChats {
  /**
   * Object URLs by file id, kept for the life of the page and not revoked here.
   */
  private readonly addresses = new Map<number, string>();

  /**
   * Private because starting the client is asynchronous; `open` hands out an instance once it is
   * connected.
   */
  private constructor(
    readonly models: AppModels,
    private readonly store: MemoryFileStore,
    private readonly begin: Promise<unknown>,
  ) {}

  /** Pictures come only once `begin` is kept. */
  static async open(begin: Promise<unknown> = Promise.resolve()): Promise<SampleChats> {
    // Of a machine that plays video stickers.
    const platform = createTestPlatform({ invoke: () => ({ sdkInt: 33 }) });
    installPlatform(platform);
    const files = new MemoryFileStore();
    const client = new TdClient(new SimulatedBindings({ files, history: 500 }), platform);
    const models = createModels(platform, client);
    // Listens before the start so that an early update isn't missed. The first connection update
    // counts, whichever state it tells of.
    const isReady = new Promise<void>((resolve) => {
      client.subscribe().listen((update) => update["@type"] === "updateConnectionState" && resolve());
    });
    await client.start();
    await isReady;
    return new SampleChats(models, files, begin);
  }

  readonly pictures: PictureFiles = {
    cachedAddress: (fileId) => this.addresses.get(fileId),
    address: (fileId) => this.load(fileId),
    // Nothing here sends to this broadcast, so a picture hears of no progress.
    progress: () => new Broadcast<TdFileProgress>(),
  };

  private get account() {
    return this.models.openAccounts.active;
  }

  private async load(file_id: number): Promise<string | undefined> {
    await this.begin;
    // A limit of 0 asks for the file to its end, and a synchronous download answers once it is
    // over, so the path can be read straight away.
    const whole = { priority: 16, offset: 0, limit: 0, synchronous: true };
    const file = await this.account.td.query({ "@type": "downloadFile", file_id, ...whole });
    const bytes = await this.store.read(file.local.path);
    // Nothing is remembered in this case, so a later request tries again.
    if (!bytes) return undefined;
    const address = URL.createObjectURL(new Blob([bytes as Uint8Array<ArrayBuffer>]));
    this.addresses.set(file_id, address);
    return address;
  }

  /** The newest messages of the chat with this title, the oldest first. */
  async chat(title: string, count: number): Promise<SampleChat> {
    const chat_list = { "@type": "chatListMain" } as const;
    const { chat_ids } = await this.account.td.query({ "@type": "getChats", chat_list, limit: 200 });
    // Looks for the exact name among at most 200 chats of the main list; the first match wins.
    const chatId = chat_ids.find((id) => this.account.people.chat(id)?.name === title);
    if (chatId === undefined) throw new Error(`There is no chat "${title}"`);
    const kind = TDParse.chatKind(await this.account.td.query({ "@type": "getChat", chat_id: chatId }));
    const isChannel = kind === "channel";
    const messages = this.named(await this.history(chatId, count));
    return { title, isChannel, isGroup: isChannel || kind === "group", messages };
  }

  private async history(chat_id: number, count: number): Promise<ChatMessage[]> {
    const messages: ChatMessage[] = [];
    // TDLib may give fewer messages than asked for, hence the loop. If pages come full, a count of
    // 250 is fetched as 100, 100 and 50.
    while (messages.length < count) {
      const page = await this.account.td.query({
        "@type": "getChatHistory",
        chat_id,
        from_message_id: messages[0]?.id ?? 0,
        offset: 0,
        limit: Math.min(100, count - messages.length),
        only_local: false,
      });
      // A page comes newest first. Turned round and put in front, it keeps the whole oldest first,
      // so `messages[0]` is where the next page goes on; an id of 0 starts at the newest.
      const found = TDParse.messages(page).reverse();
      // An empty page means that the chat has no older messages; without this the loop would not
      // end.
      if (found.length === 0) break;
      messages.unshift(...found);
    }
    return messages;
  }

  /** Senders and answered messages, which TDLib gives by their ids. */
  private named(messages: readonly ChatMessage[]): ChatMessage[] {
    const { people } = this.account;
    // Knows just the messages loaded here, so an answer to an older one gets no quoted text from
    // this step.
    const byId = new Map(messages.map((message) => [message.id, message]));
    return messages.map((message) => {
      const { senderId = 0 } = message;
      const answered = byId.get(message.replyToMessageId ?? 0);
      // Copies the message instead of changing it. Names and photos are filled in for positive
      // ids, which are users; a false condition spreads to nothing and leaves the fields as they
      // were.
      return {
        ...message,
        ...(senderId > 0 && {
          senderName: people.nameOf(senderId),
          senderPhoto: people.party(senderId)?.photo,
        }),
        ...(answered && {
          replyToText: answered.text,
          replyToDate: answered.date,
          replyToSenderName: people.party(answered.senderId ?? 0)?.name,
        }),
      };
    });
  }
}
