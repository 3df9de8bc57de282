/** What a mini app tells or asks for, by the names that Telegram documents. */
export interface MiniAppEvent {
  readonly type: string;
  readonly fields: Readonly<Record<string, unknown>>;
  /** The data as it came when it holds no fields. */
  readonly text: string;
}

/** Reads a message of a mini app; null for anything else that a page may say. */
export function parseMiniAppBridgeMessage(message: unknown): MiniAppEvent | null {
  const event = typeof message === "string" ? objectIn(message) : null;
  const type = event?.eventType;
  if (!event || typeof type !== "string" || type === "") return null;
  const { eventData: data } = event;
  if (typeof data !== "string") return { type, fields: isObject(data) ? data : {}, text: "" };
  return { type, fields: objectIn(data) ?? {}, text: data };
}

function objectIn(text: string): Record<string, unknown> | null {
  try {
    const value: unknown = JSON.parse(text);
    return isObject(value) ? value : null;
  } catch {
    return null;
  }
}

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === "object" && value !== null && !Array.isArray(value);
