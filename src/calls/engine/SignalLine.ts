/*
 * Numbers outgoing signals from 1 and sends each again until a receipt covers it; incoming ones
 * wait in `early` until their number is next, then go to `deliver` one at a time. Every message
 * carries the highest number received without a gap, so signals serve as receipts too. After
 * `dispose` nothing more is sent or newly delivered.
 */
import type { Disposable } from "../../base/Disposable.ts";
import { debugLog } from "../../base/debugLog.ts";
import type { Signal, SignalMessage } from "./Signal.ts";
import type { SignalCipher } from "./SignalCipher.ts";

const firstWaitMs = 500;
const longestWaitMs = 3000;

interface SignalRoad {
  readonly cipher: Pick<SignalCipher, "seal" | "open">;
  send(bytes: Uint8Array): void;
  deliver(signal: Signal): Promise<void>;
}

/** Telegram may lose signals or swap them: here each arrives once and in its order. */
export class SignalLine implements Disposable {
  private lastSent = 0;
  private lastReceived = 0;
  /** Timers that send again what has no receipt yet, by number. */
  private readonly waiting = new Map<number, ReturnType<typeof setTimeout>>();
  /** What came before its turn. */
  private readonly early = new Map<number, Signal>();
  private delivery = Promise.resolve();
  private hasEnded = false;
  private heard = false;

  constructor(private readonly road: SignalRoad) {}

  /** The other side has said something that only it can say. */
  get hasHeard(): boolean {
    return this.heard;
  }

  /** Gives the signal's number. */
  send(signal: Signal): number {
    this.lastSent += 1;
    this.transmit(this.lastSent, signal, firstWaitMs);
    return this.lastSent;
  }

  /** It may not have arrived yet. */
  isWaitingFor(sent: number): boolean {
    return this.waiting.has(sent);
  }

  async receive(bytes: Uint8Array<ArrayBuffer>): Promise<void> {
    const message = await this.road.cipher.open(bytes);
    if (!message || this.hasEnded) return;
    this.heard = true;
    for (const [number, timer] of this.waiting) {
      // A receipt covers all numbers up to its own: `a` = 3 settles 1, 2 and 3 even if earlier
      // receipts were lost.
      if (number > message.a) continue;
      clearTimeout(timer);
      this.waiting.delete(number);
    }
    // A bare receipt gets no receipt, or the two sides would answer each other forever.
    if (message.t === undefined) return;
    // A repeated signal isn't kept, but is still acknowledged below, since the first receipt may
    // have been lost.
    if (message.n > this.lastReceived) this.early.set(message.n, message);
    // With 2 received and 4 waiting, the arrival of 3 releases both 3 and 4, and the receipt then
    // says 4.
    for (let next = this.nextSignal(); next; next = this.nextSignal()) this.deliver(next);
    void this.write({ n: 0, a: this.lastReceived });
  }

  dispose(): void {
    this.hasEnded = true;
    for (const timer of this.waiting.values()) clearTimeout(timer);
    this.waiting.clear();
  }

  private nextSignal(): Signal | undefined {
    const signal = this.early.get(this.lastReceived + 1);
    if (!signal) return undefined;
    this.lastReceived += 1;
    this.early.delete(this.lastReceived);
    return signal;
  }

  private deliver(signal: Signal): void {
    // The catch keeps one failed signal from blocking those queued behind it.
    this.delivery = this.delivery
      .then(() => (this.hasEnded ? undefined : this.road.deliver(signal)))
      .catch((error) => debugLog(`📞 [call media] ${signal.t} failed: ${error}`));
  }

  private transmit(n: number, signal: Signal, waitMs: number): void {
    if (this.hasEnded) return;
    // The waits grow from 500 to 750 and 1125 ms, up to 3000; tries go on until a receipt or
    // `dispose`.
    const again = () => this.transmit(n, signal, Math.min(waitMs * 1.5, longestWaitMs));
    this.waiting.set(n, setTimeout(again, waitMs));
    void this.write({ ...signal, n, a: this.lastReceived });
  }

  private async write(message: SignalMessage): Promise<void> {
    const bytes = await this.road.cipher.seal(message);
    // The line may have ended while the message was being sealed.
    if (!this.hasEnded) this.road.send(bytes);
  }
}
