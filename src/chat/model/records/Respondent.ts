import type { TdFileRef } from "../../../records/TdFileRef.ts";

/** Somebody who reacted to a message, or voted in a poll. */
export interface Respondent {
  readonly name: string;
  readonly photo?: TdFileRef;
  /** Unix time, seconds; 0 when unknown. */
  readonly date: number;
}
