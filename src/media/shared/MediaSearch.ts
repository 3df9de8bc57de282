import type { message } from "../../../protocol/generated/td.ts";
import { type FoundPage, searchChat } from "../../tdlib/searchChat.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { tabs } from "./tabs.ts";

const pageSize = 80;

/** One search for shared media, page after page, the newest first. */
export class MediaSearch {
  state: "idle" | "loading" | "failed" | "complete" = "idle";
  /** How many pages came; one may be empty and still not be the last. */
  pageCount = 0;
  private next = "";

  constructor(
    private readonly td: Pick<TdAccount, "query">,
    /** 0 for all chats. */
    private readonly chatId: number,
    private readonly tab: number,
    private readonly query: string,
    private readonly onChange: (messages: readonly message[]) => void,
  ) {}

  /** One page at a time; a failed one is asked for again. */
  async loadMore(): Promise<void> {
    if (this.state === "loading" || this.state === "complete") return;
    this.state = "loading";
    this.onChange([]);
    try {
      const { messages, next } = await (this.chatId === 0 ? this.askAllChats() : this.askChat());
      this.state = next === "" || next === this.next ? "complete" : "idle";
      this.next = next;
      this.pageCount += 1;
      this.onChange(messages);
    } catch {
      this.state = "failed";
      this.onChange([]);
    }
  }

  private askChat(): Promise<FoundPage> {
    const filter = { "@type": tabs[this.tab]!.filter } as const;
    const question = { chat_id: this.chatId, query: this.query, limit: pageSize, filter };
    return searchChat(this.td, question, this.next);
  }

  private async askAllChats(): Promise<FoundPage> {
    const { messages, next_offset } = await this.td.query({
      "@type": "searchMessages",
      query: this.query,
      offset: this.next,
      limit: pageSize,
      filter: { "@type": tabs[this.tab]!.filter },
      min_date: 0,
      max_date: 0,
    });
    return { messages, next: next_offset };
  }
}
