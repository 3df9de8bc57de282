import { createElement } from "react";
import { showAdaptiveMediaRoute } from "../../components/overlay/showAdaptiveMediaRoute.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { telegramText } from "../../l10n/telegramText.ts";
import { saveImage } from "../../media/images/saveImage.ts";
import type { Account } from "../../models/Account.ts";
import type { AppModels } from "../../models/AppModels.ts";
import type { Navigator } from "../../navigation/Navigator.ts";
import { PageContent } from "../../navigation/NavigatorView.tsx";
import { pageRef } from "../../navigation/Pages.ts";
import { writerOf } from "../../people/writerOf.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { ButtonPresses } from "../actions/ButtonPresses.ts";
import { wordsOf } from "../actions/copiedText.ts";
import { MessageActions } from "../actions/MessageActions.ts";
import { showMessageActions } from "../actions/showMessageActions.tsx";
import type { BubbleInteractions } from "../bubbles/BubbleInteractions.ts";
import { callChatPartner } from "../callChatPartner.ts";
import { maySend } from "../maySend.ts";
import { showReactionUsers } from "../reactionUsers/showReactionUsers.tsx";
import { showMessageRepliesSheet } from "../replies/showMessageRepliesSheet.tsx";
import { showChatPhotos } from "../showChatPhotos.ts";
import { showTextSelection } from "../textSelection/showTextSelection.tsx";
import { showTranslation } from "../translation/showTranslation.ts";
import type { ChatViewState } from "./state/ChatViewState.ts";

/** What the bubbles of this conversation set off. */
export function createInteractions(
  state: Pick<ChatViewState, "model" | "isDisposed" | "select"> & {
    jumps: Pick<ChatViewState["jumps"], "toMessage">;
  },
  navigator: Navigator,
  account: Account,
  models: Pick<AppModels, "calls" | "links" | "miniApps" | "music" | "translation" | "translator" | "video">,
  /** What the view does in its own way; undefined for what it doesn't offer. */
  own: ConstructorParameters<typeof MessageActions>[3] = {},
): BubbleInteractions {
  const { model } = state;
  const { video: playback, links, music, translation } = models;
  const play = (message: ChatMessage, options: { isMuted: boolean }) =>
    playback.playMessage(model.chatId, message, options);
  const openReplies = ({ id: messageId }: ChatMessage) =>
    showMessageRepliesSheet(account, model.chatId, messageId);
  const actions = new MessageActions(model, navigator, account.readLater, {
    playMuted: (message) => play(message, { isMuted: true }),
    multiSelect: ({ id }) => state.select(id),
    selectText: (_, album) =>
      wordsOf(account.td, album).then(({ text }) => showTextSelection(text), showFailure),
    replies: openReplies,
    translate: (_, album) =>
      showTranslation(model, album, models).catch((error) => {
        if (!model.isDisposed) showFailure(error, "chatTranslateFailed");
      }),
    viewStickerSet: ({ stickerSetId: setId }) => {
      if (setId !== undefined) void navigator.push("stickerSet", { setId });
    },
    addToPlaylist: (message) =>
      showToast(music.addToPlaylist(message) ? "musicPlayerAddedToPlaylist" : "musicPlayerAlreadyInPlaylist"),
    saveToDevice: ({ image }) => image && saveImage(account.files, image, () => !model.isDisposed),
    ...own,
  });
  const buttons = new ButtonPresses(model, navigator, links, models.miniApps);
  const fail = (error: unknown) => showFailure(error, "chatDeleteActionsFailed");
  const openHere = async (messageId: number) => {
    const isStillHere = navigator.markPlace();
    const topicId = await model.otherTopicOf(messageId);
    if (!isStillHere()) return;
    if (topicId === undefined) await state.jumps.toMessage(messageId);
    else void navigator.push("chat", { chatId: model.chatId, topicId, messageId, title: model.title });
  };
  const openOtherPart = async ({ formerGroupId, laterGroupId = 0 }: ChatMessage) => {
    const isStillHere = navigator.markPlace();
    // The library may not have met that chat since it was started.
    const { id: chatId, title } = await (formerGroupId
      ? account.td.query({ "@type": "createBasicGroupChat", basic_group_id: formerGroupId, force: false })
      : account.td.query({ "@type": "createSupergroupChat", supergroup_id: laterGroupId, force: false }));
    if (isStillHere()) void navigator.push("chat", { chatId, title });
  };
  return {
    onShowActions: (message, rect, source, pressed) =>
      void showMessageActions({
        actions,
        message,
        pressed,
        rect,
        source,
        canTranslate: translation.enabled && !model.isSecret,
      }).catch(showFailure),
    onRepeat: async (message) => {
      if (await maySend(model, { answered: message })) model.repeatMessage(message);
    },
    onReply: (message) => void actions.perform("reply", message),
    onOpenSenderProfile: (message) => {
      const { senderName = "", isOutgoing } = message;
      const { id: senderId = 0 } = writerOf(message, model.meUserId);
      const userId = senderId < 0 ? undefined : isOutgoing ? model.meUserId : senderId || undefined;
      if (userId === undefined) return;
      void navigator.push("profile", { userId, name: isOutgoing ? model.meName : senderName || model.title });
    },
    onMentionSender: (message) => {
      if (model.isGroup && message.senderName) model.insertMention(message);
    },
    onOpenReplied: ({ replyToMessageId: messageId, replyToChatId: chatId }) => {
      if (messageId === undefined) return;
      if (chatId === undefined) void openHere(messageId).catch(showFailure);
      else void navigator.push("chat", { chatId, messageId, title: "" });
    },
    onOpenOtherPart: (message) => void openOtherPart(message).catch(showFailure),
    onSendCommand: async (command, message) => {
      if (await maySend(model, { kinds: ["text"], answered: message })) model.sendCommand(command, message);
    },
    onToggleReaction: (message, reaction) => void model.toggleReaction(message, reaction).catch(fail),
    onCancelSending: ({ id }) => void model.cancelSendingMessage(id).catch(fail),
    onToggleChecklistTask: (message, taskId, isDone) =>
      void model
        .toggleChecklistTask(message, taskId, isDone)
        .catch((error) => !state.isDisposed && showFailure(error, "checklistToggleFailed")),
    onOpenImage: (message, from) => void showChatPhotos(model, message, from),
    onOpenSticker: (message) => {
      const page = pageRef("sticker", { message });
      const label = telegramText("messageActionSticker");
      void showAdaptiveMediaRoute(() => createElement(PageContent, { page }), label);
    },
    onPlayVideo: play,
    onPlayMusic: (message) => music.play(message, { visibleQueue: model.messages }),
    onOpenComments: (message) => void openReplies(message).catch(showFailure),
    onShowReactionUsers: (message, reaction) =>
      void showReactionUsers(model, message, reaction).catch(showFailure),
    onPressButton: (message, button) => buttons.pressInline(message, button),
    onReturnToButton: (message, button) => buttons.awaitAnswer(message, button),
    onVote: (message, optionIds) =>
      model.vote(message.id, optionIds).catch((error) => {
        if (!state.isDisposed) showFailure(error, "pollVoteFailed");
      }),
    onStartCall: (isVideo) => callChatPartner(model, models.calls, isVideo),
  };
}
