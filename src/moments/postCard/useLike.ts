import { useEffect, useState } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { likeReaction } from "../../chat/post/likeReaction.ts";
import { PostLikes } from "../../chat/post/PostLikes.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";

interface Like {
  readonly isLiked: boolean;
  /** With the user's own. */
  readonly count: number;
  /** False where the channel allows no reaction. */
  readonly canLike: boolean;
  readonly toggle: () => void;
}

/** The user's like of a channel's post. */
export function useLike(chatId: number, message: ChatMessage): Like {
  const account = useAccount();
  const { td } = account;
  const { id } = message;
  const [canLike, setCanLike] = useState(true);
  useEffect(() => {
    let isShown = true;
    void likeReaction(td, chatId, id).then((reaction) => isShown && setCanLike(reaction !== undefined));
    return () => {
      isShown = false;
    };
  }, [td, chatId, id]);
  const likes = PostLikes.of(account, chatId);
  const isLiked = useSelector(likes, () => likes.isLiked(message));
  return {
    isLiked,
    count: likes.count(message),
    canLike: canLike || isLiked,
    toggle: () => void likes.toggle(message).catch((error) => showFailure(error, "momentsLikeFailed")),
  };
}
