import type * as td from "../../protocol/generated/td.ts";
import { debugLog } from "../base/debugLog.ts";
import { delay } from "../base/timing.ts";
import type { ForumTopic } from "../channels/topics/ForumTopic.ts";
import { showFailure } from "../components/overlay/showFailure.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import type { Account } from "../models/Account.ts";
import type { LifecycleState } from "../platform/AppLifecycle.ts";
import { forumTopicId } from "../records/forumTopicId.ts";
import { NotificationSound } from "../records/NotificationSound.ts";
import { TDParse } from "../records/TDParse.ts";
import type { AppLockController } from "../settings/protection/AppLockController.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import { TdJson } from "../tdlib/TdJson.ts";
import { type LocalNotifications, NotificationsRefusedError } from "./LocalNotifications.ts";

const nameless = "Zelk";
/** How long a notification waits for what else Telegram has to say. */
const patience = 1500;
/** Older messages come because the program was away, as after a night. */
const lateSeconds = 60;

interface NotificationServices {
  readonly client: Pick<TdClient, "accountOpened" | "activeAccount" | "openAccounts">;
  readonly accountOf: (td: TdAccount) => Pick<Account, "chats" | "chatDeepLinks" | "td" | "topics">;
  readonly notifications: LocalNotifications;
  /** One of the sounds that the account keeps. */
  readonly playSound: (td: TdAccount, id: string) => void;
  readonly keywords: { matches(text: string): boolean };
  readonly lifecycle: () => LifecycleState;
  readonly lock: Pick<AppLockController, "decoyMode" | "locked">;
}

/** What a notification tells of. */
interface Target {
  readonly client_id: number;
  readonly chat_id: number;
  readonly topic_id?: number;
  readonly message_id: number;
}

/** Tells of new messages while nobody looks at the program, and opens the chat when the user taps one. */
export class NotificationController {
  private isStarted = false;
  private isEnabled = true;
  /** The message that each notification tells of, or will in a moment. */
  private readonly shown = new Map<string, number>();

  constructor(private readonly services: NotificationServices) {}

  async start(): Promise<void> {
    if (this.isStarted) return;
    this.isStarted = true;
    const { client, notifications } = this.services;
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
    const idOf = (chatId: number, topicId?: number) =>
      `${td.clientId} ${chatId}${topicId === undefined ? "" : `/${topicId}`}`;
    const forgetIn = (chatId: number, isOver: (messageId: number) => boolean) => {
      const chat = idOf(chatId);
      for (const [id, messageId] of [...this.shown])
        if ((id === chat || id.startsWith(`${chat}/`)) && isOver(messageId)) this.forget(id);
    };
    td.updates.listen((update) => {
      if (update["@type"] === "updateNewMessage" && td === this.services.client.activeAccount)
        void this.hear(
          td,
          update.message,
          idOf(update.message.chat_id, forumTopicId(update.message.topic_id)),
        );
      else if (update["@type"] === "updateForumTopic") {
        const topic = idOf(update.chat_id, update.forum_topic_id);
        if ((this.shown.get(topic) ?? Infinity) <= update.last_read_inbox_message_id) this.forget(topic);
      } else if (update["@type"] === "updateChatReadInbox")
        forgetIn(update.chat_id, (messageId) => messageId <= update.last_read_inbox_message_id);
      else if (update["@type"] === "updateDeleteMessages" && !update.from_cache)
        forgetIn(update.chat_id, (messageId) => update.message_ids.includes(messageId));
    });
    // Nobody who is logged out has messages here.
    td.resources.addCallback(() => {
      for (const id of [...this.shown.keys()]) if (id.startsWith(`${td.clientId} `)) this.forget(id);
    });
  }

  /**
   * Each topic of a forum may be muted by itself, which Telegram may first have to tell. What comes late is followed by
   * the news that it was read on another device, if it was.
   */
  private async hear(td: TdAccount, message: td.message, id: string): Promise<void> {
    const topicId = forumTopicId(message.topic_id);
    if (message.is_outgoing || this.services.lifecycle() === "resumed") return;
    if (Date.now() / 1000 - message.date > lateSeconds) {
      this.shown.set(id, message.id);
      await delay(patience);
      if (this.shown.get(id) !== message.id) return;
    }
    if (topicId === undefined) return this.tell(td, message, id);
    const list = this.services.accountOf(td).topics.of(message.chat_id);
    await Promise.race([list.whenKnown(topicId), delay(patience)]);
    this.tell(td, message, id, list.find(topicId));
  }

  private tell(td: TdAccount, message: td.message, id: string, topic?: ForumTopic): void {
    const { notifications, accountOf, keywords, lifecycle, lock, playSound } = this.services;
    if (!this.isEnabled || lifecycle() === "resumed" || lock.decoyMode) return;
    const { chats } = accountOf(td);
    const chat = chats.find(message.chat_id);
    if (!chat || (topic ?? chat).isMuted) return;
    if (keywords.matches(TDParse.contentText(message.content).text)) return;
    const payload = JSON.stringify({
      client_id: td.clientId,
      chat_id: message.chat_id,
      topic_id: topic?.id,
      message_id: message.id,
    });
    const { showsPreview, soundId } = chats.noticeOf(message.chat_id);
    const name = [TDParse.plainName(chat.title) || nameless, topic?.name].filter(Boolean).join(" · ");
    const content = {
      title: lock.locked ? nameless : name,
      body:
        showsPreview && !lock.locked
          ? TDParse.messageText(message.content, message.is_channel_post)
          : AppStrings.t("notificationWithoutText"),
    };
    try {
      notifications.show({ id, payload, ...content, isSilent: soundId !== NotificationSound.usual });
      this.shown.set(id, message.id);
      if (soundId !== NotificationSound.usual && soundId !== NotificationSound.none) playSound(td, soundId);
    } catch (error) {
      if (error instanceof NotificationsRefusedError) this.isEnabled = false;
      debugLog(`Local notification display failed: ${error}`);
    }
  }

  private forget(id: string): void {
    this.shown.delete(id);
    this.services.notifications.remove(id);
  }

  /** Nothing opens in another account than the one that it told of, nor for whoever came in with the decoy PIN. */
  private async open(payload: string): Promise<void> {
    const target = TdJson.decode<Target>(payload);
    const { client, accountOf, lock } = this.services;
    if (lock.decoyMode || target?.client_id !== client.activeAccount.clientId) return;
    const { td, chatDeepLinks } = accountOf(client.activeAccount);
    const chat = await td.ask({ "@type": "getChat", chat_id: target.chat_id });
    if (!chat) return;
    const title = chat.title || nameless;
    const { topic_id: topicId, message_id: messageId } = target;
    const conversation = topicId === undefined ? { chatId: chat.id } : { chatId: chat.id, topicId };
    chatDeepLinks.openChat({ ...conversation, messageId, title });
  }
}
