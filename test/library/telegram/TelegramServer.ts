import { createServer, type Socket } from "node:net";
import { gunzipSync } from "node:zlib";
import { encodeTlString, decodeTlString } from "../../../host/tdlib/binlog/tlString.ts";
import { ObfuscatedStream } from "./ObfuscatedStream.ts";
import { PacketCipher } from "./PacketCipher.ts";

export class TelegramServer {
  private readonly server = createServer((socket) => this.greet(socket));
  readonly log: string[] = [];
  constructor(readonly authKey: Buffer) {}
  listen(): Promise<number> {
    return new Promise((resolve) => {
      this.server.listen(0, "127.0.0.1", () => resolve((this.server.address() as { port: number }).port));
    });
  }
  private greet(socket: Socket): void {
    socket.on("error", () => socket.destroy());
    socket.once("data", () => {
      socket.write(Buffer.of(5, 0));
      socket.once("data", (request) => {
        console.error("connect", request.toString("hex"));
        socket.write(Buffer.of(5, 0, 0, 1, 0, 0, 0, 0, 0, 0));
        const stream = new ObfuscatedStream();
        const cipher = new PacketCipher(this.authKey);
        socket.on("data", (bytes) => { try {
          for (const packet of stream.read(bytes)) { console.error("packet", packet.length, packet.toString("hex").slice(0,300));
            if (packet.length < 30) { console.error("short", packet.toString("hex")); continue; }
            const plain = cipher.decrypt(packet);
            console.error("got", plain.length, plain.subarray(0, 300).toString("hex"));
          } } catch (e) { console.error(e, bytes.length, bytes.toString('hex').slice(0,200)); }
        });
      });
    });
  }
}
