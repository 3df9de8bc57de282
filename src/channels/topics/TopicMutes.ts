import type * as td from "../../../protocol/generated/td.ts";
import type { Disposable } from "../../base/Disposable.ts";
import { startWait } from "../../base/passedTime.ts";

/** Which topics are muted by themselves: TDLib tells for how long, and says nothing when that is over. */
export class TopicMutes {
  private readonly ends = new Map<number, Disposable>();

  constructor(private readonly onEnd: (topicId: number) => void) {}

  take(topicId: number, { mute_for }: Pick<td.chatNotificationSettings, "mute_for">): void {
    this.ends.get(topicId)?.dispose();
    this.ends.delete(topicId);
    if (mute_for <= 0) return;
    const end = startWait(mute_for * 1000, () => {
      this.ends.delete(topicId);
      this.onEnd(topicId);
    });
    this.ends.set(topicId, end);
  }

  isMuted(topicId: number): boolean {
    return this.ends.has(topicId);
  }

  dispose(): void {
    for (const end of this.ends.values()) end.dispose();
  }
}
