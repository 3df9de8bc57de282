import { TelegramError } from "../line/TelegramSession.ts";
import type { Read, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import type { BotRole } from "../world/BotRole.ts";
import type { Methods } from "./Methods.ts";
import { place, sent } from "./sending.ts";

/** What the user does with bots, and what those do then. */
export const bots: Methods = {
  "messages.startBot": (account, { bot, peer, random_id }) => {
    const chat = account.chatOf(peer);
    const name = account.people.get(account.chatOf(bot).id)?.username;
    // Only the bot sees the parameter.
    const text = chat.kind === "user" ? "/start" : `/start@${name}`;
    return sent(account, chat, [place(account, chat, random_id, { text })]);
  },
  "messages.getBotCallbackAnswer": async (account, { peer, msg_id, data = Buffer.of(), password }) => {
    const { from, keyboard } = account.messageOf(account.chatOf(peer), msg_id);
    const rows = keyboard?._ === "replyInlineMarkup" ? (keyboard.rows ?? []) : [];
    const button = rows
      .flatMap(({ buttons = [] }) => buttons)
      .find((one) => one._ === "keyboardButtonCallback" && data.equals(one.data));
    if (button?._ !== "keyboardButtonCallback") throw new TelegramError(400, "DATA_INVALID");
    if (button.requires_password && !password) throw new TelegramError(400, "PASSWORD_MISSING");
    const { answer } = roleOf(account, from);
    if (!answer) throw new TelegramError(502, "BOT_RESPONSE_TIMEOUT");
    return { _: "messages.botCallbackAnswer", cache_time: 0, ...(await answer(data.toString())) };
  },
  "messages.requestWebView": (account, { bot, url }) => ({
    ...webView(account, bot, url),
    query_id: account.nextNumber(),
  }),
  "messages.requestSimpleWebView": (account, { bot, url }) => webView(account, bot, url),
  "messages.requestMainWebView": (account, { bot }) => webView(account, bot),
  "messages.prolongWebView": () => true,
  "messages.sendWebViewData": (account, { bot, random_id, button_text, data }) => {
    const chat = account.chatOf(bot);
    roleOf(account, chat.id).receive?.(data);
    const action = { _: "messageActionWebViewDataSent", text: button_text } as const;
    return sent(account, chat, [place(account, chat, random_id, { action })]);
  },
  "messages.getAttachMenuBots": () => ({ _: "attachMenuBots", hash: 0 }),
};

function roleOf(account: TelegramAccount, id: number): BotRole {
  const role = account.people.get(id)?.bot;
  if (!role) throw new TelegramError(400, "BOT_INVALID");
  return role;
}

/** The address says who opens it. */
function webView(
  account: TelegramAccount,
  bot: Read<"InputUser">,
  url = roleOf(account, account.chatOf(bot).id).mainApp,
): Written<"WebViewResult"> {
  if (!url) throw new TelegramError(400, "URL_INVALID");
  return { _: "webViewResultUrl", url: `${url}#tgWebAppData=user%3D${account.me}&tgWebAppVersion=9.1` };
}
