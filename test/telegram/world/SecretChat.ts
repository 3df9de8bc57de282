/*
 * Plays the far end of an encrypted chat: it agrees on keys, encrypts what it sends, decrypts what
 * the user's program sends and answers requests for a new key. Nothing can be sent before open has
 * run, directly or through accept, since that sets the first cipher. Incoming packets find their
 * cipher by the fingerprint they start with, outgoing ones use the current cipher. Both directions
 * raise the counts from which sequence numbers are made.
 */
import { createHash, randomBytes } from "node:crypto";
import { PacketCipher } from "../line/PacketCipher.ts";
import { runIge } from "../line/runIge.ts";
import { readTl } from "../scheme/readTl.ts";
import type { Read, Written } from "../scheme/Tl.ts";
import { int32 } from "../scheme/tlValues.ts";
import { writeTl } from "../scheme/writeTl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { KeyExchange, type SharedKey } from "./KeyExchange.ts";
import type { ServerChat } from "./ServerChat.ts";
import type { ServerSecretChat } from "./ServerSecretChat.ts";
import { now } from "./time.ts";

/** What the two programs understand of each other. */
const layer = 144;

type Layer = Read<"DecryptedMessageLayer">;
export type SecretMessage = Layer["message"];
type SecretText = Extract<SecretMessage, { readonly _: "decryptedMessage" }>;
type Action = Written<"DecryptedMessageAction">;

const newId = () => randomBytes(8).readBigInt64LE();

/**
 * A secret chat of the account's user with somebody else, who does here what their program would do: Telegram passes on
 * what it can't read.
 */
export class SecretChat implements ServerSecretChat {
  /** What the user's program said, the oldest first. */
  readonly heard: SecretMessage[] = [];
  /**
   * Decrypted and cut to their real size, in the order they came.
   */
  readonly photos: Buffer[] = [];
  isClosed = false;
  /** How many messages each side has sent. */
  private readonly count = { theirs: 0, users: 0 };
  /**
   * By fingerprint in hex, as keyName writes it. Earlier keys stay, so a packet encrypted before a
   * change of key can still be read.
   */
  private readonly ciphers = new Map<string, PacketCipher>();
  private cipher: PacketCipher | undefined;
  private exchange = new KeyExchange();
  private fingerprint = 0n;

  /**
   * The user's key half is needed here only if accept will be called; when they begin the chat, it
   * comes with open.
   */
  constructor(
    private readonly account: TelegramAccount,
    readonly partner: ServerChat,
    /** The user began it. */
    private readonly isUsers: boolean,
    readonly id: number,
    private readonly usersPublicKey?: Buffer,
  ) {
    account.secretChats.push(this);
  }

  /** They begin one. */
  static from(account: TelegramAccount, partner: ServerChat): SecretChat {
    const chat = new SecretChat(account, partner, false, account.nextNumber());
    const g_a = chat.exchange.publicKey;
    chat.tell({ _: "encryptedChatRequested", ...chat.common, g_a });
    return chat;
  }

  // Beginning and end

  get waiting(): Written<"EncryptedChat"> {
    return { _: "encryptedChatWaiting", ...this.common };
  }

  /** They accept what the user began. */
  accept(): void {
    this.tell(this.open(this.usersPublicKey!));
  }

  /** Both have the key from now on. */
  open(usersPublicKey: Buffer): Written<"EncryptedChat"> {
    // Has to come first: it sets the fingerprint that the answer below reports.
    this.use(this.exchange.agree(usersPublicKey));
    return {
      _: "encryptedChat",
      ...this.common,
      g_a_or_b: this.exchange.publicKey,
      key_fingerprint: this.fingerprint,
    };
  }

  /** They end it. */
  close(history_deleted = false): void {
    this.isClosed = true;
    this.tell({ _: "encryptedChatDiscarded", id: this.id, history_deleted });
  }

  // What they do

  say(message: string, more: Partial<SecretText> = {}, file?: Written<"EncryptedFile">): bigint {
    // Returned to the caller, so that the message can be referred to later.
    const random_id = newId();
    this.send({ _: "decryptedMessage", random_id, ttl: 0, message, ...more }, file);
    return random_id;
  }

  showPhoto(photo: Buffer, more: Partial<SecretText> = {}): bigint {
    const [key, iv] = [randomBytes(32), randomBytes(32)];
    // The cipher works on blocks of 16 bytes, so random bytes fill the last one: a photo of 20
    // bytes gets 12 more, one of 32 gets none.
    const content = runIge(
      Buffer.concat([photo, randomBytes((16 - (photo.length % 16)) % 16)]),
      key,
      iv,
      true,
    );
    // The size is that before padding, which tells the receiver where to cut.
    const size = { w: 640, h: 480, thumb: Buffer.of(), thumb_w: 0, thumb_h: 0, size: photo.length };
    const media = { _: "decryptedMessageMediaPhoto", ...size, key, iv, caption: "" } as const;
    return this.say("", { media, ...more }, keepFile(this.account, content, fingerprintOf(key, iv)));
  }

  act(action: Action): void {
    this.send({ _: "decryptedMessageService", random_id: newId(), action });
  }

  /** They have seen everything. */
  read(): void {
    // One moment serves as both dates, so everything sent until now counts as read.
    const date = now();
    this.account.tellLoosely({ _: "updateEncryptedMessagesRead", chat_id: this.id, max_date: date, date });
  }

  /** They want another key, as programs do after a hundred messages. */
  renewKey(): void {
    // Kept until the acceptance arrives, which is combined with this same secret. The current
    // cipher stays in use meanwhile.
    this.exchange = new KeyExchange();
    const g_a = this.exchange.publicKey;
    this.act({ _: "decryptedMessageActionRequestKey", exchange_id: newId(), g_a });
  }

