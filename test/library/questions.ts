/*
 * Builds a table of TDLib requests, keyed by a short description of each, and sends nothing
 * itself. The small builders at the top wrap plain strings in the nested, typed objects that TDLib
 * expects. The table then combines them with ids that should not exist, absent fields and unusual
 * lengths. The chat and the message come from the caller, so the same table can be made for two
 * libraries whose ids differ.
 */
import type { $Function, InputMessageContent$Input } from "../../protocol/generated/td.ts";

export const text = (value: string) => ({ "@type": "formattedText", text: value, entities: [] }) as const;
export const textMessage = (value: string) => ({ "@type": "inputMessageText", text: text(value) }) as const;
export const mainList = { "@type": "chatListMain" } as const;

/**
 * The extra fields are spread last, so they add to the folder and would also replace its name.
 * Because their type is just object, the compiler doesn't notice a misspelt field here. Without
 * them the folder has a name and nothing else.
 */
export const createFolder = (name: string, more: object = {}): $Function => ({
  "@type": "createChatFolder",
  folder: { "@type": "chatFolder", name: { "@type": "chatFolderName", text: text(name) }, ...more },
});

/**
 * The inner const assertion is needed as well, because the outer one doesn't reach into what the
 * callback returns.
 */
const poll = (question: string, options: readonly string[]) =>
  ({
    "@type": "inputMessagePoll",
    question: text(question),
    options: options.map((option) => ({ "@type": "inputPollOption", text: text(option) }) as const),
    type: { "@type": "inputPollTypeRegular" },
  }) as const;
/**
 * Task ids are the positions counted from 1, so ["Bread"] becomes one task with id 1. An empty
 * list gives a checklist with an empty tasks array, not one without the field.
 */
const checklist = (title: string, tasks: readonly string[]) =>
  ({
    "@type": "inputMessageChecklist",
    checklist: {
      "@type": "inputChecklist",
      title: text(title),
      tasks: tasks.map(
        (task, id) => ({ "@type": "inputChecklistTask", id: id + 1, text: text(task) }) as const,
      ),
    },
  }) as const;
/**
 * Gives distinct, non-empty strings, so that only their number can be objectionable: many(13) runs
 * from "0" to "12".
 */
const many = (count: number) => Array.from({ length: count }, (_, index) => `${index}`);

/**
 * Serves as a chat, user, supergroup and file id alike, so none of these may exist under this
 * number in an account that is asked.
 */
const unknown = 987_654_321;
/**
 * Must keep the same number as the requests below that name folder 999 directly, and no folder may
 * have it.
 */
const unknownFolder = { "@type": "chatListFolder", chat_folder_id: 999 } as const;

