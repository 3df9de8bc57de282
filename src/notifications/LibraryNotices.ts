import type * as td from "../../protocol/generated/td.ts";
import { Broadcast } from "../base/Broadcast.ts";
import { Listeners } from "../base/Listeners.ts";
import { perAccount } from "../tdlib/perAccount.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";

/** In so many chats, and of so many messages in each; TDLib takes no more. */
const most = 25;
const mostSilent = 1000;
/** TDLib has said by then that it is about to tell of a message. */
const noticeMs = 1000;
/** TDLib itself waits up to half a minute. */
const longestWaitMs = 60_000;

type Told = Pick<td.updateNotificationGroup, "added_notifications" | "chat_id">;

/**
 * What TDLib itself would tell the user of. Only here it says which messages came without a sound, and that a reminder
 * is due. While the user is at another device it waits a while: most of it is read there.
 */
export class LibraryNotices {
  static readonly of = perAccount((td: TdAccount) => new LibraryNotices(td));

  /** Also what the user wrote and scheduled. */
  readonly told = new Broadcast<td.message>();
  private isOn = false;
  private isWaiting = false;
  /** By chat. */
  private readonly newest = new Map<number, number>();
  private readonly silent = new Set<string>();
  private readonly news = new Listeners<void>();

  private constructor(account: TdAccount) {
    account.updates.listen((update) => {
      if (update["@type"] === "updateOption" && update.name === "notification_group_count_max")
        this.isOn = update.value["@type"] === "optionValueInteger" && Number(update.value.value) > 0;
      else if (update["@type"] === "updateNotificationGroup") {
        // What was told of before comes again when a newer message is gone.
        for (const message of this.take(update)) this.told.add(message);
        this.news.tell();
      } else if (update["@type"] === "updateActiveNotifications") {
        for (const { chat_id, notifications } of update.groups)
          this.take({ chat_id, added_notifications: notifications });
      } else if (update["@type"] === "updateHavePendingNotifications") {
        this.isWaiting = update.have_delayed_notifications;
        this.news.tell();
      }
    });
    const set = (name: string, value: number) =>
      void account.ask({
        "@type": "setOption",
        name,
        value: { "@type": "optionValueInteger", value: String(value) },
      });
    set("notification_group_size_max", most);
    set("notification_group_count_max", most);
  }

  /** Resolves when TDLib tells of the message, or won't any more. */
  async whenDecided(message: td.message): Promise<void> {
    if (!this.isOn || this.knows(message)) return;
    await new Promise<void>((resolve) => {
      const end = () => {
        listening.dispose();
        clearTimeout(notice);
        clearTimeout(limit);
        resolve();
      };
      const look = () => {
        if (this.knows(message) || !this.isWaiting) end();
      };
      const listening = this.news.add(look);
      const notice = setTimeout(look, noticeMs);
      const limit = setTimeout(end, longestWaitMs);
    });
  }

  isSilent(message: td.message): boolean {
    return this.silent.has(keyOf(message));
  }

  /** Gives the messages that are new. */
  private take({ chat_id, added_notifications }: Told): td.message[] {
    const news = added_notifications.flatMap(({ is_silent, type }) => {
      if (type["@type"] !== "notificationTypeNewMessage" || this.knows(type.message)) return [];
      if (is_silent) this.silent.add(keyOf(type.message));
      // Only the latest are asked about.
      if (this.silent.size > mostSilent) this.silent.delete(this.silent.values().next().value!);
      return type.message;
    });
    const last = news.at(-1);
    if (last) this.newest.set(chat_id, last.id);
    return news;
  }

  private knows({ chat_id, id }: td.message): boolean {
    return (this.newest.get(chat_id) ?? 0) >= id;
  }
}

const keyOf = ({ chat_id, id }: td.message) => `${chat_id} ${id}`;
