import type * as td from "../../../protocol/generated/td.ts";
import type { Disposable } from "../../base/Disposable.ts";
import { startWait } from "../../base/passedTime.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

/** Which topics are muted by themselves: TDLib tells for how long, and says nothing when that is over. */
export class TopicMutes {
  /** By Telegram's clock. */
  private readonly ends = new Map<number, number>();
  private readonly waits = new Map<number, Disposable>();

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
    for (const wait of this.waits.values()) wait.dispose();
  }

  private left(topicId: number): number {
    return (this.ends.get(topicId) ?? 0) - this.td.clock.now;
  }

  private follow(topicId: number): void {
    this.waits.get(topicId)?.dispose();
    this.waits.delete(topicId);
    if (!this.isMuted(topicId)) return;
    const look = () => {
      this.follow(topicId);
      if (!this.isMuted(topicId)) this.onEnd(topicId);
    };
    this.waits.set(topicId, startWait(this.left(topicId) * 1000, look));
  }
}
