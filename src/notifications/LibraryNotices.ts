import type * as td from "../../protocol/generated/td.ts";
import { Broadcast } from "../base/Broadcast.ts";
import { Listeners } from "../base/Listeners.ts";
import { perAccount } from "../tdlib/perAccount.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";

/** In so many chats; TDLib takes no more. */
const mostChats = 25;
/** TDLib has said by then that it is about to tell of a message. */
const noticeMs = 1000;
/** TDLib itself waits up to half a minute. */
const longestWaitMs = 60_000;

interface Notice {
  readonly messageId: number;
  readonly isSilent: boolean;
}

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
  /** The last one of each chat. */
  private readonly notices = new Map<number, Notice>();
  private readonly news = new Listeners<void>();

  private constructor(account: TdAccount) {
    account.updates.listen((update) => {
      if (update["@type"] === "updateOption" && update.name === "notification_group_count_max")
        this.isOn = update.value["@type"] === "optionValueInteger" && Number(update.value.value) > 0;
      else if (update["@type"] === "updateNotificationGroup") {
        const { chat_id, added_notifications } = update;
        for (const { type, is_silent } of added_notifications) {
          // What was told of before comes again when a newer message is gone.
          if (type["@type"] !== "notificationTypeNewMessage" || this.knows(type.message)) continue;
          this.notices.set(chat_id, { messageId: type.message.id, isSilent: is_silent });
          this.told.add(type.message);
        }
        this.news.tell();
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
    set("notification_group_size_max", 1);
    set("notification_group_count_max", mostChats);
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

  isSilent({ chat_id, id }: td.message): boolean {
    const notice = this.notices.get(chat_id);
    return notice !== undefined && notice.messageId >= id && notice.isSilent;
  }

  private knows({ chat_id, id }: td.message): boolean {
    return (this.notices.get(chat_id)?.messageId ?? 0) >= id;
  }
}
