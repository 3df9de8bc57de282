import type { TdFileRef } from "../../../records/TdFileRef.ts";

/** Somebody who reacted to a message. */
export interface MessageReactionUser {
  /** A user's, or a chat's when below 0. */
  readonly id: number;
  readonly name: string;
  readonly photo?: TdFileRef;
  /** Unix time, seconds; 0 when unknown. */
  readonly date: number;
}
