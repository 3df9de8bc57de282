import type * as td from "../../protocol/generated/td.ts";
import { debugLog } from "../base/debugLog.ts";
import { delay } from "../base/timing.ts";
import type { ForumTopic } from "../channels/topics/ForumTopic.ts";
import { showFailure } from "../components/overlay/showFailure.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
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
import { type LocalNotifications, NotificationsRefusedError } from "./LocalNotifications.ts";
import { MissedMessages } from "./MissedMessages.ts";

const nameless = "Zelk";
/** How long a notification waits for what Telegram has to say of a topic. */
const patience = 1500;
/** So many of the chats with missed messages are told of; the list of chats shows the others. */
const mostMissed = 5;

interface NotificationServices {
  readonly client: Pick<TdClient, "accountOpened" | "activeAccount" | "openAccounts">;
  /** Goes on in another account. */
  readonly showAccount: (td: TdAccount) => void;
  readonly accountOf: (
    td: TdAccount,
  ) => Pick<Account, "chats" | "chatDeepLinks" | "people" | "td" | "topics">;
  readonly notifications: LocalNotifications;
  /** One of the sounds that the account keeps. */
  readonly playSound: (td: TdAccount, id: string) => void;
  readonly keywords: { matches(text: string): boolean };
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

/** Tells of new messages while nobody looks at the program, and opens the chat when the user taps one. */
export class NotificationController {
  private isStarted = false;
  private isEnabled = true;
  /** The newest message of each conversation, of which a notification tells or will in a moment. */
  private readonly newest = new Map<string, td.message>();

  constructor(private readonly services: NotificationServices) {}

  async start(): Promise<void> {
    if (this.isStarted) return;
    this.isStarted = true;
    const { client, lock, notifications } = this.services;
    // They would tell that there are chats.
    lock.addListener(() => lock.decoyMode && this.forgetAll());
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
    const forgetIn = (chatId: number, isOver: (messageId: number) => boolean) => {
      const chat = idOf(td, chatId);
      for (const [id, message] of [...this.newest])
        if ((id === chat || id.startsWith(`${chat}/`)) && isOver(message.id)) this.forget(id);
    };
    const missed = new MissedMessages(td, (messages, told) => this.tell(td, messages, told));
    td.updates.listen((update) => {
      if (update["@type"] === "updateNewMessage") this.hear(td, update.message, missed);
      else if (update["@type"] === "updateMessageContent") this.hearChange(td, update);
      else if (update["@type"] === "updateForumTopic") {
        const topic = idOf(td, update.chat_id, update.forum_topic_id);
        if ((this.newest.get(topic)?.id ?? Infinity) <= update.last_read_inbox_message_id) this.forget(topic);
      } else if (update["@type"] === "updateChatReadInbox")
        forgetIn(update.chat_id, (messageId) => messageId <= update.last_read_inbox_message_id);
      else if (update["@type"] === "updateDeleteMessages" && !update.from_cache)
        forgetIn(update.chat_id, (messageId) => update.message_ids.includes(messageId));
    });
    // Nobody who is logged out has messages here.
    td.resources.addCallback(() => this.forgetAll(`${td.clientId} `));
  }

  private hear(td: TdAccount, told: td.message, missed: MissedMessages): void {
    // Others have the same one, and it may change while its notification waits.
    const message = { ...told };
    // TDLib takes what the user forwards to Saved Messages for incoming, and tells also of what waits for its date.
    const isOwn = message.is_outgoing || message.chat_id === this.services.accountOf(td).people.myId;
    if (isOwn || message.scheduling_state || !this.mayTell(td)) return;
    const id = idOfMessage(td, message);
    // An album comes as many messages, and is told of once.
    const album = message.media_album_id;
    if (album !== "0" && this.newest.get(id)?.media_album_id === album) return;
    this.newest.set(id, message);
    if (!missed.take(message)) void this.tell(td, [message]);
  }

