import type { Disposable } from "../../base/Disposable.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";

const lookMs = 500;
/** Muted sound still sends packets, fifty a second. */
const silenceMs = 1500;
const firstWordLimitMs = 10_000;
const connectLimitMs = 15_000;
const lossLimitMs = 30_000;
/** The other side's microphone may be gone, which no other road brings back. */
const vainRestarts = 3;

interface WatchActions {
  /** A signal of the other side has arrived. */
  hasHeard(): boolean;
  /** False while an earlier try is under way. */
  restart(): boolean;
  failed(text: TextKey): void;
  /** `isWell` has changed. */
  changed(): void;
}

/** Notices a lost connection within two seconds; the browser itself takes up to seven. */
export class ConnectionWatch implements Disposable {
  /** The other side can be heard, as far as anybody can tell. */
  isWell = false;
  private readonly timer: ReturnType<typeof setInterval>;
  private readonly begun = performance.now();
  private wasConnected = false;
  private packets = 0;
  private lastSound = 0;
  private lastWell = 0;
  private silentRestarts = 0;

  constructor(
    private readonly peer: RTCPeerConnection,
    private readonly actions: WatchActions,
  ) {
    this.timer = setInterval(() => void this.look(), lookMs);
  }

  dispose(): void {
    clearInterval(this.timer);
  }

  private async look(): Promise<void> {
    const packets = await this.receivedSound();
    const { connectionState: state } = this.peer;
    if (state === "closed") return;
    const now = performance.now();
    const isConnected = state === "connected";
    if (isConnected) this.wasConnected = true;
    if (!this.wasConnected) return this.checkStart(now - this.begun);

    if (packets > this.packets) {
      this.lastSound = now;
      this.silentRestarts = 0;
    }
    this.packets = packets;
    const isSilent =
      this.lastSound > 0 && now - this.lastSound > silenceMs && this.silentRestarts < vainRestarts;
    const isWell = isConnected && !isSilent;
    if (isWell !== this.isWell) {
      this.isWell = isWell;
      this.actions.changed();
    }
    if (isWell) {
      this.lastWell = now;
      return;
    }
    if (now - this.lastWell > lossLimitMs) this.actions.failed("callConnectionLost");
    else if (this.actions.restart()) this.silentRestarts += 1;
  }

  private checkStart(passed: number): void {
    const limit = this.actions.hasHeard() ? connectLimitMs : firstWordLimitMs;
    if (passed > limit) this.actions.failed("callNotConnected");
  }

  private async receivedSound(): Promise<number> {
    const report = await this.peer.getStats();
    const sound = [...report.values()].find(({ type, kind }) => type === "inbound-rtp" && kind === "audio");
    return sound?.packetsReceived ?? 0;
  }
}
