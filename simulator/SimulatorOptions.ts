import type { AnswerRules } from "./AnswerRules.ts";
import type { CallLine } from "./core/CallLine.ts";
import type { FileStore } from "./core/FileStore.ts";
import type { StormKind } from "./life/storm.ts";
import type { World } from "./state/World.ts";

/** How Telegram tells what was missed. */
export interface Portions {
  readonly size: number;
  /** Milliseconds until the next one comes. */
  readonly pause: number;
}

export interface StormOptions {
  readonly updates: number;
  /** All at once when absent, as after a break. */
  readonly perSecond?: number;
  /** After a break, when not all comes at once. */
  readonly portions?: Portions;
  /** Taken in turn; when absent a mixture as at the start of a large account. */
  readonly kinds?: readonly StormKind[];
  /** Where it rages; when absent in all chats of the main list. */
  readonly chatIds?: readonly number[];
}

export interface SimulatorOptions {
  /** Where databases and downloads lie; in memory when absent. */
  readonly files?: FileStore;
  /**
   * What each user's Telegram and library have. Simulators that get the same ones follow each other, as the runs of one
   * library do; without them each start makes a new world, in which only the user's own words are as before.
   */
  readonly worlds?: Map<number, World>;
  /**
   * Who is in a database directory that was never used: "ready" starts signed in, "phone" at the
   * phone-number step. By default the first directory of a simulator is "ready", the others "phone".
   */
  readonly start?: "ready" | "phone";
  /** Another device confirms a shown QR login link after this many milliseconds; never when absent. */
  readonly confirmsLinkAfter?: number;
  /** Milliseconds until an answer that comes from Telegram's server; when absent 150 in a lively world, else 0. */
  readonly latency?: number;
  /**
   * Slow answers and refusals: `{ "*": { takes: [0, 2000] }, sendMessage: { refused: 0.2 } }`. As a text, it is what
   * `npm run demo -- --answers` takes: see `readAnswerRules`.
   */
  readonly answers?: AnswerRules | string;
  /**
   * Milliseconds that everything takes from the program to the library and back, in its order: the library lives in
   * another process, which may be busy.
   */
  readonly distance?: number;
  /** Begins without a line to the servers. */
  readonly isOffline?: boolean;
  /** Where other programs answer calls; without it, or without others, only people whose apps can't talk to Zelk. */
  readonly calls?: CallLine;
  /** People write, type and come online by themselves, and answer. */
  readonly isLively?: boolean;
  /** The accounts' users have Telegram Premium. */
  readonly isPremium?: boolean;
  /** The origin of a shop (`shop/ShopServer.ts`); with it there is a bot whose mini app it is. */
  readonly shop?: string;
  /** Seconds since 1970, for a world that must always look the same. */
  readonly now?: () => number;
  /** Adds chats until the account has this many. */
  readonly chats?: number;
  /** Adds people without a chat until there are this many contacts. */
  readonly contacts?: number;
  /** Adds so many channels that the user reads. */
  readonly channels?: number;
  /** Adds a channel with this many photos. */
  readonly photos?: number;
  /** Adds a sticker set with this many animated stickers; the first 200 of them were used lately. */
  readonly stickers?: number;
  /** Adds so many sets of a hundred animated stickers. */
  readonly stickerSets?: number;
  /** Messages in the longest chats; 200,000 when absent. */
  readonly history?: number;
  /**
   * Updates that come when the program sends `testGetDifference`, the request with which TDLib asks for
   * whatever it missed. Its answer follows the last of them.
   */
  readonly storm?: StormOptions;
  /**
   * Gets what is wrong with a request or with the simulator's own answers: unknown fields, other
   * types, requests that aren't simulated. By default it is thrown outside of any call, which fails
   * the test that runs.
   */
  readonly onFault?: (fault: string) => void;
}
