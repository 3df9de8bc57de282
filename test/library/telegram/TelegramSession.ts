/*
 * Plays the server's end of one connection. A packet goes into `receive`, its message is unwrapped
 * layer by layer, protocol messages are answered on the spot, and what remains goes to the `call`
 * callback, whose answer is sent back as a result. Everything that leaves passes through one
 * writer, which uses the salt and session number of the packet received last, so a `push` before
 * the first `receive` carries zeros there. Answers and pushes share the count of pushes and the
 * rising message time.
 */
import { gunzipSync } from "node:zlib";
import { encodeTlString } from "../../../host/tdlib/binlog/tlString.ts";
import { TlReader } from "./TlReader.ts";
import { constructorId, int32, int64 } from "./tlValues.ts";

/** Answers a method of Telegram's interface, or refuses with a code and a text. */
export type Answer = Buffer | { readonly code: number; readonly message: string };

/**
 * Lower-case and eight digits long, because they are compared as text with what
 * `TlReader.constructorId` gives. The bytes dc f8 f1 73 on the line are read as "73f1f8dc".
 */
const protocol = {
  container: "73f1f8dc",
  gzip: "3072cfa1",
  acknowledgement: "62d6b459",
  ping: "7abe77ec",
  pingWithDelay: "f3427b8c",
  pong: "347773c5",
  getFutureSalts: "b921bd04",
  futureSalts: "ae500895",
  destroyKey: "d1435160",
  keyDestroyed: "f660e1d4",
  result: "f35c6d01",
  error: "2144ca19",
  withLayer: "da9b0d0d",
  initConnection: "c1cd5ea9",
  withoutUpdates: "bf9459b7",
  afterMessage: "cb9f372d",
} as const;

/** One encrypted connection: takes messages apart, hands on the calls and sends their answers. */
export class TelegramSession {
  private salt = 0n;
  private sessionId = 0n;
  private lastMessageTime = 0n;
  private sentCount = 0;

  constructor(
    private readonly send: (packet: Buffer) => void,
    private readonly call: (method: string, parameters: TlReader) => Answer,
  ) {}

  receive(packet: Buffer): void {
    const reader = new TlReader(packet);
    this.salt = reader.int64();
    this.sessionId = reader.int64();
    const messageId = reader.int64();
    // The sender's sequence number is only stepped over. The number after it is the body's length,
    // and `take` leaves out whatever follows the body.
    reader.int32();
    this.handle(messageId, new TlReader(reader.take(reader.int32())));
  }

  /** Sends something that isn't an answer. */
  push(body: Buffer): void {
    this.sentCount += 1;
    // An odd number asks for an acknowledgement.
    this.write(body, 3n, this.sentCount * 2 - 1);
  }

  private handle(messageId: bigint, message: TlReader): void {
    const id = message.constructorId();
    if (id === protocol.container) {
      // Each inner message has a number of its own, which its answer has to name. Cutting it out
      // by its length keeps the next one in place even if this one isn't read to its end.
      for (let left = message.int32(); left > 0; left -= 1) {
        const innerId = message.int64();
        message.int32();
        this.handle(innerId, new TlReader(message.take(message.int32())));
      }
    } else if (id === protocol.gzip) {
      // The unpacked content is still the same message, so it keeps the outer number.
      this.handle(messageId, new TlReader(gunzipSync(message.string())));
    } else if (id === protocol.ping || id === protocol.pingWithDelay) {
      // A pong names the message and then the ping's own number. The delay of the second kind
      // stays unread.
      this.answer(constructorId(protocol.pong), int64(messageId), int64(message.int64()));
    } else if (id === protocol.getFutureSalts) {
      const now = Math.floor(Date.now() / 1000);
      // The single salt is valid from a minute ago until a day from now.
      const salt = [int32(now - 60), int32(now + 86_400), int64(1n)];
      this.answer(constructorId(protocol.futureSalts), int64(messageId), int32(now), int32(1), ...salt);
    } else if (id === protocol.destroyKey) {
      this.answer(constructorId(protocol.keyDestroyed));
    } else if (id !== protocol.acknowledgement) {
      this.handleCall(messageId, id, message);
    }
  }

  private handleCall(messageId: bigint, method: string, parameters: TlReader): void {
    // Steps over a wrapper's own fields, so that the reader stands at the constructor of the call
    // inside. Wrappers may be nested: each round takes off one, and the message number stays that
    // of the whole.
    if (method === protocol.withLayer) parameters.int32();
    else if (method === protocol.afterMessage) parameters.int64();
    else if (method === protocol.initConnection) skipClientDescription(parameters);
    else if (method !== protocol.withoutUpdates) {
      const answer = this.call(method, parameters);
      const result = Buffer.isBuffer(answer)
        ? answer
        : Buffer.concat([constructorId(protocol.error), int32(answer.code), encodeTlString(answer.message)]);
      this.answer(constructorId(protocol.result), int64(messageId), result);
      return;
    }
    // These four only wrap another call.
    this.handleCall(messageId, parameters.constructorId(), parameters);
  }

  private answer(...parts: Buffer[]): void {
    // Answers don't raise the count, so their number is even: after two pushes, numbered 1 and 3,
    // each answer gets 4 until the next push.
    this.write(Buffer.concat(parts), 1n, this.sentCount * 2);
  }

  private write(body: Buffer, kind: bigint, sequence: number): void {
    // A time in 2^-32 seconds that always rises; the last two bits tell an answer from an update.
    const now = ((BigInt(Date.now()) << 32n) / 1000n) & ~3n;
    // Both sides are multiples of 4, which leaves room for the kind. A second message within the
    // same millisecond, or after the clock went back, gets the last time plus 4.
    this.lastMessageTime = now > this.lastMessageTime ? now : this.lastMessageTime + 4n;
    this.send(
      Buffer.concat([
        int64(this.salt),
        int64(this.sessionId),
        int64(this.lastMessageTime | kind),
        int32(sequence),
        int32(body.length),
        body,
      ]),
    );
  }
}

function skipClientDescription(parameters: TlReader): void {
  const flags = parameters.int32();
  parameters.int32();
  for (let left = 6; left > 0; left -= 1) parameters.string();
  // The optional parts come in the order of their bits: with flags 3, first these three values and
  // then the JSON. Skipping one wrongly would make the call behind it unreadable.
  if (flags & 1) {
    parameters.constructorId();
    parameters.string();
    parameters.int32();
  }
  if (flags & 2) skipJson(parameters);
}

function skipJson(parameters: TlReader): void {
  const id = parameters.constructorId();
  if (id === "c7345e6a") parameters.int32();
  else if (id === "2be0dfa4") parameters.int64();
  else if (id === "b71e767a") parameters.string();
  else if (id === "f7444763" || id === "99c1d49d") {
    parameters.constructorId();
    for (let left = parameters.int32(); left > 0; left -= 1) {
      if (id === "99c1d49d") {
        parameters.constructorId();
        parameters.string();
      }
      skipJson(parameters);
    }
  }
}
