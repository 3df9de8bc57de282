import { messageIdStep } from "../../tdlib/messageIdStep.ts";

const domains = ["t.me", "telegram.me", "telegram.dog"];
const hosts: ReadonlySet<string> = new Set(domains.flatMap((domain) => [domain, `www.${domain}`]));
/** "ana.t.me" is "t.me/ana". */
const ownHost = /^(\w{4,32})\.t\.me$/;

/** A tapped link as TDLib takes it; undefined when it isn't one of Telegram's. */
export function normalizeTelegramLink(link: string): string | undefined {
  const text = link.trim();
  if (/^tg:/i.test(text)) return text;
  const address = text.includes("://") ? text : `https://${text}`;
  if (text === "" || /^(mailto|tel):/i.test(text) || !URL.canParse(address)) return undefined;
  const url = new URL(address);
  if (!(hosts.has(url.hostname) || ownHost.test(url.hostname)) || !/^https?:$/.test(url.protocol))
    return undefined;
  url.protocol = "https:";
  return url.href;
}

type PlainTarget =
  | { readonly userId: number }
  | { readonly username: string; readonly messageId?: number }
  | { readonly chatId: number; readonly messageId?: number };

/** What the most common links lead to, for when TDLib can't tell. Takes a normalised link. */
export function readPlainLink(link: string): PlainTarget | undefined {
  if (!URL.canParse(link)) return undefined;
  const url = new URL(link);
  return url.protocol === "tg:" ? readDeepLink(url) : readWebLink(url);
}

function readDeepLink(url: URL): PlainTarget | undefined {
  // "tg:user?id=1" means the same as "tg://user?id=1".
  const action = (url.host || url.pathname).toLowerCase();
  const query = url.searchParams;
  const userId = whole(query.get("id"));
  if (action === "user" && userId !== undefined) return { userId };
  const username = (query.get("domain") ?? query.get("username") ?? "").trim();
  if (action !== "resolve" || username === "") return undefined;
  return { username, messageId: messageId(query.get("post")) };
}

function readWebLink({ hostname, pathname }: URL): PlainTarget | undefined {
  const owner = ownHost.exec(hostname)?.[1] ?? "";
  // "t.me/s/ana" shows the same channel in a browser.
  const path = `${owner}${pathname.replace(/^\/s\//i, "/")}`;
  const [head = "", second, third] = path.split("/").filter((part) => part !== "");
  if (head.startsWith("+") || head.toLowerCase() === "joinchat") return undefined;
  if (head.toLowerCase() === "c") {
    const channel = whole(second);
    if (channel === undefined || third === undefined) return undefined;
    return { chatId: Number(`-100${channel}`), messageId: messageId(third) };
  }
  return /^[A-Za-z0-9_]{3,32}$/.test(head) ? { username: head, messageId: messageId(second) } : undefined;
}

function whole(text: string | null | undefined): number | undefined {
  return text && /^\d+$/.test(text) ? Number(text) : undefined;
}

function messageId(post: string | null | undefined): number | undefined {
  const number = whole(post);
  return number && number * messageIdStep;
}
