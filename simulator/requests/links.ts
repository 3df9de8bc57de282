/*
 * Tells what kind of thing a Telegram link leads to, finds the message behind a message link, and
 * handles links to shared chat folders. Web links and tg links are first cut into the same parts
 * and then sorted by their first part. Some web links are rewritten into the tg form in the
 * answer, and the message lookup reads both forms. So the parameter names written in one place
 * have to match those read in the other.
 */
import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { local, ok, refuse, server } from "../core/requests.ts";
import { messageIdOf, supergroupChatId } from "../state/Chat.ts";

const unknown = (link: string): td.InternalLinkType => ({ "@type": "internalLinkTypeUnknownDeepLink", link });

/** "https://t.me/a/1?x=y", "t.me/a/1" and "tg://resolve?domain=a&post=1" in parts. */
function partsOf(link: string) {
  // A link without a scheme gets one, since `URL` can't parse it otherwise.
  const address = new URL(/^[a-z]+:/i.test(link) ? link : `https://${link}`);
  const isDeep = address.protocol === "tg:";
  // In a tg link the command stands where a host would be, so it is put in front: "resolve"
  // becomes the first part. Empty parts from doubled or trailing slashes are dropped.
  const path = (isDeep ? address.hostname + address.pathname : address.pathname).split("/").filter(Boolean);
  return { address, isDeep, path, query: address.searchParams };
}

/** An order from the bakery's mini app goes out without another click. */
const startsByItself = (parameter: string) => parameter.startsWith("order-");

function deepLink(link: string, name: string, query: URLSearchParams): td.InternalLinkType {
  // A missing parameter becomes an empty text, so `query.has` is used where it matters whether it
  // was given.
  const get = (key: string) => query.get(key) ?? "";
  switch (name) {
    case "resolve":
      // The first match wins: a phone number before a post, a post before a start parameter. Only
      // a link with none of them leads to the chat itself.
      if (query.has("phone"))
        return {
          "@type": "internalLinkTypeUserPhoneNumber",
          phone_number: get("phone"),
          draft_text: get("text"),
          open_profile: query.has("profile"),
        };
      if (query.has("post")) return { "@type": "internalLinkTypeMessage", url: link };
      if (query.has("start"))
        return {
          "@type": "internalLinkTypeBotStart",
          bot_username: get("domain"),
          start_parameter: get("start"),
          autostart: startsByItself(get("start")),
        };
      return {
        "@type": "internalLinkTypePublicChat",
        chat_username: get("domain"),
        draft_text: get("text"),
        open_profile: query.has("profile"),
      };
    case "privatepost":
      return { "@type": "internalLinkTypeMessage", url: link };
    case "join":
      return { "@type": "internalLinkTypeChatInvite", invite_link: `tg:join?invite=${get("invite")}` };
    case "addstickers":
    case "addemoji":
      return {
        "@type": "internalLinkTypeStickerSet",
        sticker_set_name: get("set"),
        expect_custom_emoji: name === "addemoji",
      };
    case "login":
      return { "@type": "internalLinkTypeQrCodeAuthentication" };
    case "settings":
      return { "@type": "internalLinkTypeSettings" };
    default:
      return unknown(link);
  }
}

/**
 * The order of the checks carries the meaning. Reserved first parts such as "joinchat" or "c" must
 * be caught before the end, where whatever is left is taken as a username.
 */
