import { PagedList, type PageStart } from "../base/PagedList.ts";
import type { Account } from "../models/Account.ts";
import type { FoundPage } from "../tdlib/searchChat.ts";
import type { ChatMessage } from "./ChatMessage.ts";
import { followMessages } from "./followMessages.ts";
import { TDParse } from "./TDParse.ts";

/** The messages that one question finds, the newest first, as they are by now; none that the user doesn't want to see. */
export class MessagePages extends PagedList<ChatMessage> {
  constructor(
    private readonly account: Pick<Account, "td" | "unwanted">,
    private readonly ask: (start: string) => Promise<FoundPage>,
    private readonly isMeant: (message: ChatMessage) => boolean = () => true,
  ) {
    super();
    this.connections.add(followMessages(account.td.updates, (renew) => this.change(renew)));
    this.connections.add(account.unwanted.addListener(() => this.renew()));
  }

  protected async loadPage({ next: start }: PageStart) {
    const { messages, next } = await this.ask(start);
    const items = TDParse.messages({ messages }).filter(
      (message) => this.isMeant(message) && !this.account.unwanted.has(message),
    );
    return { items, next, isLast: !next };
  }

  protected override keyOf({ chatId, id }: ChatMessage): string {
    return `${chatId}:${id}`;
  }
}