  // What the user's program does

  take(_: TelegramAccount, { bytes: data }: Written<"EncryptedMessage">, file?: Buffer): void {
    // The first eight bytes of a packet are the fingerprint of its key.
    const cipher = this.ciphers.get(data.toString("hex", 0, 8));
    if (!cipher) throw new Error("The user's program uses a key that isn't known");
    const text = cipher.decrypt(data);
    // The text starts with its length in four bytes, and what follows the message is padding: for
    // a length of 100, bytes 4 to 103 are read.
    const { message } = readTl(text.subarray(4, 4 + text.readInt32LE())) as Layer;
    // Counted before any answer goes out, because the answer's in_seq_no has to include this
    // message.
    this.count.users += 1;
    this.heard.push(message);
    if (message._ === "decryptedMessageService") this.answer(message.action);
    else if (file && message.media?._ === "decryptedMessageMediaPhoto") {
      const { key, iv, size } = message.media;
      this.photos.push(runIge(file, key, iv, false).subarray(0, size));
    }
  }

  noteRead(): void {}

  noteTyping(): void {}

  end(): void {
    this.isClosed = true;
  }

  private answer(action: Extract<SecretMessage, { readonly _: "decryptedMessageService" }>["action"]): void {
    if (action._ === "decryptedMessageActionRequestKey") {
      const { exchange_id, g_a } = action;
      this.exchange = new KeyExchange();
      // The new key is only stored, not used: the acceptance still goes out under the old one, and
      // the switch waits for the commit.
      const { fingerprint: key_fingerprint } = this.know(this.exchange.agree(g_a));
      const g_b = this.exchange.publicKey;
      this.act({ _: "decryptedMessageActionAcceptKey", exchange_id, g_b, key_fingerprint });
    } else if (action._ === "decryptedMessageActionAcceptKey") {
      const { exchange_id, g_b } = action;
      const next = this.exchange.agree(g_b);
      const key_fingerprint = next.fingerprint;
      // Sent before the switch, so the commit itself is still encrypted with the old key.
      this.act({ _: "decryptedMessageActionCommitKey", exchange_id, key_fingerprint });
      this.use(next);
    } else if (action._ === "decryptedMessageActionCommitKey") {
      this.fingerprint = BigInt(action.key_fingerprint);
      // The cipher was stored when the request was answered. From here on the new key encrypts,
      // beginning with the empty action below.
      this.cipher = this.ciphers.get(keyName(this.fingerprint));
      this.act({ _: "decryptedMessageActionNoop" });
    }
  }

  private know(shared: SharedKey): SharedKey {
    this.ciphers.set(keyName(shared.fingerprint), new PacketCipher(shared.key, this.isUsers));
    return shared;
  }

  private use(shared: SharedKey): void {
    this.know(shared);
    this.fingerprint = shared.fingerprint;
    this.cipher = this.ciphers.get(keyName(shared.fingerprint));
  }

  private send(
    message: Written<"DecryptedMessage">,
    file: Written<"EncryptedFile"> = { _: "encryptedFileEmpty" },
  ) {
    // The two sides' numbers differ in parity, and whoever began the chat has the odd ones. With
    // three messages heard and two sent, a chat the user began gives in_seq_no 7 and out_seq_no 4;
    // one they began gives 6 and 5.
    const [theirTurn, usersTurn] = this.isUsers ? [0, 1] : [1, 0];
    const text = writeTl("DecryptedMessageLayer", {
      _: "decryptedMessageLayer",
      random_bytes: randomBytes(15),
      layer,
      in_seq_no: this.count.users * 2 + usersTurn,
      out_seq_no: this.count.theirs * 2 + theirTurn,
      message,
    });
    // Raised only after the layer is written, so numbering starts from a count of zero.
    this.count.theirs += 1;
    const bytes = this.cipher!.encrypt(Buffer.concat([int32(text.length), text]));
    const common = { random_id: message.random_id, chat_id: this.id, date: now(), bytes };
    this.account.tellSecret(
      message._ === "decryptedMessage"
        ? { _: "encryptedMessage", ...common, file }
        : { _: "encryptedMessageService", ...common },
    );
  }

  private tell(chat: Written<"EncryptedChat">): void {
    this.account.tellLoosely({ _: "updateEncryption", chat, date: now() });
  }

  private get common() {
    const { me } = this.account;
    const [admin_id, participant_id] = this.isUsers ? [me, this.partner.id] : [this.partner.id, me];
    return { id: this.id, access_hash: this.id, date: now(), admin_id, participant_id };
  }
}

const keyName = (fingerprint: bigint): string => {
  // The byte order must match that at the start of a packet, or take would find no cipher: 1n
  // becomes "0100000000000000".
  const bytes = Buffer.alloc(8);
  bytes.writeBigInt64LE(fingerprint);
  return bytes.toString("hex");
};

function fingerprintOf(key: Buffer, iv: Buffer): number {
  const hash = createHash("md5").update(key).update(iv).digest();
  // Folds the first eight bytes of the hash into one signed 32-bit number.
  return hash.readInt32LE(0) ^ hash.readInt32LE(4);
}

/** Telegram keeps encrypted files as it gets them. */
export function keepFile(
  account: TelegramAccount,
  content: Buffer,
  key_fingerprint: number,
): Written<"EncryptedFile"> {
  // The same number is id, access hash and part of the name under which the content is stored,
  // such as "file 7".
  const id = account.nextNumber();
  account.files.set(`file ${id}`, content);
  return { _: "encryptedFile", id, access_hash: id, size: content.length, dc_id: 2, key_fingerprint };
}
