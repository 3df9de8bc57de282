import type { ConnectionState } from "../../../protocol/generated/td.ts";

/** TDLib reaches Telegram, though it may still ask what was missed. */
export const hasLine = (state: ConnectionState["@type"] | null): boolean =>
  state === "connectionStateReady" || state === "connectionStateUpdating";
