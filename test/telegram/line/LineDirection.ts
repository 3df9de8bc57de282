import { Writable } from "node:stream";
import { delay } from "../../../src/base/timing.ts";

/** Bytes that are on their way together. */
const packetSize = 1400;

/** One direction of a line. All connections share it, and each has one packet at a time on its way. */
export class LineDirection {
  /** So many bytes have come through. */
  carried = 0;
  private freeAt = 0;

  constructor(private readonly line: { readonly lag: number; readonly bytesPerSecond: number }) {}

  /** What a connection writes there arrives in the same order. */
  connect(arrive: (bytes: Buffer) => void): Writable {
    return new Writable({
      write: (bytes: Buffer, _, done) => {
        if (this.line.bytesPerSecond < Number.POSITIVE_INFINITY)
          return void this.squeeze(bytes, arrive).then(() => done());
        this.deliver(bytes, arrive);
        done();
      },
    });
  }

  private async squeeze(bytes: Buffer, arrive: (bytes: Buffer) => void): Promise<void> {
    for (let at = 0; at < bytes.length; at += packetSize) {
      const packet = bytes.subarray(at, at + packetSize);
      const now = performance.now();
      this.freeAt = Math.max(now, this.freeAt) + (packet.length / this.line.bytesPerSecond) * 1000;
      await delay(this.freeAt - now);
      this.deliver(packet, arrive);
    }
  }

  private deliver(bytes: Buffer, arrive: (bytes: Buffer) => void): void {
    this.carried += bytes.length;
    if (this.line.lag > 0) setTimeout(arrive, this.line.lag, bytes);
    else arrive(bytes);
  }
}
