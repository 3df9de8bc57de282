import type * as td from "../../protocol/generated/td.ts";
import { local, ok, refuse, server } from "../core/requests.ts";
import { fromBase64 } from "../media/bytes.ts";
import { messageIn } from "./history.ts";

export const botRequests = {
  ...server({
    /**
     * A bot's button: the answer names the data that came with it. Data that begins with "?" is shown as an alert,
     * "slowly" takes its time and "never" gets no answer at all.
     */
    async getCallbackQueryAnswer(account, { chat_id, message_id, payload }) {
      if (payload?.["@type"] !== "callbackQueryPayloadData") return refuse(502, "BOT_RESPONSE_TIMEOUT");
      const data = new TextDecoder().decode(fromBase64(payload.data));
      if (data === "never") await new Promise(() => {});
      if (data === "slowly") await new Promise<void>((done) => account.later(4_000, done));
      if (data === "") refuse(400, "DATA_INVALID");
      const { reply_markup: markup } = messageIn(account.world.chats.get(chat_id), message_id);
      const buttons = markup?.["@type"] === "replyMarkupInlineKeyboard" ? markup.rows.flat() : [];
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

    getWebAppUrl: (_, { url }) => ({
      "@type": "webAppUrl",
      url: url || "https://example.org/app",
      require_same_origin: false,
    }),
    openWebApp: (_, { url }) => ({
      "@type": "webAppInfo",
      launch_id: "77001",
      url: { "@type": "webAppUrl", url: url || "https://example.org/app", require_same_origin: false },
    }),
    getWebAppLinkUrl: () => ({
      "@type": "webAppUrl",
      url: "https://example.org/app",
      require_same_origin: false,
    }),
    getMainWebApp: () => ({
      "@type": "mainWebApp",
      url: { "@type": "webAppUrl", url: "https://example.org/app", require_same_origin: false },
      mode: { "@type": "webAppOpenModeFullSize" },
    }),
    searchWebApp: () => refuse(404, "Not Found"),
    sendWebAppData: () => ok,
  }),
  ...local({ closeWebApp: () => ok }),
};
