import type { webAppUrl } from "../../protocol/generated/td.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";

/** What opens a bot's mini app, before Telegram was asked for its address. */
export interface MiniAppLaunchArgs {
  /** The account that opened it; its requests never go out from another one. */
  readonly td: TdAccount;
  readonly botUserId: number;
  /** May be empty. */
  readonly title: string;
  /** Asks Telegram anew each time: an address is signed, and soon too old. */
  readonly ask: () => Promise<MiniAppAddress>;
  /** The mini app may send the bot a text, in the name of this button or of none. */
  readonly answersAs?: string;
}

interface MiniAppAddress {
  readonly url: webAppUrl;
  /** TDLib keeps the launch alive until it is closed. */
  readonly launchId?: string;
}
