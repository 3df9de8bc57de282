import type { TdFileRef } from "../../../records/TdFileRef.ts";

/** Somebody who reacted to a message. */
export interface MessageReactionUser {
  readonly name: string;
  readonly photo?: TdFileRef;
  /** Unix time, seconds; 0 when unknown. */
  readonly date: number;
}
