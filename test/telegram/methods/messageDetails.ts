import type { TelegramAccount } from "../TelegramAccount.ts";
import { tlMessage } from "../world/tlMessage.ts";
import { peerOf } from "../world/tlPeer.ts";
import { newDocument } from "./files.ts";
import type { Methods } from "./Methods.ts";

/** What there is to ask of a message. */
export const messageDetails: Methods = {
  "messages.getMessageReactionsList": (account, { peer, id, reaction, offset, limit }) => {
    const wanted = reaction?._ === "reactionEmoji" ? reaction.emoticon : undefined;
    const { date, reactions } = account.messageOf(account.chatOf(peer), id);
    const all = [...reactions].flatMap(([who, emoji]) =>
      emoji.filter((one) => !wanted || one === wanted).map((emoticon) => ({ who, emoticon })),
    );
    const start = Number(offset ?? 0);
    const end = start + limit;
    return {
      _: "messages.messageReactionsList",
      count: all.length,
      reactions: all.slice(start, end).map(({ who, emoticon }) => ({
        _: "messagePeerReaction",
        peer_id: peerOf(who),
        // Here, whoever reacts does so at once.
        date,
        my: who === account.me,
        reaction: { _: "reactionEmoji", emoticon },
      })),
      next_offset: end < all.length ? String(end) : undefined,
    };
  },
  "messages.getAvailableReactions": (account) => ({
    _: "messages.availableReactions",
    hash: 1,
    reactions: ["👍", "👎", "❤", "🔥"].map((reaction) => {
      const animation = sticker(account, reaction, "application/x-tgsticker");
      return {
        _: "availableReaction",
        reaction,
        title: reaction,
        static_icon: sticker(account, reaction, "image/webp"),
        appear_animation: animation,
        select_animation: animation,
        activate_animation: animation,
        effect_animation: animation,
      };
    }),
  }),
  "messages.getRichMessage": (account, { peer, id }) => {
    const chat = account.chatOf(peer);
    const message = account.messageOf(chat, id);
    const whole = { ...tlMessage(chat, message, account.me), rich_message: message.post };
    return { _: "messages.messages", messages: [whole] };
  },
  "messages.translateText": (account, { peer, id = [], text = [], to_lang }) => {
    const own = peer ? id.map((one) => account.messageOf(account.chatOf(peer), one).text) : [];
    const texts = [...own, ...text.map((one) => one.text)];
    return {
      _: "messages.translateResult",
      result: texts.map((one) => ({ _: "textWithEntities", text: `${to_lang}: ${one}` })),
    };
  },
  "messages.report": (_, { option }) =>
    option.length > 0
      ? { _: "reportResultReported" }
      : {
          _: "reportResultChooseOption",
          title: "What is wrong?",
          options: [{ _: "messageReportOption", text: "Spam", option: Buffer.from("spam") }],
        },
  "messages.reportSpam": () => true,
};

/** The library leaves out reactions that have no pictures. */
const sticker = (account: TelegramAccount, emoji: string, type: string) =>
  newDocument(account, Buffer.from("sticker"), type, [
    { _: "documentAttributeImageSize", w: 100, h: 100 },
    { _: "documentAttributeSticker", alt: emoji, stickerset: { _: "inputStickerSetEmpty" } },
  ]);
