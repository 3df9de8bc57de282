import { TdError } from "../../tdlib/TdError.ts";
import type { TdRequest } from "../../tdlib/TdObject.ts";
import { ChatListRef } from "./ChatListRef.ts";

type Load = (request: TdRequest<"loadChats">) => Promise<unknown>;

/** Makes TDLib announce more chats of its lists, one page at a time for each list. */
export class ListLoader {
  private readonly loading = new Map<ChatListRef, Promise<boolean>>();
  private readonly exhausted = new Set<ChatListRef>();
  private readonly tried = new Set<ChatListRef>();
  private readonly errors = new Map<ChatListRef, unknown>();

  constructor(
    private readonly request: Load,
    private readonly onLoaded: () => void,
  ) {}

  /** The first page is here, or failed to come. */
  hasTried(list: ChatListRef): boolean {
    return this.tried.has(list);
  }

  /** Why the last page that was wanted couldn't be had; undefined when it came. */
  errorOf(list: ChatListRef): unknown {
    return this.errors.get(list);
  }

  isExhausted(list: ChatListRef): boolean {
    return this.exhausted.has(list);
  }

  /** False when TDLib refuses; a page that is under way already is the one that is waited for. */
  load(list: ChatListRef, limit: number): Promise<boolean> {
    if (this.exhausted.has(list)) return Promise.resolve(true);
    const page = this.loading.get(list) ?? this.loadPage(list, limit);
    this.loading.set(list, page);
    return page;
  }

  private async loadPage(list: ChatListRef, limit: number): Promise<boolean> {
    let failure: unknown;
    try {
      await this.request({ "@type": "loadChats", chat_list: ChatListRef.toTd(list), limit });
    } catch (error) {
      if (error instanceof TdError && error.code === 404) this.exhausted.add(list);
      else failure = error;
    }
    this.loading.delete(list);
    this.tried.add(list);
    this.errors.set(list, failure);
    this.onLoaded();
    return failure === undefined;
  }
}
