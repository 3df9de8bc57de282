import { createSocket, type Socket } from "node:dgram";

/** Everything between two pages goes through here, and may be lost. */
export class WeakNetwork {
  isAway = false;
  private readonly sockets: Socket[] = [];

  /** A candidate that leads here, and on to the one given; null for one that isn't needed. */
  async through(candidate: string): Promise<string | null> {
    const parts = candidate.split(" ");
    const [, , protocol, , address, port] = parts;
    if (protocol !== "udp" || !/^[\d.]+$/.test(address!)) return null;
    const near = createSocket("udp4");
    const far = createSocket("udp4");
    this.sockets.push(near, far);
    let sender = { address: "", port: 0 };
    near.on("message", (data, from) => {
      sender = from;
      if (!this.isAway) far.send(data, Number(port), address);
    });
    far.on("message", (data) => {
      if (!this.isAway && sender.port) near.send(data, sender.port, sender.address);
    });
    await new Promise<void>((resolve) => near.bind(0, resolve));
    return parts.with(5, String(near.address().port)).join(" ");
  }

  close(): void {
    for (const socket of this.sockets) socket.close();
  }
}
