import { randomBytes } from "node:crypto";
import { gzipSync, unzipSync } from "node:zlib";
import { encodeTlString } from "../../../host/tdlib/binlog/tlString.ts";
import { Deferred } from "../../../src/base/Deferred.ts";
import { packedId, vectorId } from "../scheme/definitions.ts";
import { TlReader } from "../scheme/TlReader.ts";
import { int32, int64 } from "../scheme/tlValues.ts";

/** Messages of the protocol itself, below what client and server say to each other. */
const protocol = {
  acknowledgement: 0x62d6b459,
  container: 0x73f1f8dc,
  destroyKey: 0xd1435160,
  destroySession: 0xe7512126,
  dropAnswer: 0x58e4a740,
  error: 0x2144ca19,
  futureSalts: 0xae500895,
  getFutureSalts: 0xb921bd04,
  getStates: 0xda69fb52,
  keyDestroyed: 0xf660e1d4,
  newSession: 0x9ec20908,
  ping: 0x7abe77ec,
  pingWithDelay: 0xf3427b8c,
  pong: 0x347773c5,
  result: 0xf35c6d01,
  sessionDestroyed: 0xe22045fc,
  stateInfo: 0x04deb57d,
  wasRunning: 0xcd78e586,
} as const;

/** What the two last bits of a message's id say. */
const answering = 1n;
const unasked = 3n;

/** The client may still ask for so many old answers. */
const keptAnswers = 500;
/** After so long the client is told that its question has arrived. */
const patienceMs = 400;
const largestUnpacked = 2000;

interface Answer {
  readonly body: Buffer;
  readonly isRefusal: boolean;
  sentBy: unknown;
}

/** Answers a call: with bytes, or with null if nobody ever will; undefined if it never arrived. */
export type Answerer = (call: Buffer, session: TelegramSession) => Promise<Buffer | null | undefined>;

/** Telegram says no. */
export class TelegramError extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message);
  }
}

/**
 * One of a client's sessions, which outlives its connections: what got lost with one is sent again over the next, and
 * nothing is done twice.
 */
export class TelegramSession {
  /** It wants to hear what happens. */
  hearsUpdates = false;
  private send: ((packet: Buffer) => void) | null = null;
  private salt = 0n;
  private lastMessageId = 0n;
  private sentCount = 0;
  private isGreeted = false;
  private readonly answers = new Map<bigint, Answer>();
  private readonly pending = new Map<bigint, Deferred<void>>();
  /** Updates that the client hasn't confirmed. */
  private readonly unconfirmed = new Map<bigint, Buffer>();

  constructor(
    private readonly id: bigint,
    private readonly call: Answerer,
  ) {}

  /** Its packets come over another connection from now on. */
  connect(send: (packet: Buffer) => void): void {
    if (send === this.send) return;
    this.send = send;
    const unconfirmed = [...this.unconfirmed.values()];
    this.unconfirmed.clear();
    for (const body of unconfirmed) this.push(body);
  }

  disconnect(send: (packet: Buffer) => void): void {
    if (send === this.send) this.send = null;
  }

  receive(salt: bigint, messageId: bigint, body: Buffer): void {
    this.salt = salt;
    if (!this.isGreeted) {
      this.isGreeted = true;
      const greeting = [int32(protocol.newSession), int64(messageId), randomBytes(8), int64(salt)];
      this.write(Buffer.concat(greeting), unasked);
    }
    this.handle(messageId, body);
  }

  /** Tells the client something that it didn't ask for. */
  push(body: Buffer): void {
    this.unconfirmed.set(this.write(body, unasked), body);
  }

  /** Waits for earlier calls: the client asks again when they failed, or got lost on their way. */
  async waitFor(calls: readonly bigint[]): Promise<void> {
    for (const id of calls) {
      await this.pending.get(id)?.promise;
      if (this.answers.get(id)?.isRefusal !== false) throw new TelegramError(400, "MSG_WAIT_FAILED");
    }
  }

  /** Forgets what was lost, as servers do after a long pause: the client has to ask what it missed. */
  forgetUnconfirmed(): void {
    this.unconfirmed.clear();
    this.isGreeted = false;
  }

