import type { message } from "../../protocol/generated/td.ts";
import { PagedList, type PageStart } from "../base/PagedList.ts";
import type { Account } from "../models/Account.ts";
import type { FoundPage } from "../tdlib/searchChat.ts";
import type { ChatMessage } from "./ChatMessage.ts";
import { followMessages } from "./followMessages.ts";
import { TDParse } from "./TDParse.ts";

interface MessagePagesOptions {
  /** Leaves out what Telegram finds, too. */
  readonly isMeant?: (message: ChatMessage) => boolean;
  /** For lists of all that there is: whether a message that is sent only now belongs there. */
  readonly isNews?: (message: message) => boolean;
}

/** The messages that one question finds, the newest first, as they are by now; none that the user doesn't want to see. */
export class MessagePages extends PagedList<ChatMessage> {
  constructor(
    private readonly account: Pick<Account, "td" | "unwanted">,
    private readonly ask: (start: string) => Promise<FoundPage>,
    private readonly options: MessagePagesOptions = {},
  ) {
    super();
    const { td, unwanted } = account;
    this.connections.add(
      followMessages(td.updates, (renew) =>
        this.change((items) => {
          const renewed = renew(items);
          // Nearly all updates are about messages elsewhere.
          return renewed === items ? items : this.withoutUnwanted(renewed);
        }),
      ),
    );
    this.connections.add(
      unwanted.addListener(() => {
        this.change((items) => this.withoutUnwanted(items));
        // Others may be wanted again.
        this.renew();
      }),
    );
    const { isNews } = options;
    this.connections.add(
      td.updates.listen((update) => {
        if (update["@type"] === "zelkMessagesSkipped") this.renew();
        const isSent = update["@type"] === "updateMessageSendSucceeded";
        if (!isSent && update["@type"] !== "updateNewMessage") return;
        const { message } = update;
        // What is on its way gets another id, and what waits for its date isn't in the chat yet.
        if (message.sending_state || message.scheduling_state || !isNews?.(message)) return;
        for (const item of this.parse([message])) this.addFirst(item);
      }),
    );
  }

  protected async loadPage({ next: start }: PageStart) {
    const { messages, next } = await this.ask(start);
    return { items: this.parse(messages), next, isLast: !next || next === start };
  }

  protected override keyOf({ chatId, id }: ChatMessage): string {
    return `${chatId}:${id}`;
  }

  private parse(messages: readonly message[]): readonly ChatMessage[] {
    const { isMeant } = this.options;
    const parsed = TDParse.messages({ messages });
    return this.withoutUnwanted(isMeant ? parsed.filter(isMeant) : parsed);
  }

  private withoutUnwanted(messages: readonly ChatMessage[]): readonly ChatMessage[] {
    const { unwanted } = this.account;
    return messages.some((message) => unwanted.has(message))
      ? messages.filter((message) => !unwanted.has(message))
      : messages;
  }
}
