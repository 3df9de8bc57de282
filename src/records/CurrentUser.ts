import type { TdFileRef } from "./TdFileRef.ts";

/** The signed-in user. */
export interface CurrentUser {
  /** 0 while it isn't known. */
  readonly userId: number;
  readonly name: string;
  readonly phone: string;
  readonly username?: string;
  readonly photo?: TdFileRef;
  /** 0 for none. */
  readonly emojiStatusId: bigint;
  readonly isPremium: boolean;
}
