import type { BubbleInteractions } from "../../chat/bubbles/BubbleInteractions.ts";
import { externalAddress } from "../../chat/links/externalAddress.ts";
import { answerPoll } from "../../chat/model/actions/answerPoll.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showPhotos } from "../../media/images/showPhotos.tsx";
import type { Account } from "../../models/Account.ts";
import type { AppModels } from "../../models/AppModels.ts";
import type { Navigator } from "../../navigation/Navigator.ts";
import { MessageButton } from "../../records/MessageButton.ts";
import type { Post } from "./Post.ts";

const nothing = () => {};

/** What the chat's views set off when they stand in a post. What needs a conversation is left to that. */
export function postInteractions(
  { chatId, messages }: Post,
  { td }: Account,
  { links, music, video: playback }: Pick<AppModels, "links" | "music" | "video">,
  navigator: Navigator,
): BubbleInteractions {
  return {
    onOpenImage: (message, from) => void showPhotos(td, message, { items: messages }, from),
    onPlayVideo: (message, options) => playback.playMessage(chatId, message, options),
    onPlayMusic: (message) => music.play(message, { visibleQueue: messages }),
    onVote: ({ id }, optionIds) =>
      answerPoll(td, chatId, id, optionIds).catch((error) => showFailure(error, "pollVoteFailed")),
    onOpenSticker: ({ stickerSetId: setId }) => {
      if (setId !== undefined) void navigator.push("stickerSet", { setId });
    },
    onPressButton: async ({ id: messageId }, button) => {
      const leadsAway = !MessageButton.isWebApp(button) && button.url && externalAddress(button.url);
      if (leadsAway) await links.open(navigator, button.url!, { words: button.text });
      // Bots are asked in the conversation.
      else void navigator.push("chat", { chatId, title: "", messageId });
    },
    onRepeat: nothing,
    onReply: nothing,
    onOpenSenderProfile: nothing,
    onMentionSender: nothing,
    onOpenReplied: nothing,
    onOpenOtherPart: nothing,
    onSendCommand: nothing,
    onOpenComments: nothing,
    onToggleReaction: nothing,
    onShowReactionUsers: nothing,
    onStartCall: nothing,
    onCancelSending: nothing,
    onToggleChecklistTask: nothing,
  };
}
