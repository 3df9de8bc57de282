import { previewOf } from "../world/previewOf.ts";
import type { Methods } from "./Methods.ts";

/** What links lead to. */
export const links: Methods = {
  "messages.getWebPagePreview": (account, { message }) => ({
    _: "messages.webPagePreview",
    media: previewOf(account, message) ?? { _: "messageMediaEmpty" },
  }),
  "channels.exportMessageLink": (account, { channel, id }) => {
    const { info, id: channelId } = account.chatOf(channel);
    const link = `https://t.me/${info.username ?? `c/${channelId}`}/${id}`;
    return { _: "exportedMessageLink", link, html: "" };
  },
  "help.getDeepLinkInfo": () => ({ _: "help.deepLinkInfoEmpty" }),
};
