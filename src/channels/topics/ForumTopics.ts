import type { ConnectionState } from "../../../protocol/generated/td.ts";
import { Broadcast } from "../../base/Broadcast.ts";
import type { Account } from "../../models/Account.ts";
import { hasLine } from "../../tdlib/connection/hasLine.ts";
import { TopicList } from "./TopicList.ts";

/** The account, as far as its topics need it. */
export type TopicsOwner = Pick<Account, "chats" | "people" | "td" | "unwanted">;

/**
 * The topics of an account's forums: `account.topics.of(chatId)`. A list is made when somebody first asks for it, or
 * when TDLib names one of its topics, and is kept from then on: without a network nobody could ask again.
 */
export class ForumTopics {
  /** Topics that Telegram doesn't have any more. */
  readonly deletions = new Broadcast<{ readonly chatId: number; readonly topicId: number }>();
  private readonly lists = new Map<number, TopicList>();
  /** Also while TDLib still asks what was missed. */
  private hasLine = true;

  constructor(private readonly account: TopicsOwner) {
    account.td.updates.listen((update) => {
      if (update["@type"] === "updateForumTopicInfo") this.of(update.info.chat_id).handle(update);
      else if (update["@type"] === "updateConnectionState") this.followConnection(update.state["@type"]);
      else if ("message" in update && "chat_id" in update.message)
        this.lists.get(update.message.chat_id)?.handle(update);
      else if ("chat_id" in update) this.lists.get(update.chat_id)?.handle(update);
    });
  }

  private followConnection(state: ConnectionState["@type"]): void {
    if (hasLine(state) && !this.hasLine) for (const list of this.lists.values()) list.outdate();
    this.hasLine = hasLine(state);
  }

  of(chatId: number): TopicList {
    const known = this.lists.get(chatId);
    if (known) return known;
    const list = new TopicList(chatId, this.account, (topicId) => this.deletions.add({ chatId, topicId }));
    this.lists.set(chatId, list);
    this.account.td.resources.add(list);
    return list;
  }
}
