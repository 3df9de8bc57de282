import { isObject } from "../base/isObject.ts";
import { parseObject } from "../base/parseObject.ts";

/** What a mini app tells or asks for, by the names that Telegram documents. */
export interface MiniAppEvent {
  readonly type: string;
  readonly fields: Readonly<Record<string, unknown>>;
  /** The data as it came when it holds no fields. */
  readonly text: string;
}

/** Reads a message of a mini app; null for anything else that a page may say. */
export function parseMiniAppBridgeMessage(message: unknown): MiniAppEvent | null {
  const event = typeof message === "string" ? parseObject(message) : null;
  const type = event?.eventType;
  if (!event || typeof type !== "string" || type === "") return null;
  const { eventData: data } = event;
  if (typeof data !== "string") return { type, fields: isObject(data) ? data : {}, text: "" };
  return { type, fields: parseObject(data) ?? {}, text: data };
}
