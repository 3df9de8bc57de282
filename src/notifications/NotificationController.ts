import type * as td from "../../protocol/generated/td.ts";
import { debugLog } from "../base/debugLog.ts";
import { delay } from "../base/timing.ts";
import type { ForumTopic } from "../channels/topics/ForumTopic.ts";
import { showFailure } from "../components/overlay/showFailure.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import { mediaKeys } from "../media/sound/mediaKeys.ts";
import type { Account } from "../models/Account.ts";
import { nameWithMark } from "../people/nameWithMark.ts";
import type { LifecycleState } from "../platform/AppLifecycle.ts";
import { forumTopicId } from "../records/forumTopicId.ts";
import { NotificationSound } from "../records/NotificationSound.ts";
import { TDParse } from "../records/TDParse.ts";
import type { AppLockController } from "../settings/protection/AppLockController.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import { TdJson } from "../tdlib/TdJson.ts";
import { LibraryNotices } from "./LibraryNotices.ts";
import { type LocalNotifications, NotificationsRefusedError } from "./LocalNotifications.ts";
import { MissedMessages } from "./MissedMessages.ts";

const nameless = "Zelk";
/** How long a notification waits for what Telegram has to say of a topic. */
const patience = 1500;
/** So many messages of a conversation are remembered, in case that newer ones are taken back. */
const mostRemembered = 20;
/** So many of the chats with missed messages are told of; the list of chats shows the others. */
const mostMissed = 5;

interface NotificationServices {
  readonly client: Pick<TdClient, "accountOpened" | "activeAccount" | "openAccounts">;
  /** Goes on in another account. */
  readonly showAccount: (td: TdAccount) => void;
  readonly accountOf: (
    td: TdAccount,
  ) => Pick<Account, "blocked" | "chats" | "chatDeepLinks" | "people" | "td" | "topics" | "unwanted">;
  readonly notifications: LocalNotifications;
  /** One of the sounds that the account keeps. */
  readonly playSound: (td: TdAccount, id: string) => void;
  readonly lifecycle: () => LifecycleState;
  readonly lock: Pick<AppLockController, "addListener" | "decoyMode" | "locked">;
}

/** What a notification tells of. */
interface Target {
  readonly client_id: number;
  readonly chat_id: number;
  readonly topic_id?: number;
  readonly message_id: number;
}

interface Conversation {
  readonly td: TdAccount;
  /** Nobody has read them yet. Its notification tells of the last one, or will in a moment. */
  readonly messages: readonly td.message[];
}

/** Tells of new messages while nobody looks at the program, and opens the chat when the user taps one. */
export class NotificationController {
  private isStarted = false;
  private isEnabled = true;
  /** By the id of their notification. */
  private readonly conversations = new Map<string, Conversation>();
  /** Of those that wait for nothing any more. */
  private readonly states = new WeakMap<td.message, "ready" | "told">();

  constructor(private readonly services: NotificationServices) {}

  async start(): Promise<void> {
    if (this.isStarted) return;
    this.isStarted = true;
    const { client, lock, notifications } = this.services;
    // They would tell that there are chats.
    let wasLocked = lock.locked;
    lock.addListener(() => {
      if (lock.decoyMode) this.forgetAll();
      if (lock.locked === wasLocked) return;
      wasLocked = lock.locked;
      // Whoever passes by could read them.
      for (const { td, messages } of this.conversations.values()) this.show(td, messages.at(-1)!, "changed");
    });
    notifications.onTap = (payload) => void this.open(payload).catch(showFailure);
    for (const td of client.openAccounts) this.follow(td);
    client.accountOpened.listen((td) => this.follow(td));
    await this.requestPermissions();
  }

  async requestPermissions(): Promise<void> {
    try {
      this.isEnabled = await this.services.notifications.requestPermission();
    } catch (error) {
      this.isEnabled = false;
      debugLog(`Local notification permission request failed: ${error}`);
    }
  }

