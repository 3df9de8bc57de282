import type { MiniAppEvent } from "./parseMiniAppBridgeMessage.ts";

const telegram = "https://t.me";

/** The link that a mini app wants to have opened. Only the web and Telegram can be reached from there. */
export function linkOfEvent({ type, fields, text }: MiniAppEvent): string | undefined {
  const { url, path_full: fullPath, path } = fields;
  const address = type === "web_app_open_tg_link" ? (fullPath ?? path) : fullPath;
  const link = textOf(url) || (textOf(address) ? onTelegram(textOf(address)) : text);
  if (!URL.canParse(link)) return undefined;
  return ["http:", "https:", "tg:"].includes(new URL(link).protocol) ? link : undefined;
}

const textOf = (value: unknown) => (typeof value === "string" ? value.trim() : "");

const onTelegram = (path: string) =>
  /^(https?|tg):/i.test(path) ? path : `${telegram}/${path.replace(/^\/+/, "")}`;