/** Requests that the simulator and the real library must answer, and mostly refuse, in the same words. */
export function questions(chat_id: number, message_id: number): Readonly<Record<string, $Function>> {
  // Called without an argument, it leaves the content undefined, a field that JSON.stringify
  // drops. That is how a message without any content is asked for.
  const send = (input_message_content?: InputMessageContent$Input): $Function => ({
    "@type": "sendMessage",
    chat_id,
    input_message_content,
  });
  // The secret decides the kind of proxy: "xyz" gives an MTProto proxy, while no secret, or an
  // empty one, gives a SOCKS5 proxy without a login.
  const proxy = (server: string, port: number, secret?: string): $Function => ({
    "@type": "addProxy",
    proxy: {
      "@type": "proxy",
      server,
      port,
      type: secret ? { "@type": "proxyTypeMtproto", secret } : { "@type": "proxyTypeSocks5" },
    },
  });
  const link = (value: string): $Function => ({ "@type": "getInternalLinkType", link: value });
  // Some descriptions are true only if the chat is a private one and the message in it answers no
  // other. Lengths are chosen with characters outside the basic plane: 256 emoji are 256 code
  // points but 512 UTF-16 units, so a limit counted in the wrong unit shows. For the same reason a
  // bold entity of length 1 covers half of an emoji. The disordered forward names one message
  // twice, so its ids don't increase.
  return {
    "an unknown chat": { "@type": "getChat", chat_id: unknown },
    "an unknown chat opened": { "@type": "openChat", chat_id: unknown },
    "an unknown user": { "@type": "getUser", user_id: unknown },
    "an unknown supergroup": { "@type": "getSupergroup", supergroup_id: unknown },
    "an unknown message": { "@type": "getMessageLocally", chat_id, message_id: 7 * 2 ** 20 },
    "an unknown file": { "@type": "getFile", file_id: unknown },
    "an unknown file downloaded": { "@type": "downloadFile", file_id: unknown, priority: 1 },
    "a download without priority": { "@type": "downloadFile", file_id: unknown },
    "no chats wanted": { "@type": "getChats", chat_list: mainList },

    "an unknown folder": { "@type": "getChatFolder", chat_folder_id: 999 },
    "an unknown folder's chats": { "@type": "getChats", chat_list: unknownFolder, limit: 10 },
    "an unknown folder loaded": { "@type": "loadChats", chat_list: unknownFolder, limit: 10 },
    "an unknown folder deleted": { "@type": "deleteChatFolder", chat_folder_id: 999 },
    "a chat added to an unknown folder": { "@type": "addChatToList", chat_id, chat_list: unknownFolder },
    "a folder without a name": createFolder("", { include_contacts: true }),
    "a folder without chats": createFolder("Empty"),
    "no folder": { "@type": "createChatFolder" },
    "unknown folders in order": { "@type": "reorderChatFolders", chat_folder_ids: [998, 999] },

    "a blank text": send(textMessage(" \n ")),
    nothing: send(),
    "no location": send({ "@type": "inputMessageLocation" }),
    "a poll between two people": send(poll("When?", ["Now", "Then"])),
    "a poll with a long question": send(poll("🙂".repeat(256), ["Now", "Then"])),
    "a poll with a long answer": send(poll("When?", ["Now", "🙂".repeat(101)])),
    "a poll with many answers": send(poll("When?", many(13))),
    "a checklist with a long title": send(checklist("🙂".repeat(256), ["Bread"])),
    "a checklist with a long task": send(checklist("Shopping", ["🙂".repeat(101)])),
    "a checklist with many tasks": send(checklist("Shopping", many(31))),
    "a checklist without tasks": send(checklist("Shopping", [])),
    "half a character in bold": send({
      "@type": "inputMessageText",
      text: {
        "@type": "formattedText",
        text: "🙂",
        entities: [{ "@type": "textEntity", offset: 0, length: 1, type: { "@type": "textEntityTypeBold" } }],
      },
    }),
    "a message to an unknown chat": {
      "@type": "sendMessage",
      chat_id: unknown,
      input_message_content: textMessage("x"),
    },
    "an empty album": { "@type": "sendMessageAlbum", chat_id },
    "an album of texts": {
      "@type": "sendMessageAlbum",
      chat_id,
      input_message_contents: [textMessage("a"), textMessage("b")],
    },
    "nothing forwarded": { "@type": "forwardMessages", chat_id, from_chat_id: chat_id },
    "messages forwarded in disorder": {
      "@type": "forwardMessages",
      chat_id,
      from_chat_id: chat_id,
      message_ids: [message_id, message_id],
    },
    "the message that a plain one answers": { "@type": "getRepliedMessage", chat_id, message_id },
    "the link of a private message": { "@type": "getMessageLink", chat_id, message_id },
    "a private chat left": { "@type": "leaveChat", chat_id },
    "no notification settings": { "@type": "setChatNotificationSettings", chat_id },

    "a code after signing in": { "@type": "checkAuthenticationCode", code: "12345" },
    "a phone number after signing in": { "@type": "setAuthenticationPhoneNumber", phone_number: "1555" },
    "an unknown option": { "@type": "getOption", name: "x_unknown" },
    "an option of TDLib's own": {
      "@type": "setOption",
      name: "version",
      value: { "@type": "optionValueString", value: "1" },
    },
    "the version": { "@type": "getOption", name: "version" },

    "a proxy without a server": proxy("", 443),
    "a proxy without a port": proxy("127.0.0.1", 0),
    "a proxy with a bad secret": proxy("127.0.0.1", 443, "xyz"),
    "an unknown proxy": { "@type": "enableProxy", proxy_id: 999 },

    "a link to a message": link("https://t.me/durov/12"),
    "a link to a chat": link("https://t.me/durov"),
    "a link to a bot": link("tg://resolve?domain=abc_de&start=x"),
    "a link to a private group's message": link("https://t.me/c/123/45"),
    "an invitation": link("https://t.me/+abcdef"),
    "a link to elsewhere": link("https://example.org/"),
  };
}
