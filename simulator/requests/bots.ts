/*
 * Plays the bots' side of inline buttons, reply keyboards and mini apps. Callback answers are made
 * from the button's own data, so a test chooses the bot's behaviour by what it puts there. The
 * requests for mini app addresses share `appAddress`, which adds version and theme to the page's
 * fragment. `sendWebAppData` leaves one message in the chat and shows the bot another form of it.
 */
import type * as td from "../../protocol/generated/td.ts";
import { make } from "../core/make.ts";
import { local, ok, type Received, refuse, server } from "../core/requests.ts";
import { noticeSent } from "../life/answers.ts";
import { fromBase64 } from "../media/bytes.ts";
import { sayOwn } from "../state/arrive.ts";
import { useUpKeyboard } from "../state/replyKeyboards.ts";
import { plainText } from "../text/plainText.ts";
import { messageIn } from "./history.ts";

export const botRequests = {
  ...local({
    deleteChatReplyMarkup({ world }, { chat_id, message_id }) {
      const chat = world.chats.get(chat_id);
      // A message that isn't the one whose keyboard the chat shows now leaves the keyboard alone,
      // and the answer is still `ok`.
      if (chat.record.reply_markup_message_id === message_id)
        useUpKeyboard(world, chat, messageIn(chat, message_id));
      return ok;
    },
    closeWebApp: () => ok,
  }),

  ...server({
    /**
     * A bot's button: the answer names the data that came with it. Data that begins with "?" is shown as an alert,
     * "slowly" takes its time and "never" gets no answer at all.
     */
    async getCallbackQueryAnswer(account, { chat_id, message_id, payload }) {
      if (payload?.["@type"] !== "callbackQueryPayloadData") return refuse(502, "The bot is not responding");
      const data = new TextDecoder().decode(fromBase64(payload.data));
      // This promise has nothing to resolve it, so the request stays open and the lines below
      // aren't reached.
      if (data === "never") await new Promise(() => {});
      if (data === "slowly") await new Promise<void>((done) => account.later(4_000, done));
      if (data === "") refuse(400, "DATA_INVALID");
      const { reply_markup: markup } = messageIn(account.world.chats.get(chat_id), message_id);
      const buttons = markup?.["@type"] === "replyMarkupInlineKeyboard" ? markup.rows.flat() : [];
      // Compares the data in its base64 form as sent, not the decoded text. A button of the
      // password type with the same data makes the plain request fail.
      const isLocked = ({ type }: td.inlineKeyboardButton) =>
        type["@type"] === "inlineKeyboardButtonTypeCallbackWithPassword" && type.data === payload.data;
      if (buttons.some(isLocked)) refuse(400, "PASSWORD_MISSING");
      return {
        "@type": "callbackQueryAnswer",
        text: data.startsWith("?") ? data.slice(1) : `Noted: ${data}`,
        show_alert: data.startsWith("?"),
        url: "",
      };
    },

    getWebAppUrl: (_, { url, parameters }) => appAddress(url, parameters),
    openWebApp: (_, { url, parameters }) => ({
      "@type": "webAppInfo",
      launch_id: "77001",
      url: appAddress(url, parameters),
    }),
    // Here the address comes from the simulator's options instead of the request; without a
    // `shop`, `appAddress` uses its default page.
    getWebAppLinkUrl: ({ options }, { parameters }) => appAddress(options.shop, parameters),
    getMainWebApp: ({ options }, { parameters }) => ({
      "@type": "mainWebApp",
      url: appAddress(options.shop, parameters),
      mode: { "@type": "webAppOpenModeFullSize" },
    }),
    // The one short name that can be found is "shop", and only if the options give the shop an
    // address.
    searchWebApp: ({ options }, { web_app_short_name: short_name }) =>
      options.shop && short_name === "shop"
        ? make<td.foundWebApp>({
            "@type": "foundWebApp",
            web_app: make<td.webApp>({
              "@type": "webApp",
              short_name,
              title: "The shop at the corner",
              photo: make<td.photo>({ "@type": "photo" }),
            }),
            request_write_access: true,
          })
        : refuse(404, "Not Found"),
    /** The bot gets what its mini app has to say; the chat only tells that it got something. */
    sendWebAppData(account, { bot_user_id, button_text, data }) {
      const { world } = account;
      const chat = world.chats.get(bot_user_id);
      const sent = sayOwn(world, chat, { "@type": "messageWebAppDataSent", button_text });
      // The copy keeps the id and the other fields of the sent message but carries the data as
      // text. The chat's own message stays `messageWebAppDataSent`.
      noticeSent(account, chat, { ...sent, content: { "@type": "messageText", text: plainText(data) } });
      return ok;
    },
  }),
};

/**
 * Signed by nobody, but with the program's colours where mini apps look for them. TDLib marks the addresses of menus and
 * keyboards, and takes the marks away again.
 */
function appAddress(
  address = "https://example.org/app",
  parameters?: Received<td.webAppOpenParameters$Input>,
): td.webAppUrl {
  const page = address.replace(/^menu:\/\/|#kb$/g, "");
  const colors = Object.entries(parameters?.theme ?? {}).flatMap(([name, color]) =>
    typeof color === "number" ? [[nameInApp(name), `#${color.toString(16).padStart(6, "0")}`]] : [],
  );
  // `URLSearchParams` escapes the quotes, braces and "#" of the JSON, so the theme survives inside
  // the fragment.
  const hash = new URLSearchParams({
    tgWebAppVersion: "9.1",
    tgWebAppThemeParams: JSON.stringify(Object.fromEntries(colors)),
  });
  return { "@type": "webAppUrl", url: `${page}#${hash}`, require_same_origin: false };
}

/**
 * "secondary_background_color" becomes "secondary_bg_color" and "background_color" becomes
 * "bg_color"; names without "background" stay as they are.
 */
const nameInApp = (name: string) =>
  name.replace("secondary_background", "secondary_bg").replace("background", "bg");