  /** A chat may be read on another device, also one of an account that isn't active any more. */
  private follow(td: TdAccount): void {
    const missed = new MissedMessages(td, (messages, told) => this.tell(td, messages, told));
    const isReminder = ({ chat_id }: td.message) => chat_id === this.services.accountOf(td).people.myId;
    LibraryNotices.of(td).told.listen((message) => isReminder(message) && this.hear(td, message, missed));
    const readTo = new Map<number, number>();
    const leaveOut = (chatId: number, isOver: (messageId: number) => boolean) => {
      const chat = idOf(td, chatId);
      for (const id of [...this.conversations.keys()])
        if (id === chat || id.startsWith(`${chat}/`)) this.leaveOut(id, (message) => isOver(message.id));
    };
    td.updates.listen((update) => {
      if (update["@type"] === "updateNewMessage") {
        const { message } = update;
        // TDLib takes what the user forwards to Saved Messages for incoming, and tells also of what waits for its date.
        const isOwn = message.is_outgoing || isReminder(message) || message.scheduling_state;
        if (!isOwn && message.id > (readTo.get(message.chat_id) ?? 0)) this.hear(td, message, missed);
      } else if (update["@type"] === "updateMessageContent") this.hearChange(td, update);
      else if (update["@type"] === "updateForumTopic") {
        const topic = idOf(td, update.chat_id, update.forum_topic_id);
        this.leaveOut(topic, ({ id }) => id <= update.last_read_inbox_message_id);
      } else if (update["@type"] === "updateChatReadInbox") {
        readTo.set(update.chat_id, update.last_read_inbox_message_id);
        leaveOut(update.chat_id, (messageId) => messageId <= update.last_read_inbox_message_id);
      } else if (update["@type"] === "updateDeleteMessages" && !update.from_cache)
        leaveOut(update.chat_id, (messageId) => update.message_ids.includes(messageId));
    });
    // Nobody who is logged out has messages here.
    td.resources.addCallback(() => this.forgetAll(`${td.clientId} `));
  }

  private hear(td: TdAccount, told: td.message, missed: MissedMessages): void {
    if (!this.mayTell(td)) return;
    // Others have the same one, and it may change while its notification waits.
    const message = { ...told };
    const id = idOfMessage(td, message);
    const before = this.conversations.get(id)?.messages ?? [];
    const newest = before.at(-1);
    // An album comes as many messages, and is told of once.
    const isTold = newest !== undefined && isOfSameAlbum(message, newest);
    const messages = isTold ? [...before.slice(0, -1), message, newest] : [...before, message];
    this.conversations.set(id, { td, messages: messages.slice(-mostRemembered) });
    if (!isTold && !missed.take(message)) void this.tell(td, [message]);
  }

  /** Its writer has changed it. */
  private hearChange(td: TdAccount, { chat_id, message_id, new_content }: td.updateMessageContent): void {
    for (const [id, { messages }] of this.conversations) {
      const message = messages.find((one) => one.id === message_id);
      // Much else changes, such as the votes in a poll.
      if (!message || id !== idOfMessage(td, { ...message, chat_id })) continue;
      if (bodyOf(message) === bodyOf({ ...message, content: new_content })) continue;
      message.content = new_content;
      if (this.isSilenced(td, message)) this.leaveOut(id, (one) => one === message);
      else if (message === messages.at(-1)) this.show(td, message, "changed");
    }
  }

