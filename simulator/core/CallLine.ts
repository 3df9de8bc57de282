import type * as td from "../../protocol/generated/td.ts";

/** What one simulator tells the others of a call; `id` is the call's `unique_id`. */
export type CallNews = { readonly id: string } & (
  | {
      readonly what: "rings";
      readonly userId: number;
      readonly isVideo: boolean;
      readonly versions: readonly string[];
      readonly key: string;
    }
  | { readonly what: "heard" }
  | { readonly what: "taken"; readonly versions: readonly string[] }
  | { readonly what: "over"; readonly reason: td.CallDiscardReason; readonly duration: number }
  | { readonly what: "signal"; readonly data: string }
);

/** Joins simulators, so that the programs over them can call each other. */
export interface CallLine {
  send(news: CallNews): void;
  listen(listener: (news: CallNews) => void): void;
  close(): void;
}