function linkType(link: string): td.InternalLinkType {
  const { address, isDeep, path, query } = partsOf(link);
  const [first = "", second = ""] = path;
  if (isDeep) return deepLink(link, first, query);
  // Also lets subdomains through, but the dot or the start of the name is required, so a host that
  // merely ends in the same letters isn't taken.
  if (!/(^|\.)(t\.me|telegram\.me)$/.test(address.hostname)) return refuse(404, "Not Found");
  // Digits alone after the plus are a phone number; with anything else among them, as in "+1ab",
  // it is an invite.
  if (first.startsWith("+") && /^\+\d+$/.test(first)) {
    return {
      "@type": "internalLinkTypeUserPhoneNumber",
      phone_number: first,
      draft_text: "",
      open_profile: false,
    };
  }
  if (first.startsWith("+") || first === "joinchat") {
    // The hash is the second part after "joinchat", or the first part without its plus.
    return {
      "@type": "internalLinkTypeChatInvite",
      invite_link: `tg:join?invite=${second || first.slice(1)}`,
    };
  }
  if (first === "addstickers" || first === "addemoji") {
    return {
      "@type": "internalLinkTypeStickerSet",
      sticker_set_name: second,
      expect_custom_emoji: first === "addemoji",
    };
  }
  if (first === "addlist")
    return { "@type": "internalLinkTypeChatFolderInvite", invite_link: `tg:addlist?slug=${second}` };
  // The post is the last part, not the third: "c/123/45" and "c/123/7/45" both lead to post 45 in
  // channel 123.
  if (first === "c")
    return {
      "@type": "internalLinkTypeMessage",
      url: `tg://privatepost?channel=${second}&post=${path.at(-1)}`,
    };
  // Has to come before the web app check below, which would take the number for the name of an
  // app.
  if (/^\d+$/.test(second))
    return { "@type": "internalLinkTypeMessage", url: `tg://resolve?domain=${first}&post=${path.at(-1)}` };
  const startInGroup = query.get("startgroup");
  // Compared with null because the parameter may be there but empty, which still asks for a group
  // to be chosen.
  if (startInGroup !== null)
    return {
      "@type": "internalLinkTypeBotStartInGroup",
      bot_username: first,
      start_parameter: startInGroup,
    };
  const start = query.get("start");
  if (start !== null)
    return {
      "@type": "internalLinkTypeBotStart",
      bot_username: first,
      start_parameter: start,
      autostart: startsByItself(start),
    };
  const startApp = query.get("startapp");
  // Any second part that is still left is the name of an app. Without one, "startapp" opens the
  // bot's main app.
  if (second)
    return {
      "@type": "internalLinkTypeWebApp",
      bot_username: first,
      web_app_short_name: second,
      start_parameter: startApp ?? "",
      mode: { "@type": "webAppOpenModeFullSize" },
    };
  if (startApp !== null)
    return {
      "@type": "internalLinkTypeMainWebApp",
      bot_username: first,
      start_parameter: startApp,
      mode: { "@type": "webAppOpenModeFullSize" },
    };
  if (!first) return refuse(404, "Not Found");
  return {
    "@type": "internalLinkTypePublicChat",
    chat_username: first,
    draft_text: query.get("text") ?? "",
    open_profile: query.has("profile"),
  };
}

/**
 * Never refuses for a missing chat or message: the answer then has chat id 0 or no message, and
 * the app can see how far the link led.
 */
function messageOfLink(account: Account, url: string): td.messageLinkInfo {
  const { isDeep, path, query } = partsOf(url);
  // Both link forms end up as either a username or "c/" with the channel's number. A tg link
  // without a domain is taken to be a private one.
  const name = isDeep
    ? (query.get("domain") ?? `c/${query.get("channel")}`)
    : path[0] === "c"
      ? `c/${path[1]}`
      : (path[0] ?? "");
  const post = Number(isDeep ? query.get("post") : path.at(-1));
  const { chats } = account.world;
  const isPublic = !name.startsWith("c/");
  // Public names are searched among the usernames of all groups; a private link holds the
  // supergroup id, from which the chat id follows directly.
  const chat = isPublic
    ? [...chats.all].find((one) => chats.groupOf(one)?.usernames?.active_usernames.includes(name))
    : chats.find(supergroupChatId(Number(name.slice(2))));
  const message = chat?.messages.get(messageIdOf(post));
  return {
    "@type": "messageLinkInfo",
    is_public: isPublic,
    chat_id: chat?.id ?? 0,
    topic_id: message?.topic_id,
    message,
    media_timestamp: 0,
    checklist_task_id: 0,
    poll_option_id: "",
    for_album: !query.has("single"),
  };
}

export const linkRequests = {
  ...local({
    getInternalLinkType: (_, { link }) => linkType(link),
  }),

  ...server({
    getMessageLinkInfo: (account, { url }) => messageOfLink(account, url),
    checkChatFolderInviteLink(account, { invite_link }) {
      const { chats } = account.world;
      // Reads the number after "addlist/" as well as after "slug=", the form that `linkType` gives
      // out. Without a number the id is NaN, which is no folder, so the link counts as expired.
      const id = Number(/(?:addlist\/|slug=)(\d+)/.exec(invite_link)?.[1]);
      if (!chats.folders.has(id)) return refuse(400, "INVITE_SLUG_EXPIRED");
      // Offers the public groups and channels that the user isn't in, whichever folder the link
      // names.
      const missing = [...chats.all]
        .filter((chat) => chat.home === null && chats.groupOf(chat)?.usernames)
        .map(({ id }) => id);
      return {
        "@type": "chatFolderInviteLinkInfo",
        chat_folder_info: chats.folderInfo(id),
        missing_chat_ids: missing,
        added_chat_ids: [],
      };
    },
    addChatFolderByInviteLink(account, { chat_ids }) {
      // Joining here means moving each chosen chat to the main list. The link itself isn't looked
      // at.
      for (const id of chat_ids) account.world.chats.move(account.world.chats.get(id), "main");
      return ok;
    },
  }),
};
