import type { error } from "../../protocol/generated/td.ts";
import { TdJson } from "./TdJson.ts";

/** TDLib refused a request. */
export class TdError extends Error {
  override readonly name = "TdError";

  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message);
  }

  static from(error: error): TdError {
    return new TdError(
      TdJson.integer(error, "code") ?? 0,
      TdJson.str(error, "message") ?? "Unknown TDLib error",
    );
  }

  override toString(): string {
    return `TDLib error ${this.code}: ${this.message}`;
  }
}
