import type { TelegramAccount } from "../TelegramAccount.ts";
import { now } from "../world/time.ts";
import { peerOf } from "../world/tlPeer.ts";
import type { Methods } from "./Methods.ts";

/** What there is to ask of a message. */
export const messageDetails: Methods = {
  "messages.getMessageReactionsList": (account, { peer, id, reaction }) => {
    const { reactions } = account.messageOf(account.chatOf(peer), id);
    const wanted = reaction?._ === "reactionEmoji" ? reaction.emoticon : undefined;
    const given = [...reactions].flatMap(([who, emoji]) =>
      emoji
        .filter((one) => wanted === undefined || one === wanted)
        .map((emoticon) => ({
          _: "messagePeerReaction" as const,
          peer_id: peerOf(who),
          date: now(),
          my: who === account.me,
          reaction: { _: "reactionEmoji" as const, emoticon },
        })),
    );
    return { _: "messages.messageReactionsList", count: given.length, reactions: given };
  },
  "messages.getAvailableReactions": (account) => ({
    _: "messages.availableReactions",
    hash: 1,
    reactions: ["👍", "👎", "❤", "🔥"].map((reaction) => {
      const picture = noDocument(account);
      return {
        _: "availableReaction",
        reaction,
        title: reaction,
        static_icon: picture,
        appear_animation: picture,
        select_animation: picture,
        activate_animation: picture,
        effect_animation: picture,
      };
    }),
  }),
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

const noDocument = (account: TelegramAccount) => ({ _: "documentEmpty", id: account.nextNumber() }) as const;
