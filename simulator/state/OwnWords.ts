import type * as td from "../../protocol/generated/td.ts";
import { sentPhoto } from "../content/pictures.ts";
import type { FileStore } from "../core/FileStore.ts";
import { messageIdOf } from "./Chat.ts";
import type { World } from "./World.ts";

interface Written {
  /** Null where there was one that the user sent or deleted. */
  readonly drafts: readonly (readonly [chatId: number, draft: td.draftMessage | null])[];
  /** By forum and topic. */
  readonly topicDrafts: readonly (readonly [key: string, draft: td.draftMessage])[];
  readonly messages: readonly td.message[];
  /** The highest id that each of their chats had. */
  readonly topIds: readonly (readonly [chatId: number, id: number])[];
}

const kept: readonly td.MessageContent["@type"][] = [
  "messageText",
  "messagePhoto",
  "messageVideo",
  "messageAnimation",
  "messageDocument",
  "messageAudio",
  "messageVoiceNote",
  "messageLocation",
  "messagePoll",
  "messageChecklist",
];

/**
 * What the user wrote: drafts and messages, sent or not. The rest of the world is made anew at each start, these are kept
 * in a file, as TDLib keeps them.
 */
export class OwnWords {
  private readonly drafts = new Map<number, td.draftMessage | null>();
  private readonly topicDrafts = new Map<string, td.draftMessage>();
  private readonly messages = new Map<string, td.message>();
  private world: World | null = null;
  private work: Promise<void> = Promise.resolve();
  private isWaiting = false;

  constructor(
    private readonly store: FileStore,
    private readonly path: string,
  ) {}

  /** Resolves when everything is written down. */
  get saved(): Promise<void> {
    return this.work;
  }

  /** Puts what was written before into a new world. Gives what is still to be sent, now or on its day. */
  async restore(world: World): Promise<readonly td.message[]> {
    const { chats } = world;
    this.world = world;
    const bytes = await this.store.read(this.path);
    if (!bytes) return [];
    const written = JSON.parse(new TextDecoder().decode(bytes)) as Written;
    for (const [id, draft] of written.drafts) {
      const chat = chats.find(id);
      if (!chat) continue;
      chat.record = { ...chat.record, draft_message: draft ?? undefined };
      this.drafts.set(id, draft);
    }
    for (const [key, draft_message] of written.topicDrafts ?? []) {
      const [chatId, topicId] = key.split(" ").map(Number);
      const topics = chats.find(chatId!)?.topics;
      const topic = topics?.get(topicId!);
      if (!topic) continue;
      topics!.set(topicId!, { ...topic, draft_message });
      this.topicDrafts.set(key, draft_message);
    }
    for (const [id, top] of written.topIds ?? []) {
      const messages = chats.find(id)?.messages;
      // What came last may not have been written down when the library crashed.
      if (messages) messages.topId = Math.max(messages.topId, top) + messageIdOf(100);
    }
    const unsent: td.message[] = [];
    for (const old of written.messages) {
      const chat = chats.find(old.chat_id);
      const content = chat && (await contentAgain(world, old.content, !old.sending_state));
      if (!content) continue;
      const isPending = old.sending_state?.["@type"] === "messageSendingStatePending";
      const message = { ...old, content, id: isPending ? chat.nextPendingId(old.scheduling_state) : old.id };
      chat.keep(message);
      this.messages.set(keyOf(message.chat_id, message.id), message);
      if (isUnsent(message)) unsent.push(message);
    }
    return unsent;
  }

  follow(update: td.Update): void {
    switch (update["@type"]) {
      case "updateChatDraftMessage":
        this.drafts.set(update.chat_id, update.draft_message ?? null);
        break;
      case "updateForumTopic": {
        const key = keyOf(update.chat_id, update.forum_topic_id);
        if (update.draft_message) this.topicDrafts.set(key, update.draft_message);
        else this.topicDrafts.delete(key);
        break;
      }
      case "updateNewMessage":
        if (!this.keep(update.message)) return;
        break;
      case "updateMessageSendSucceeded":
      case "updateMessageSendFailed":
        this.messages.delete(keyOf(update.message.chat_id, update.old_message_id));
        if (!this.keep(update.message)) return;
        break;
      case "updateMessageContent": {
        const key = keyOf(update.chat_id, update.message_id);
        const message = this.messages.get(key);
        if (!message) return;
        this.messages.set(key, { ...message, content: update.new_content });
        break;
      }
      case "updateDeleteMessages":
        for (const id of update.message_ids) this.messages.delete(keyOf(update.chat_id, id));
        break;
      default:
        return;
    }
    this.save();
  }

  private keep(message: td.message): boolean {
    if (!message.is_outgoing || !kept.includes(message.content["@type"])) return false;
    this.messages.set(keyOf(message.chat_id, message.id), message);
    return true;
  }

  private save(): void {
    if (this.isWaiting) return;
    this.isWaiting = true;
    this.work = this.work.then(() => {
      this.isWaiting = false;
      const written: Written = {
        drafts: [...this.drafts],
        topicDrafts: [...this.topicDrafts],
        messages: [...this.messages.values()].sort((a, b) => a.id - b.id),
        topIds: [...new Set([...this.messages.values()].map(({ chat_id }) => chat_id))].map((id) => [
          id,
          this.world?.chats.find(id)?.messages.topId ?? 0,
        ]),
      };
      return this.store.write(this.path, new TextEncoder().encode(JSON.stringify(written)));
    });
  }
}

const isUnsent = ({ sending_state, scheduling_state }: td.message) =>
  sending_state?.["@type"] === "messageSendingStatePending" || scheduling_state !== undefined;

const keyOf = (chatId: number, messageId: number) => `${chatId} ${messageId}`;

/** Files got other numbers with the new start; undefined when one that is still to be sent isn't there any more. */
async function contentAgain(
  world: World,
  content: td.MessageContent,
  isSent: boolean,
): Promise<td.MessageContent | undefined> {
  const again = async (value: unknown): Promise<unknown> => {
    if (typeof value !== "object" || value === null) return value;
    if (Array.isArray(value)) return Promise.all(value.map(again));
    if ("@type" in value && value["@type"] === "file") {
      const file = value as td.file;
      return isSent ? world.files.ofEarlierRun(file) : world.files.ofDisk(file.local.path);
    }
    const fields = Object.entries(value).map(async ([name, field]) => [name, await again(field)]);
    return Object.fromEntries(await Promise.all(fields));
  };
  if (content["@type"] === "messagePhoto" && content.photo.sizes.length > 1) {
    const sizes = content.photo.sizes.filter(({ type }) => type === "i");
    const sent = await contentAgain(world, { ...content, photo: { ...content.photo, sizes } }, isSent);
    return sent?.["@type"] === "messagePhoto"
      ? { ...sent, photo: sentPhoto(world.files, sent.photo) }
      : undefined;
  }
  return again(content).then(
    (found) => found as td.MessageContent,
    () => undefined,
  );
}
