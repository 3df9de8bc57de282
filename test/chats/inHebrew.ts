import type { formattedText } from "../../protocol/generated/td.ts";

/** Where people write. What else Telegram tells, such as the names of countries, stays as it is. */
const written: Readonly<Record<string, readonly string[]>> = {
  user: ["first_name", "last_name"],
  contact: ["first_name", "last_name"],
  chat: ["title"],
  updateChatTitle: ["title"],
  messageChatChangeTitle: ["title"],
  messageBasicGroupChatCreate: ["title"],
  messageSupergroupChatCreate: ["title"],
  forumTopicInfo: ["name"],
  messageForumTopicCreated: ["name"],
  chatInviteLink: ["name"],
  chatInviteLinkInfo: ["title", "description"],
  chatEventTitleChanged: ["old_title", "new_title"],
  chatEventDescriptionChanged: ["old_description", "new_description"],
  supergroupFullInfo: ["description"],
  basicGroupFullInfo: ["description"],
  botInfo: ["short_description", "description"],
  botCommand: ["description"],
  stickerSet: ["title"],
  stickerSetInfo: ["title"],
  document: ["file_name"],
  audio: ["title", "performer", "file_name"],
  video: ["file_name"],
  animation: ["file_name"],
  venue: ["title", "address"],
  session: ["device_model", "location"],
  productInfo: ["title"],
  inlineKeyboardButton: ["text"],
  keyboardButton: ["text"],
  messageOriginHiddenUser: ["sender_name"],
  linkPreview: ["site_name", "title", "author"],
  chatMemberTag: ["tag"],
  businessLocation: ["address"],
  game: ["title"],
};

const letters = "אבגדהוזחטיכלמנסעפצקרשת";
const notWords = /Url$|Email|Mention$|Command|Code|Pre|Phone|Hashtag|Cashtag/;

const turn = (text: string) =>
  text.replace(/\p{L}/gu, (letter) =>
    letter.length > 1 ? letter : letters[letter.toLowerCase().charCodeAt(0) % letters.length]!,
  );

/** What TDLib tells, as if everybody whom the user knows wrote in Hebrew. Each letter takes as much room as before. */
export const inHebrew = (text: string): string =>
  JSON.stringify(
    JSON.parse(text, (_, value) => {
      const type = String(value?.["@type"]);
      if (type === "formattedText") value.text = turnText(value);
      for (const field of written[type] ?? []) value[field] = turnName(value[field]);
      return value;
    }),
  );

/** A name ends in a mark that shows in which direction it runs; a file's name keeps its ending. */
function turnName(name = ""): string {
  const ending = /\.\w+$/.exec(name)?.[0] ?? "";
  return name && `${turn(name.slice(0, name.length - ending.length))}!${ending}`;
}

function turnText({ text, entities }: formattedText): string {
  const turned = turn(text).split("");
  for (const { offset, length, type } of entities) {
    if (notWords.test(type["@type"])) turned.splice(offset, length, ...text.substr(offset, length).split(""));
  }
  return turned.join("");
}
