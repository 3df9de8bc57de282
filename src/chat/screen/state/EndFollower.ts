import type { ChatViewModel } from "../../model/ChatViewModel.ts";

/**
 * Whoever has the end of a conversation before them follows it: new messages come in until the first that came since
 * reaches the top. Everybody else stands where they read, whatever comes.
 */
export class EndFollower {
  /** The newest message when the reader last saw the end; undefined while they stand. */
  private sawTo: number | undefined;

  constructor(private readonly model: Pick<ChatViewModel, "window">) {}

  get isFollowing(): boolean {
    return this.sawTo !== undefined;
  }

  /** The reader sees the end, or went there. */
  follow(): void {
    this.sawTo = this.model.window.newestVisible?.id ?? 0;
  }

  stand(): void {
    this.sawTo = undefined;
  }

  /** The first message that came since the reader saw the end: it stays in view. */
  get firstNew(): number | undefined {
    const { window } = this.model;
    if (this.sawTo === undefined) return undefined;
    for (const { id } of window.after(this.sawTo)) if (window.isVisible(id)) return id;
    return undefined;
  }
}
