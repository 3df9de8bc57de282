import { createServer, type Socket } from "node:net";
import { encodeTlString } from "../../../host/tdlib/binlog/tlString.ts";
import { acceptProxyRequest } from "./acceptProxyRequest.ts";
import { fileContent } from "./fileContent.ts";
import { ObfuscatedStream } from "./ObfuscatedStream.ts";
import { PacketCipher } from "./PacketCipher.ts";
import { type Answer, TelegramSession } from "./TelegramSession.ts";
import type { TlReader } from "./TlReader.ts";
import { constructorId, int32, int64 } from "./tlValues.ts";

/** Telegram's methods that are answered, by their numbers in the schema that the library speaks. */
const methods = {
  getState: "edd4882a",
  getDifference: "19c2f763",
  sendMessage: "fef48f62",
  logOut: "3e72ba19",
  getFile: "be5335be",
  dropAnswer: "58e4a740",
} as const;

/**
 * Just enough of Telegram for the library to be connected, behind a proxy that brings every
 * address here: texts go out and come in, and sessions end. Other methods are refused.
 */
export class TelegramServer {
  private readonly server = createServer((socket) => acceptProxyRequest(socket, () => this.serve(socket)));
  private readonly cipher: PacketCipher;
  private readonly sessions = new Set<TelegramSession>();
  private readonly ended = new WeakSet<TelegramSession>();
  private readonly cut = new WeakSet<TelegramSession>();
  /** The connection that asked for the state of updates gets them. */
  private main: TelegramSession | null = null;
  private lastMessageId = 10;
  private updateCount = 100;

  constructor(authKey: Uint8Array) {
    this.cipher = new PacketCipher(Buffer.from(authKey));
  }

  /** The proxy's port on this machine. */
  listen(): Promise<number> {
    return new Promise((resolve) => {
      this.server.listen(0, "127.0.0.1", () => resolve((this.server.address() as { port: number }).port));
    });
  }

  /** A user writes to the account in their private chat. */
  deliverText(userId: number, text: string): void {
    this.main?.push(
      Buffer.concat([
        constructorId("313bc7f8"), // updateShortMessage
        int32(0),
        int32(this.nextMessageId()),
        int64(userId),
        encodeTlString(text),
        ...this.nextUpdate(),
      ]),
    );
  }

  /** Ends the account's sessions, as from another device. */
  endSessions(): void {
    for (const session of this.sessions) this.ended.add(session);
    this.main?.push(constructorId("e317af7e")); // updatesTooLong: the library then asks, and learns it
  }

  /** The connections that there are lead nowhere any more, as after a journey. Nobody closes them. */
  cutOff(): void {
    for (const session of this.sessions) this.cut.add(session);
  }

  private serve(socket: Socket): void {
    const stream = new ObfuscatedStream();
    const session: TelegramSession = new TelegramSession(
      (packet) => {
        if (!this.cut.has(session)) socket.write(stream.write(this.cipher.encrypt(packet)));
      },
      (method, parameters) => this.answer(method, parameters, session),
    );
    this.sessions.add(session);
    socket.on("close", () => this.sessions.delete(session));
    socket.on("data", (bytes) => {
      if (this.cut.has(session)) return;
      for (const packet of stream.read(bytes)) {
        if (packet.readBigUInt64LE(0) === 0n) socket.write(stream.write(answerProbe(packet)));
        else session.receive(this.cipher.decrypt(packet));
      }
    });
  }

  private answer(method: string, parameters: TlReader, session: TelegramSession): Answer {
    if (this.ended.has(session)) return { code: 401, message: "SESSION_REVOKED" };
    const now = Math.floor(Date.now() / 1000);
    switch (method) {
      case methods.getState:
        this.main = session;
        return Buffer.concat([constructorId("a56c2a3e"), ...[this.updateCount, 0, now, 1, 0].map(int32)]);
      case methods.getDifference:
        this.main = session;
        return Buffer.concat([constructorId("5d75a138"), int32(now), int32(1)]);
      case methods.sendMessage:
        return Buffer.concat([
          constructorId("9015e101"), // updateShortSentMessage
          int32(0),
          int32(this.nextMessageId()),
          ...this.nextUpdate(),
        ]);
      case methods.logOut:
        return Buffer.concat([constructorId("c3a2835f"), int32(0)]);
      case methods.getFile:
        return sendFilePart(parameters.rest());
      case methods.dropAnswer:
        return constructorId("cd78e586"); // it was running
      default:
        return { code: 400, message: "METHOD_INVALID" };
    }
  }

  private nextMessageId(): number {
    this.lastMessageId += 1;
    return this.lastMessageId;
  }

  /** Number of updates so far, how many this one counts for, and its date. */
  private nextUpdate(): Buffer[] {
    this.updateCount += 1;
    return [int32(this.updateCount), int32(1), int32(Math.floor(Date.now() / 1000))];
  }
}

/** Every file here has the same content. The request ends with the offset and the limit. */
function sendFilePart(request: Buffer): Buffer {
  const offset = Number(request.readBigInt64LE(request.length - 12));
  const limit = request.readInt32LE(request.length - 4);
  const bytes = fileContent.subarray(offset, offset + limit);
  // A file of an unknown type, without a date.
  return Buffer.concat([
    constructorId("096a18d5"),
    constructorId("aa963b05"),
    int32(0),
    encodeTlString(bytes),
  ]);
}

/** The library begins a key exchange on each connection, only to see whether it works. */
function answerProbe(packet: Buffer): Buffer {
  const nonce = packet.subarray(24, 40);
  const body = Buffer.concat([
    constructorId("05162463"),
    nonce,
    Buffer.alloc(16, 7),
    encodeTlString(Buffer.alloc(8, 7)),
    constructorId("1cb5c415"),
    int32(0),
  ]);
  const messageId = (BigInt(Math.floor(Date.now() / 1000)) << 32n) | 1n;
  return Buffer.concat([int64(0), int64(messageId), int32(body.length), body]);
}