  /** Its writer has changed it. */
  private hearChange(td: TdAccount, { chat_id, message_id, new_content }: td.updateMessageContent): void {
    const { keywords } = this.services;
    for (const [id, message] of this.newest) {
      const isIt = message.id === message_id && id === idOfMessage(td, { ...message, chat_id });
      // Much else changes, such as the votes in a poll.
      if (!isIt || bodyOf(message) === bodyOf({ ...message, content: new_content })) continue;
      message.content = new_content;
      if (keywords.matches(TDParse.contentText(new_content).text)) this.forget(id);
      else this.show(td, message, "changed");
    }
  }

  /** Only the first is heard, also of those that follow later; resolves with how many are shown. */
  private async tell(td: TdAccount, messages: readonly td.message[], before = 0): Promise<number> {
    const isNewest = (message: td.message) => this.newest.get(idOfMessage(td, message)) === message;
    await Promise.all(messages.filter(isNewest).map((message) => this.knowTopic(td, message)));
    const wanted = messages.filter((message) => isNewest(message) && this.isWanted(td, message));
    const shown = wanted.slice(Math.max(0, wanted.length + before - mostMissed));
    shown.forEach((message, index) => {
      this.show(td, message, before + index > 0 ? "following" : "first");
    });
    return shown.length;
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
    return !isMuted && !this.services.keywords.matches(TDParse.contentText(message.content).text);
  }

  private show(td: TdAccount, message: td.message, which: "first" | "following" | "changed"): void {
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
    const title = TDParse.plainName(chats.find(message.chat_id)?.title ?? "") || nameless;
    const name = [nameWithMark(message.chat_id, title), topic?.name];
    const content = {
      title: lock.locked ? nameless : name.filter(Boolean).join(" · "),
      body: showsPreview && !lock.locked ? bodyOf(message) : AppStrings.t("notificationWithoutText"),
    };
    const sound = which === "first" ? soundId : NotificationSound.none;
    try {
      const id = idOfMessage(td, message);
      const isSilent = sound !== NotificationSound.usual;
      notifications.show({ id, payload, ...content, isSilent, isChange: which === "changed" });
      if (sound !== NotificationSound.usual && sound !== NotificationSound.none) playSound(td, sound);
    } catch (error) {
      if (error instanceof NotificationsRefusedError) this.isEnabled = false;
      debugLog(`Local notification display failed: ${error}`);
    }
  }

  private forgetAll(start = ""): void {
    for (const id of [...this.newest.keys()]) if (id.startsWith(start)) this.forget(id);
  }

  private forget(id: string): void {
    this.newest.delete(id);
    this.services.notifications.remove(id);
  }

  /** In the account that it told of. Nothing opens for whoever came in with the decoy PIN. */
  private async open(payload: string): Promise<void> {
    const target = TdJson.decode<Target>(payload);
    const { client, accountOf, lock, showAccount } = this.services;
    const owner = client.openAccounts.find(({ clientId }) => clientId === target?.client_id);
    if (lock.decoyMode || !target || !owner) return;
    if (owner !== client.activeAccount) showAccount(owner);
    const { td, chatDeepLinks } = accountOf(owner);
    const chat = await td.ask({ "@type": "getChat", chat_id: target.chat_id });
    if (!chat) return;
    const title = chat.title || nameless;
    const { topic_id: topicId, message_id: messageId } = target;
    const conversation = topicId === undefined ? { chatId: chat.id } : { chatId: chat.id, topicId };
    chatDeepLinks.openChat({ ...conversation, messageId, title });
  }
}

const bodyOf = ({ content, is_channel_post }: td.message) => TDParse.messageText(content, is_channel_post);

/** A conversation has one notification, whose newest message it tells of. */
function idOf(td: TdAccount, chatId: number, topicId?: number): string {
  return `${td.clientId} ${chatId}${topicId === undefined ? "" : `/${topicId}`}`;
}

function idOfMessage(td: TdAccount, { chat_id, topic_id }: td.message): string {
  return idOf(td, chat_id, forumTopicId(topic_id));
}
