import { useMemo } from "react";
import { MessageActions } from "../../chat/actions/MessageActions.ts";
import type { BubbleInteractions } from "../../chat/bubbles/BubbleInteractions.ts";
import { createInteractions } from "../../chat/screen/createInteractions.ts";
import { copyText } from "../../components/copyText.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import type { Account } from "../../models/Account.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { composeComment, composeEdit } from "./compose.ts";
import type { ForumFeeds } from "./ForumFeeds.ts";
import type { TopicFeed } from "./TopicFeed.ts";

/** Everything that posts and comments set off. */
export interface FeedInteractions extends BubbleInteractions {
  onLike(message: ChatMessage): void;
  onForward(message: ChatMessage): void;
  /** Sends again what was refused. */
  onRetry(message: ChatMessage): void;
  /** Writes an answer. */
  onComment(message: ChatMessage): void;
}

export function useFeedInteractions(feeds: ForumFeeds, feed: TopicFeed): FeedInteractions {
  const navigator = useNavigator();
  const account = useAccount();
  const models = useModels();
  return useMemo(() => {
    const { model } = feed;
    const openInChat = async (messageId: number) => {
      const { chatId, topicId, title } = model;
      void navigator.push("chat", { chatId, topicId, title, messageId });
    };
    const comment = (message: ChatMessage) => {
      void composeComment(feeds.feedOf(topicOf(message, feed, account)).model, message, model);
    };
    const screen = {
      model,
      get isDisposed() {
        return feed.isDisposed;
      },
      select: () => {},
      jumps: { toMessage: openInChat },
    };
    const own = {
      multiSelect: undefined,
      replies: undefined,
      reply: comment,
      edit: (message: ChatMessage) => composeEdit(model, message),
    };
    const actions = new MessageActions(model, navigator, account.readLater);
    const common = createInteractions(screen, navigator, account, models, own);
    return {
      ...common,
      // Here is no input field for what the bot wants to be asked.
      onPressButton: (message, button) =>
        button.type === "inlineKeyboardButtonTypeSwitchInline"
          ? copyText(button.query ?? "", "topicPostContentCopiedQuery")
          : common.onPressButton(message, button),
      onReply: comment,
      onComment: comment,
      onLike: (message) =>
        void feed.likes.toggle(message).catch((error) => {
          if (!feed.isDisposed) showFailure(error, "momentsLikeFailed");
        }),
      onForward: (message) => void actions.perform("forward", message),
      onRetry: (message) => void actions.perform("retry", message),
    };
  }, [feeds, feed, navigator, account, models]);
}

/** What is written without a topic lands in the general one. */
function topicOf({ topicId }: ChatMessage, feed: TopicFeed, { topics }: Account): number | undefined {
  return topicId ?? feed.topicId ?? topics.of(feed.model.chatId).topics.find((one) => one.isGeneral)?.id;
}
