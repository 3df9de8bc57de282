import type { Query, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";

/** What a program does with a secret chat. */
export interface ServerSecretChat {
  readonly id: number;
  readonly isClosed: boolean;
  /** As the one who waits for the other sees it. */
  readonly waiting: Written<"EncryptedChat">;
  /** The program that was asked accepts, with its half of the key. */
  open(
    key: Buffer,
    fingerprint: Query<"messages.acceptEncryption">["key_fingerprint"],
  ): Written<"EncryptedChat">;
  /** With the content of its file, as it was uploaded. */
  take(from: TelegramAccount, message: Written<"EncryptedMessage">, file?: Buffer): void;
  /** Everything until then, in seconds since 1970. */
  noteRead(from: TelegramAccount, until: number): void;
  noteTyping(from: TelegramAccount): void;
  end(from: TelegramAccount, isHistoryDeleted: boolean): void;
}
