import { useEffect, useMemo, useState } from "react";
import { LatestChoice } from "../../base/LatestChoice.ts";
import { delay } from "../../base/timing.ts";
import { Reactions } from "../../chat/model/actions/Reactions.ts";
import { showFailure } from "../../chat/showFailure.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { forgetLikeReaction, heart, likeReaction } from "./likeReaction.ts";

/** The update with the new count is drawn in the next frame. */
const settleMs = 100;

interface Like {
  readonly isLiked: boolean;
  /** With the user's own. */
  readonly count: number;
  /** False where the channel allows no reaction. */
  readonly canLike: boolean;
  readonly toggle: () => void;
}

/** The user's like of a channel's post: it shows at once, and goes back when Telegram refuses it. */
export function useLike(chatId: number, message: ChatMessage): Like {
  const { td, people } = useAccount();
  const { id, reactions } = message;
  const [canLike, setCanLike] = useState(true);
  const [chosen, setChosen] = useState<boolean>();
  useEffect(() => {
    let isShown = true;
    void likeReaction(td, chatId, id).then((reaction) => isShown && setCanLike(reaction !== undefined));
    return () => {
      isShown = false;
    };
  }, [td, chatId, id]);

  const latest = useMemo(() => ({ message }), []);
  latest.message = message;
  const choice = useMemo(() => {
    const requests = new Reactions(chatId, td, people);
    const tell = async (isLiked: boolean) => {
      if (isLiked) {
        const reaction = await likeReaction(td, chatId, id);
        if (reaction && !(reaction["@type"] === "reactionTypeEmoji" && reaction.emoji === heart))
          await requests.add(id, reaction);
        else await requests.addEmoji(id, heart);
      } else {
        const own = latest.message.reactions.filter((reaction) => reaction.isChosen);
        for (const reaction of own) await requests.toggle(latest.message, reaction);
      }
      await delay(settleMs);
    };
    return new LatestChoice(tell, setChosen);
  }, [chatId, id, td, people, latest]);

  const wasLiked = reactions.some(({ isChosen }) => isChosen);
  const isLiked = chosen ?? wasLiked;
  const told = reactions.reduce((sum, { count }) => sum + count, 0);
  return {
    isLiked,
    count: told + (Number(isLiked) - Number(wasLiked)),
    canLike: canLike || isLiked,
    toggle: () =>
      void choice.choose(!isLiked).catch((error) => {
        forgetLikeReaction(td, chatId);
        showFailure("momentsLikeFailed", error);
      }),
  };
}