  /** Only one is heard, also of those that follow later; resolves with how many are shown. */
  private async tell(td: TdAccount, messages: readonly td.message[], before = 0): Promise<number> {
    const notices = LibraryNotices.of(td);
    const ids = new Set(messages.map((message) => idOfMessage(td, message)));
    // After a night there may be thousands.
    const newest = [...ids].flatMap((id) => this.conversations.get(id)?.messages.at(-1) ?? []);
    await Promise.all(
      newest.flatMap((message) => [this.knowTopic(td, message), notices.whenDecided(message)]),
    );
    for (const message of messages) if (!this.states.has(message)) this.states.set(message, "ready");
    const news = [...ids].flatMap((id) => this.newsIn(id) ?? []).sort((a, b) => a.date - b.date);
    const shown = news.slice(Math.max(0, news.length + before - mostMissed));
    const loud = shown.filter((message) => {
      // One before it may have waited, too.
      const { messages: all = [] } = this.conversations.get(idOfMessage(td, message)) ?? {};
      const fresh = all.filter((one) => this.states.get(one) !== "told");
      for (const one of fresh) this.states.set(one, "told");
      return !fresh.every((one) => notices.isSilent(one));
    });
    const heard = before === 0 ? loud[0] : undefined;
    for (const message of shown) this.show(td, message, message === heard ? "heard" : "silent");
    return shown.length;
  }

  /** The newest message of a conversation, if it is wanted and nobody was told of it. */
  private newsIn(id: string): td.message | undefined {
    for (;;) {
      const conversation = this.conversations.get(id);
      const newest = conversation?.messages.at(-1);
      if (!newest || this.states.get(newest) !== "ready") return undefined;
      if (this.isWanted(conversation!.td, newest)) return newest;
      this.leaveOut(id, (one) => one === newest || isOfSameAlbum(one, newest));
    }
  }

  /** Each topic of a forum may be muted by itself, which Telegram may first have to tell. */
  private async knowTopic(td: TdAccount, { chat_id, topic_id }: td.message): Promise<void> {
    const topicId = forumTopicId(topic_id);
    if (topicId === undefined) return;
    const list = this.services.accountOf(td).topics.of(chat_id);
    await Promise.race([list.whenKnown(topicId), delay(patience)]);
  }

  private topicOf(td: TdAccount, { chat_id, topic_id }: td.message): ForumTopic | undefined {
    const topicId = forumTopicId(topic_id);
    return topicId === undefined ? undefined : this.services.accountOf(td).topics.of(chat_id).find(topicId);
  }

  /** Somebody wants to hear of this account, and nobody looks. */
  private mayTell(td: TdAccount): boolean {
    const { client, lifecycle, lock } = this.services;
    return this.isEnabled && td === client.activeAccount && lifecycle() !== "resumed" && !lock.decoyMode;
  }

  private isWanted(td: TdAccount, message: td.message): boolean {
    const { chats, people } = this.services.accountOf(td);
    const chat = chats.find(message.chat_id);
    // Whoever looks at a public group or channel gets its messages too.
    if (!this.mayTell(td) || !chat || !people.isJoined(chat.chatId)) return false;
    const { isMuted } = this.topicOf(td, message) ?? chat;
    return !(isMuted || wasThere(message) || this.isSilenced(td, message) || this.isCopy(td, message));
  }

  /** The discussion group of a channel gets each post, too. */
  private isCopy(td: TdAccount, message: td.message): boolean {
    const { senderId = 0 } = TDParse.message(message) ?? {};
    const isOfChannel = senderId !== message.chat_id && senderId === message.forward_info?.source?.chat_id;
    return isOfChannel && this.services.accountOf(td).people.isJoined(senderId);
  }

  private isSilenced(td: TdAccount, message: td.message): boolean {
    const { blocked, unwanted } = this.services.accountOf(td);
    const parsed = TDParse.message(message);
    // Nor does anybody blocked call the user by joining or pinning something.
    return parsed !== undefined && (blocked.has(parsed.senderId ?? 0) || unwanted.silences(parsed));
  }

