/*
 * Passes a secret chat's handshake, messages, read marks, typing and end from one account to the
 * other, with no key or cipher of its own. Creating the object already sends the request to the
 * partner; open then gives each side the other's key half. Updates go out inside the receiving
 * account's outsideCall.
 */
import type { Query, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import type { ServerSecretChat } from "./ServerSecretChat.ts";
import { now } from "./time.ts";

/** A secret chat between two people who both sit before a program. What these say to each other is only passed on. */
export class JoinedSecretChat implements ServerSecretChat {
  isClosed = false;

  constructor(
    private readonly beginner: TelegramAccount,
    private readonly partner: TelegramAccount,
    /** The beginner's program has chosen it. */
    readonly id: number,
    private readonly beginnersKey: Buffer,
  ) {
    this.tell(partner, { _: "encryptedChatRequested", ...this.common, g_a: beginnersKey });
  }

  get waiting(): Written<"EncryptedChat"> {
    return { _: "encryptedChatWaiting", ...this.common };
  }

  /**
   * The key given here is the accepting side's half and goes to the beginner, while the caller
   * gets the beginner's half back. Swapped, each side would receive its own half and couldn't
   * derive the shared key.
   */
  open(
    key: Buffer,
    key_fingerprint: Query<"messages.acceptEncryption">["key_fingerprint"],
  ): Written<"EncryptedChat"> {
    const opened = { _: "encryptedChat", ...this.common, key_fingerprint } as const;
    this.tell(this.beginner, { ...opened, g_a_or_b: key });
    return { ...opened, g_a_or_b: this.beginnersKey };
  }

  take(from: TelegramAccount, message: Written<"EncryptedMessage">): void {
    const other = this.otherThan(from);
    other.outsideCall(() => other.tellSecret(message));
  }

  noteRead(from: TelegramAccount, max_date: number): void {
    const other = this.otherThan(from);
    const update = { _: "updateEncryptedMessagesRead", chat_id: this.id, max_date, date: now() } as const;
    other.outsideCall(() => other.tellLoosely(update));
  }

  noteTyping(from: TelegramAccount): void {
    const other = this.otherThan(from);
    other.outsideCall(() => other.tell({ _: "updateEncryptedChatTyping", chat_id: this.id }));
  }

  end(from: TelegramAccount, history_deleted: boolean): void {
    this.isClosed = true;
    this.tell(this.otherThan(from), { _: "encryptedChatDiscarded", id: this.id, history_deleted });
  }

  /**
   * Compares by identity: whoever isn't the beginner counts as the partner, so the beginner is the
   * answer for them.
   */
  private otherThan(account: TelegramAccount): TelegramAccount {
    return account === this.beginner ? this.partner : this.beginner;
  }

  private tell(account: TelegramAccount, chat: Written<"EncryptedChat">): void {
    account.outsideCall(() => account.tellLoosely({ _: "updateEncryption", chat, date: now() }));
  }

  /**
   * Built anew on each access, so date is the moment of sending.
   */
  private get common() {
    const [admin_id, participant_id] = [this.beginner.me, this.partner.me];
    return { id: this.id, access_hash: this.id, date: now(), admin_id, participant_id };
  }
}
