import { createServer, type Server, type Socket } from "node:net";
import { encodeTlString } from "../../../host/tdlib/binlog/tlString.ts";
import { vectorId } from "../scheme/definitions.ts";
import { TlReader } from "../scheme/TlReader.ts";
import { int32, int64 } from "../scheme/tlValues.ts";
import { acceptProxyRequest } from "./acceptProxyRequest.ts";
import { LineDirection } from "./LineDirection.ts";
import { ObfuscatedStream } from "./ObfuscatedStream.ts";
import { PacketCipher } from "./PacketCipher.ts";
import { type Answerer, TelegramSession } from "./TelegramSession.ts";

interface KeyHolder {
  readonly cipher: PacketCipher;
  readonly answer: Answerer;
  readonly sessions: Map<bigint, TelegramSession>;
}

/**
 * The way between clients and the small Telegram: a proxy behind which every address leads there. Each account has a
 * login key that both sides know from the start.
 */
export class TelegramLine {
  /** New connections are turned away. */
  isDown = false;
  /** Milliseconds that everything is on its way, in each direction. */
  lag = 0;
  /** In each direction; all connections together. */
  bytesPerSecond = Number.POSITIVE_INFINITY;
  readonly up = new LineDirection(this);
  readonly down = new LineDirection(this);
  private readonly sockets = new Set<Socket>();
  /** Connections that lead nowhere any more. Nobody closes them. */
  private readonly dead = new WeakSet<Socket>();
  private readonly holders = new Map<string, KeyHolder>();
  private readonly servers: Server[] = [];

  /** On a port of this machine, or on a socket in the file system. Each device may have its own. */
  async listen(address: string | number = 0): Promise<void> {
    const server = createServer((socket) => {
      if (this.isDown) socket.destroy();
      else acceptProxyRequest(socket, () => this.serve(socket));
    });
    this.servers.push(server);
    await new Promise<void>((resolve) => {
      if (typeof address === "number") server.listen(address, "127.0.0.1", resolve);
      else server.listen(address, resolve);
    });
  }

  /** Lets in who has this key. */
  admit(authKey: Uint8Array, answer: Answerer): Iterable<TelegramSession> {
    const cipher = new PacketCipher(Buffer.from(authKey));
    const sessions = new Map<bigint, TelegramSession>();
    this.holders.set(cipher.keyId.toString("hex"), { cipher, answer, sessions });
    return { [Symbol.iterator]: () => sessions.values() };
  }

  /** Ends all connections. The next ones go on with what was under way. */
  cut(): void {
    for (const socket of this.sockets) socket.destroy();
  }

  /** The connections that there are go silent, as after a journey. */
  goSilent(): void {
    for (const socket of this.sockets) this.dead.add(socket);
  }

  /**
   * No connection until `end`. What happens meanwhile has to be asked for, as after a night. Nobody may tell the client
   * that its connections are gone.
   */
  breakDown({ isSilent = false } = {}): { end: () => void } {
    this.isDown = true;
    if (isSilent) this.goSilent();
    else this.cut();
    return { end: () => this.recover() };
  }

  recover(): void {
    if (!this.isDown) return;
    for (const { sessions } of this.holders.values())
      for (const session of sessions.values()) session.forgetUnconfirmed();
    this.isDown = false;
  }

  close(): void {
    for (const server of this.servers) server.close();
    this.cut();
  }

  private serve(socket: Socket): void {
    const stream = new ObfuscatedStream();
    const sessions = new Set<TelegramSession>();
    const senders = new Map<KeyHolder, (packet: Buffer) => void>();
    const way = this.down.connect(
      (bytes) => !this.dead.has(socket) && socket.writable && socket.write(bytes),
    );
    const write = (packet: Buffer) => way.write(stream.write(packet));
    const senderFor = (holder: KeyHolder) => {
      const known = senders.get(holder);
      if (known) return known;
      const sender = (packet: Buffer) => write(holder.cipher.encrypt(packet));
      senders.set(holder, sender);
      return sender;
    };
    this.sockets.add(socket);
    socket.setNoDelay(true);
    socket.on("close", () => {
      this.sockets.delete(socket);
      for (const session of sessions) for (const send of senders.values()) session.disconnect(send);
    });
    const hear = (bytes: Buffer) => {
      if (this.dead.has(socket)) return;
      for (const packet of stream.read(bytes)) {
        const holder = this.holders.get(packet.toString("hex", 0, 8));
        // What was on its way when the connection ended still arrives.
        const sender = holder && !socket.destroyed ? senderFor(holder) : undefined;
        if (holder) sessions.add(receive(holder, packet, sender));
        else if (packet.readBigUInt64LE(0) === 0n) write(answerProbe(packet));
      }
    };
    socket.pipe(this.up.connect(hear));
  }
}

function receive(holder: KeyHolder, packet: Buffer, send?: (packet: Buffer) => void): TelegramSession {
  const reader = new TlReader(holder.cipher.decrypt(packet));
  const salt = reader.int64();
  const sessionId = reader.int64();
  const messageId = reader.int64();
  reader.int32();
  let session = holder.sessions.get(sessionId);
  if (!session) {
    session = new TelegramSession(sessionId, holder.answer);
    holder.sessions.set(sessionId, session);
  }
  if (send) session.connect(send);
  session.receive(salt, messageId, Buffer.from(reader.take(reader.int32())));
  return session;
}

/** The library begins a key exchange on each connection, only to see whether it works. */
function answerProbe(packet: Buffer): Buffer {
  const body = Buffer.concat([
    int32(0x05162463),
    packet.subarray(24, 40),
    Buffer.alloc(16, 7),
    encodeTlString(Buffer.alloc(8, 7)),
    int32(vectorId),
    int32(0),
  ]);
  const messageId = (BigInt(Math.floor(Date.now() / 1000)) << 32n) | 1n;
  return Buffer.concat([int64(0), int64(messageId), int32(body.length), body]);
}
