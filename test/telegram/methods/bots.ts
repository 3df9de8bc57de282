import { TelegramError } from "../line/TelegramSession.ts";
import type { Read, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import type { BotRole } from "../world/BotRole.ts";
import type { Methods } from "./Methods.ts";
import { place, sent } from "./sending.ts";

/** What the user does with bots, and what those do then. */
export const bots: Methods = {
  "messages.startBot": (account, { bot, peer, random_id }) => {
    // Without a chat it is the bot's own.
    const chat = account.chatOf(peer._ === "inputPeerEmpty" ? bot : peer);
    const name = account.people.get(account.chatOf(bot).id)?.username;
    // Only the bot sees the parameter.
    const text = chat.kind === "user" ? "/start" : `/start@${name}`;
    return sent(account, chat, [place(account, chat, random_id, { text })]);
  },
  "messages.getBotCallbackAnswer": async (account, { peer, msg_id, data = Buffer.of(), password }) => {
    const { from, via = from, keyboard } = account.messageOf(account.chatOf(peer), msg_id);
    const rows = keyboard?._ === "replyInlineMarkup" ? (keyboard.rows ?? []) : [];
    const button = rows
      .flatMap(({ buttons = [] }) => buttons)
      .find((one) => one._ === "keyboardButtonCallback" && data.equals(one.data));
    if (button?._ !== "keyboardButtonCallback") throw new TelegramError(400, "DATA_INVALID");
    if (button.requires_password && !password) throw new TelegramError(400, "PASSWORD_MISSING");
    const { answer } = roleOf(account, via);
    if (!answer) throw new TelegramError(502, "BOT_RESPONSE_TIMEOUT");
    return { _: "messages.botCallbackAnswer", cache_time: 0, ...(await answer(data.toString())) };
  },
  "messages.requestWebView": (account, { bot, url }) => ({
    ...webView(account, url ?? mainAppOf(account, bot)),
    query_id: account.nextNumber(),
  }),
  "messages.requestSimpleWebView": (account, { bot, url }) =>
    webView(account, url ?? mainAppOf(account, bot)),
  "messages.requestMainWebView": (account, { bot }) => webView(account, mainAppOf(account, bot)),
  "messages.getBotApp": (account, { app }) => {
    const { name } = appOf(account, app);
    const id = account.nextNumber();
    const common = {
      id,
      access_hash: id,
      hash: id,
      description: "",
      photo: { _: "photoEmpty", id: 0 },
    } as const;
    return { _: "messages.botApp", app: { _: "botApp", ...common, short_name: name, title: name } };
  },
  "messages.requestAppWebView": (account, { app }) => webView(account, appOf(account, app).url),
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

const mainAppOf = (account: TelegramAccount, bot: Read<"InputUser">) =>
  roleOf(account, account.chatOf(bot).id).mainApp;

/** One of those that a bot has beside it. */
function appOf(account: TelegramAccount, app: Read<"InputBotApp">) {
  if (app._ !== "inputBotAppShortName") throw new TelegramError(400, "BOT_APP_INVALID");
  const url = roleOf(account, account.chatOf(app.bot_id).id).apps?.[app.short_name];
  if (!url) throw new TelegramError(400, "BOT_APP_SHORTNAME_INVALID");
  return { name: app.short_name, url };
}

/** The address says who opens it. */
function webView(account: TelegramAccount, url: string | undefined): Written<"WebViewResult"> {
  if (!url) throw new TelegramError(400, "URL_INVALID");
  return { _: "webViewResultUrl", url: `${url}#tgWebAppData=user%3D${account.me}&tgWebAppVersion=9.1` };
}
