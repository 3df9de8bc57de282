import type * as td from "../../../protocol/generated/td.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

/** In seconds. Timers can't wait for ever, and stand still while the machine sleeps. */
const longestWait = 3600;

/** Which topics are muted by themselves: TDLib tells for how long, and says nothing when that is over. */
export class TopicMutes {
  /** By Telegram's clock. */
  private readonly ends = new Map<number, number>();
  private readonly timers = new Map<number, ReturnType<typeof setTimeout>>();

  constructor(
    private readonly td: Pick<TdAccount, "clock">,
    private readonly onEnd: (topicId: number) => void,
  ) {}

  take(topicId: number, { mute_for }: Pick<td.chatNotificationSettings, "mute_for">): void {
    this.ends.set(topicId, this.td.clock.now + mute_for);
    this.follow(topicId);
  }

  isMuted(topicId: number): boolean {
    return this.left(topicId) > 0;
  }

  dispose(): void {
    for (const timer of this.timers.values()) clearTimeout(timer);
  }

  private left(topicId: number): number {
    return (this.ends.get(topicId) ?? 0) - this.td.clock.now;
  }

  private follow(topicId: number): void {
    clearTimeout(this.timers.get(topicId));
    this.timers.delete(topicId);
    if (!this.isMuted(topicId)) return;
    const look = () => {
      this.follow(topicId);
      if (!this.isMuted(topicId)) this.onEnd(topicId);
    };
    this.timers.set(topicId, setTimeout(look, Math.min(longestWait, this.left(topicId)) * 1000));
  }
}
