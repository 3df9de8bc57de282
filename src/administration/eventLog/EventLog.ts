import type { chatEvent } from "../../../protocol/generated/td.ts";
import { PagedList, type PageStart } from "../../base/PagedList.ts";
import type { Account } from "../../models/Account.ts";
import type { TdUpdate } from "../../tdlib/TdUpdate.ts";

const pageSize = 50;

/** What was done in a group or channel lately, the newest first. */
export class EventLog extends PagedList<chatEvent> {
  /** A lively group would have it asked for all the time. */
  protected override readonly renewalPauseMs = 1000;

  constructor(
    private readonly account: Pick<Account, "people" | "td">,
    private readonly chatId: number,
  ) {
    super();
    const { people, td } = account;
    // Telegram doesn't tell of the log itself, only of most that is written there.
    this.connections.add(people.watch(chatId, () => this.renew()));
    this.connections.add(td.updates.listen((update) => isLogged(update, chatId) && this.renew()));
  }

  protected async loadPage({ next: oldest }: PageStart) {
    const { events } = await this.account.td.query({
      "@type": "getChatEventLog",
      chat_id: this.chatId,
      from_event_id: oldest || "0",
      limit: pageSize,
    });
    const items = events.filter(({ id }) => !oldest || BigInt(id) < BigInt(oldest));
    return { items, next: items.at(-1)?.id, isLast: items.length === 0 };
  }
}

/** What is done to messages and topics. */
function isLogged(update: TdUpdate, chatId: number): boolean {
  switch (update["@type"]) {
    case "updateDeleteMessages":
      return update.chat_id === chatId && update.is_permanent;
    case "updateForumTopicInfo":
      return update.info.chat_id === chatId;
    case "updateMessageEdited":
    case "updateMessageIsPinned":
      return update.chat_id === chatId;
    default:
      return false;
  }
}
