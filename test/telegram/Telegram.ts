import { TelegramLine } from "./line/TelegramLine.ts";
import { TelegramAccount } from "./TelegramAccount.ts";
import type { Person } from "./world/Person.ts";

/** A small Telegram for the real library: people, chats and messages behind a line that can be cut. */
export class Telegram {
  readonly accounts: TelegramAccount[] = [];

  constructor(readonly line = new TelegramLine()) {}

  /** Signs somebody in. What they see is theirs alone, unless they have `Neighbours`. */
  addAccount(me: Person): TelegramAccount {
    const account = new TelegramAccount(me, this.line);
    this.accounts.push(account);
    return account;
  }
}
