import type { TdFileRef } from "./TdFileRef.ts";

/** A user in a list. */
export interface Contact {
  readonly userId: number;
  readonly name: string;
  /** Without "@". */
  readonly username?: string;
  /** The line under the name. */
  readonly status: string;
  readonly photo?: TdFileRef;
  readonly isOnline: boolean;
}