  private handle(messageId: bigint, body: Buffer): void {
    const reader = new TlReader(body);
    const id = reader.uint32();
    if (id === protocol.container) {
      for (let left = reader.int32(); left > 0; left--) {
        const innerId = reader.int64();
        reader.int32();
        this.handle(innerId, reader.take(reader.int32()));
      }
    } else if (id === packedId) this.handle(messageId, unzipSync(reader.string()));
    else if (id === protocol.ping || id === protocol.pingWithDelay)
      this.reply(int32(protocol.pong), int64(messageId), int64(reader.int64()));
    else if (id === protocol.acknowledgement) for (const one of readIds(reader)) this.unconfirmed.delete(one);
    else if (id === protocol.getFutureSalts) {
      const now = Math.floor(Date.now() / 1000);
      const salt = [int32(now - 60), int32(now + 86_400), int64(this.salt)];
      this.reply(int32(protocol.futureSalts), int64(messageId), int32(now), int32(1), ...salt);
    } else if (id === protocol.getStates) this.tellStates(messageId, readIds(reader));
    else if (id === protocol.dropAnswer)
      this.reply(int32(protocol.result), int64(messageId), int32(protocol.wasRunning));
    else if (id === protocol.destroySession)
      this.reply(int32(protocol.sessionDestroyed), int64(reader.int64()));
    else if (id === protocol.destroyKey) this.reply(int32(protocol.keyDestroyed));
    else void this.answer(messageId, body);
  }

  /** After a break the client asks which of its calls have arrived, and gets the answers that were lost. */
  private tellStates(messageId: bigint, asked: readonly bigint[]): void {
    const states = asked.map((id) => (this.answers.has(id) || this.pending.has(id) ? 4 : 1));
    this.reply(int32(protocol.stateInfo), int64(messageId), encodeTlString(Buffer.from(states)));
    for (const id of asked) {
      const answer = this.answers.get(id);
      if (!answer || answer.sentBy === this.send) continue;
      answer.sentBy = this.send;
      this.write(answer.body, answering);
    }
  }

  private async answer(messageId: bigint, call: Buffer): Promise<void> {
    const known = this.answers.get(messageId);
    if (known) this.write(known.body, answering);
    if (known || this.pending.has(messageId)) return;
    const isOver = new Deferred<void>();
    this.pending.set(messageId, isOver);
    const receipt = [int32(protocol.acknowledgement), int32(vectorId), int32(1), int64(messageId)];
    const isLate = setTimeout(() => this.reply(...receipt), patienceMs);
    let isRefusal = false;
    const result = await this.call(call, this).catch((error: unknown) => {
      if (!(error instanceof TelegramError)) throw error;
      isRefusal = true;
      return Buffer.concat([int32(protocol.error), int32(error.code), encodeTlString(error.message)]);
    });
    // It arrived, and nobody ever answers.
    if (result === null) return;
    clearTimeout(isLate);
    this.pending.delete(messageId);
    isOver.resolve();
    if (!result) return;
    const body = Buffer.concat([int32(protocol.result), int64(messageId), pack(result)]);
    this.answers.set(messageId, { body, isRefusal, sentBy: this.send });
    if (this.answers.size > keptAnswers) this.answers.delete(this.answers.keys().next().value!);
    this.write(body, answering);
  }

  private reply(...parts: Buffer[]): void {
    this.write(Buffer.concat(parts), answering, false);
  }

  /** Gives the message's id. */
  private write(body: Buffer, kind: bigint, wantsReceipt = true): bigint {
    // A time in 2^-32 seconds that always rises.
    const now = ((BigInt(Date.now()) << 32n) / 1000n) & ~3n;
    this.lastMessageId = now > this.lastMessageId ? now : this.lastMessageId + 4n;
    const id = this.lastMessageId | kind;
    if (!this.send) return id;
    // An odd number asks for a receipt.
    const sequence = this.sentCount * 2 + (wantsReceipt ? 1 : 0);
    if (wantsReceipt) this.sentCount += 1;
    const head = [int64(this.salt), int64(this.id), int64(id), int32(sequence), int32(body.length)];
    this.send(Buffer.concat([...head, body]));
    return id;
  }
}

function readIds(reader: TlReader): bigint[] {
  reader.uint32();
  return Array.from({ length: reader.int32() }, () => reader.int64());
}

const pack = (body: Buffer) =>
  body.length > largestUnpacked ? Buffer.concat([int32(packedId), encodeTlString(gzipSync(body))]) : body;
