export type ChatKind = "privateChat" | "group" | "channel" | "secret" | "bot" | "unknown";
