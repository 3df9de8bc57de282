import { local, ok, refuse, server } from "../core/requests.ts";
import { fromBase64 } from "../media/bytes.ts";

export const botRequests = {
  ...server({
    /** A bot's button: the answer names the data that came with it. */
    getCallbackQueryAnswer(_, { payload }) {
      if (payload?.["@type"] !== "callbackQueryPayloadData") return refuse(400, "BOT_RESPONSE_TIMEOUT");
      const data = new TextDecoder().decode(fromBase64(payload.data));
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
