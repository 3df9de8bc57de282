import type { chatActiveStories } from "../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { Disposable } from "../../base/Disposable.ts";
import { emptyList } from "../../base/emptyList.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { TdError } from "../../tdlib/TdError.ts";

/** What one chat shows for a day. */
export interface StoryRow {
  readonly chatId: number;
  readonly order: number;
  /** The oldest first. */
  readonly storyIds: readonly number[];
  /** The first that the user hasn't seen; undefined when they saw all. */
  readonly unreadId: number | undefined;
}

export interface StoryRef {
  readonly chatId: number;
  readonly storyId: number;
}

/** Whose stories an account can see. TDLib tells of changes from the start, and of the rest when asked. */
export class StoryStore extends ChangeNotifier {
  state: "idle" | "loading" | "failed" | "complete" = "idle";
  /** Why they couldn't be loaded. */
  error: unknown;
  private readonly known = new Map<number, StoryRow>();
  private sorted: readonly StoryRow[] | undefined = emptyList;
  private readonly subscription: Disposable;

  constructor(private readonly td: TdAccount) {
    super();
    this.subscription = td.updates.listen((update) => {
      if (update["@type"] === "updateChatActiveStories") this.take(update.active_stories);
    });
  }

  override dispose(): void {
    this.subscription.dispose();
    super.dispose();
  }

  /** In their order; a new list object only when something changed. */
  get rows(): readonly StoryRow[] {
    this.sorted ??= [...this.known.values()].sort((a, b) => b.order - a.order || b.chatId - a.chatId);
    return this.sorted;
  }

  find(chatId: number): StoryRow | undefined {
    return this.known.get(chatId);
  }

  has({ chatId, storyId }: StoryRef): boolean {
    return this.find(chatId)?.storyIds.includes(storyId) === true;
  }

  /** Asks for all that there are. */
  async load(): Promise<void> {
    if (this.state === "loading" || this.state === "complete") return;
    this.setState("loading");
    try {
      while (!this.isDisposed)
        await this.td.query({ "@type": "loadActiveStories", story_list: { "@type": "storyListMain" } });
    } catch (error) {
      this.error = error;
      const isEnd = error instanceof TdError && error.code === 404;
      this.setState(isEnd ? "complete" : "failed");
    }
  }

  private take(active: chatActiveStories): void {
    const { chat_id: chatId, order, list, max_read_story_id: lastRead } = active;
    const storyIds = active.stories.map(({ story_id }) => story_id);
    if (order > 0 && storyIds.length > 0 && list?.["@type"] === "storyListMain")
      this.known.set(chatId, { chatId, order, storyIds, unreadId: storyIds.find((id) => id > lastRead) });
    else if (!this.known.delete(chatId)) return;
    this.sorted = undefined;
    this.notifyListeners();
  }

  private setState(state: typeof this.state): void {
    this.state = state;
    this.notifyListeners();
  }
}
