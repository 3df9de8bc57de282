/*
 * Runs a simulated client over a file store in memory and turns its answers into message records.
 * `open` starts the client before handing out the object. `chat` then finds a chat by title, pages
 * back through its history and fills in names, photos and answered messages. `pictures` has the
 * client download a file, reads the bytes from the store both share, and remembers the resulting
 * object URL.
 */
import { MemoryFileStore } from "../../../../simulator/core/FileStore.ts";
import { SimulatorClient } from "../../../../simulator/testing/SimulatorClient.ts";
import { Broadcast } from "../../../base/Broadcast.ts";
import type { PictureFiles } from "../../../components/pictures/PictureFiles.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TdFileProgress } from "../../../tdlib/files/TdFileProgress.ts";

export interface SampleChat {
  readonly title: string;
  readonly isGroup: boolean;
  readonly isChannel: boolean;
  readonly messages: readonly ChatMessage[];
}

/** The simulator's chats as the program would show them, with their pictures. */
export class SampleChats {
  /**
   * Must stand before `client`, whose initializer takes it: fields are set in the order they are
   * written.
   */
  private readonly store = new MemoryFileStore();
  private readonly client = new SimulatorClient({ files: this.store, history: 500 });
  private readonly addresses = new Map<number, string>();

  /** Pictures come only once `begin` is kept. */
  private constructor(private readonly begin: Promise<unknown>) {}

  static async open(begin: Promise<unknown> = Promise.resolve()): Promise<SampleChats> {
    const samples = new SampleChats(begin);
    await samples.client.start();
    return samples;
  }

  readonly pictures: PictureFiles = {
    slot: 0,
    // Undefined until a `load` of this file has finished.
    cachedAddress: (fileId) => this.addresses.get(fileId),
    address: (fileId) => this.load(fileId),
    progress: () => new Broadcast<TdFileProgress>(),
  };

  private async load(fileId: number): Promise<string | undefined> {
    // Each load waits here, so a `begin` that rejects makes the loads fail as well.
    await this.begin;
    const file = await this.client.ask("downloadFile", {
      file_id: fileId,
      priority: 16,
      offset: 0,
      limit: 0,
      synchronous: true,
    });
    // The download was asked for as synchronous, so the answer comes after it and its path can be
    // read at once.
    const bytes = await this.store.read(file.local.path);
    if (!bytes) return undefined;
    const address = URL.createObjectURL(new Blob([bytes as Uint8Array<ArrayBuffer>]));
    this.addresses.set(fileId, address);
    return address;
  }

  /** The newest messages of the chat with this title, the oldest first. */
  async chat(title: string, count: number): Promise<SampleChat> {
    const { chat_ids } = await this.client.ask("getChats", {
      chat_list: { "@type": "chatListMain" },
      limit: 200,
    });
    // Titles must match exactly, and of two chats with the same title the first in the list wins.
    for (const chat_id of chat_ids) {
      const chat = await this.client.ask("getChat", { chat_id });
      if (chat.title !== title) continue;
      const messages = await this.history(chat_id, count);
      const kind = TDParse.chatKind(chat as never);
      const isChannel = kind === "channel";
      // A channel is reported as a group too, so whoever wants groups alone has to check both
      // flags.
      return {
        title,
        isChannel,
        isGroup: isChannel || kind === "group",
        messages: await this.named(messages),
      };
    }
    throw new Error(`There is no chat "${title}"`);
  }

  private async history(chat_id: number, count: number): Promise<ChatMessage[]> {
    const messages: ChatMessage[] = [];
    // Pages arrive newest first, so each is reversed and put in front, and `messages[0]` is the
    // oldest so far, where the next page starts. With full pages a count of 250 asks for 100, 100
    // and 50. An empty page ends the loop, so a short history gives fewer than `count`.
    while (messages.length < count) {
      const page = await this.client.ask("getChatHistory", {
        chat_id,
        from_message_id: messages[0]?.id ?? 0,
        offset: 0,
        limit: Math.min(100, count - messages.length),
        only_local: false,
      });
      const found = TDParse.messages(page as never).reverse();
      if (found.length === 0) break;
      messages.unshift(...found);
    }
    return messages;
  }

  /** Senders and answered messages, which TDLib leaves to be asked for. */
  private async named(messages: readonly ChatMessage[]): Promise<ChatMessage[]> {
    const byId = new Map(messages.map((message) => [message.id, message]));
    const people = new Map<number, { senderName: string; senderPhoto: ChatMessage["senderPhoto"] }>();
    // The set has each sender asked for once. Ids of 0 or below aren't users, and their messages
    // keep the names they came with.
    for (const senderId of new Set(messages.map(({ senderId }) => senderId ?? 0))) {
      if (senderId <= 0) continue;
      const user = await this.client.ask("getUser", { user_id: senderId });
      const photo = user.profile_photo ?? undefined;
      people.set(senderId, {
        senderName: TDParse.userName(user as never),
        senderPhoto: TDParse.smallPhoto(photo as never),
      });
    }
    return messages.map((message) => {
      // Only answers to messages within the loaded stretch are filled in. A reply to something
      // older stays as it was.
      const answered = byId.get(message.replyToMessageId ?? 0);
      return {
        ...message,
        ...people.get(message.senderId ?? 0),
        ...(answered && {
          replyToText: answered.text,
          replyToDate: answered.date,
          replyToSenderName: people.get(answered.senderId ?? 0)?.senderName,
        }),
      };
    });
  }
}
