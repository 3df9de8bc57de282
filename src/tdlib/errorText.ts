import { TdError } from "./TdError.ts";

/** What the user may be told of a failure; may be empty. */
export function errorText(error: unknown): string {
  return (error instanceof TdError ? error.message : String(error)).trim();
}