  private show(td: TdAccount, message: td.message, how: "heard" | "silent" | "changed"): void {
    const { notifications, accountOf, lock, playSound } = this.services;
    const { chats } = accountOf(td);
    const topic = this.topicOf(td, message);
    const payload = JSON.stringify({
      client_id: td.clientId,
      chat_id: message.chat_id,
      topic_id: topic?.id,
      message_id: message.id,
    });
    const { showsPreview, soundId } = chats.noticeOf(message.chat_id);
    const chat = chats.find(message.chat_id);
    const title = TDParse.plainName(chat?.title ?? "") || nameless;
    const isReminder = chat?.isSavedMessages;
    const name = isReminder
      ? [AppStrings.t("savedMessagesTitle")]
      : [nameWithMark(message.chat_id, title), topic?.name];
    const content = {
      title: lock.locked ? nameless : name.filter(Boolean).join(" · "),
      body: showsPreview && !lock.locked ? bodyOf(message) : AppStrings.t("notificationWithoutText"),
    };
    // It would be heard by whoever the user is speaking to.
    const sound = how === "heard" && !mediaKeys.isQuiet ? soundId : NotificationSound.none;
    try {
      const id = idOfMessage(td, message);
      const isSilent = sound !== NotificationSound.usual;
      notifications.show({ id, payload, ...content, isSilent, isChange: how === "changed" });
      if (sound !== NotificationSound.usual && sound !== NotificationSound.none) playSound(td, sound);
    } catch (error) {
      if (error instanceof NotificationsRefusedError) this.isEnabled = false;
      debugLog(`Local notification display failed: ${error}`);
    }
  }

  private forgetAll(start = ""): void {
    for (const id of [...this.conversations.keys()]) if (id.startsWith(start)) this.leaveOut(id, () => true);
  }

  /** The notification then tells of what was written before, or goes. */
  private leaveOut(id: string, isOver: (message: td.message) => boolean): void {
    const conversation = this.conversations.get(id);
    if (!conversation) return;
    const { td, messages } = conversation;
    const left = messages.filter((message) => !isOver(message));
    const newest = left.at(-1);
    if (newest) {
      this.conversations.set(id, { td, messages: left });
      if (newest === messages.at(-1)) return;
      if (this.states.get(newest) === "told") this.show(td, newest, "changed");
      else if (this.states.has(newest)) void this.tell(td, [newest]);
    } else {
      this.conversations.delete(id);
      this.services.notifications.remove(id);
    }
  }

  /** In the account that it told of. Nothing opens for whoever came in with the decoy PIN. */
  private async open(payload: string): Promise<void> {
    const target = TdJson.decode<Target>(payload);
    const { client, accountOf, lock, showAccount } = this.services;
    const owner = client.openAccounts.find(({ clientId }) => clientId === target?.client_id);
    if (lock.decoyMode || !target || !owner) return;
    if (owner !== client.activeAccount) showAccount(owner);
    const { td, chatDeepLinks, chats } = accountOf(owner);
    const chat = await td.ask({ "@type": "getChat", chat_id: target.chat_id });
    if (!chat) return;
    const isSaved = chats.find(chat.id)?.isSavedMessages;
    const title = isSaved ? AppStrings.t("savedMessagesTitle") : chat.title || nameless;
    const { topic_id: topicId, message_id: messageId } = target;
    const conversation = topicId === undefined ? { chatId: chat.id } : { chatId: chat.id, topicId };
    chatDeepLinks.openChat({ ...conversation, messageId, title });
  }
}

const bodyOf = ({ content, is_channel_post }: td.message) => TDParse.messageText(content, is_channel_post);

const isOfSameAlbum = (a: td.message, b: td.message) =>
  a.media_album_id !== "0" && a.media_album_id === b.media_album_id;

/** Whoever took a call, or refused it, knows of it. */
const wasThere = ({ content }: td.message) =>
  content["@type"] === "messageCall" && content.discard_reason["@type"] !== "callDiscardReasonMissed";

/** A conversation has one notification, whose newest message it tells of. */
function idOf(td: TdAccount, chatId: number, topicId?: number): string {
  return `${td.clientId} ${chatId}${topicId === undefined ? "" : `/${topicId}`}`;
}

function idOfMessage(td: TdAccount, { chat_id, topic_id }: td.message): string {
  return idOf(td, chat_id, forumTopicId(topic_id));
}
