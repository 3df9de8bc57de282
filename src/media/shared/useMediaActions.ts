/*
 * Gives the rows and grids of shared media access to the model around them and to what can be done
 * with a message. The model comes through a context, and the actions combine it with navigation,
 * the popup menu and video playback. The chat in which a message is opened or a video played is
 * the one that the model names as its source.
 */
import { createContext, useContext } from "react";
import { showPopupMenu } from "../../components/overlay/popup/showPopupMenu.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { useModels } from "../../models/useModels.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { SharedMedia } from "./SharedMedia.ts";
import { hasFileFilter } from "./tabs.ts";

export const SharedMediaContext = createContext<SharedMedia | null>(null);

/**
 * Throws outside a provider, where the context holds its default `null`, so callers needn't check
 * for a missing model.
 */
export function useSharedMedia(): SharedMedia {
  const media = useContext(SharedMediaContext);
  if (!media) throw new Error("There is no shared media around this view");
  return media;
}

/** What can be done with each of the media. */
export function useMediaActions() {
  const media = useSharedMedia();
  const navigator = useNavigator();
  const { video: playback } = useModels();

  const openSource = (message: ChatMessage) => {
    const chatId = media.sourceChatId(message);
    const title = media.sourceTitle(message);
    // The copy carries the chat id that the page is opened with, so that the two can't differ.
    const seedMessage = { ...message, chatId };
    void navigator.push("chat", { chatId, title, messageId: message.id, seedMessage });
  };
  const deleteLocalCopy = async (message: ChatMessage) => {
    try {
      await media.deleteLocalCopy(message);
      // The view may have been left while the file was being deleted; neither success nor failure
      // is announced then.
      if (!media.isDisposed) showToast("sharedMediaCacheDeleted");
    } catch (error) {
      if (!media.isDisposed) showFailure(error, "sharedMediaCacheDeleteFailed");
    }
  };
  const showMenu = async (message: ChatMessage, anchor: Element) => {
    // A file whose state isn't known counts as not here, which disables the deletion below.
    const { downloadedSize = 0, isCompleted = false } = media.fileState(message) ?? {};
    const deletion = {
      value: deleteLocalCopy,
      label: "sharedMediaDeleteLocalCache",
      icon: "trash",
      isDestructive: true,
      isDisabled: downloadedSize === 0 && !isCompleted,
    } as const;
    // Each entry's value is the function to run, so the choice can be called directly; if nothing
    // is chosen, nothing happens.
    const action = await showPopupMenu(anchor, [
      { value: openSource, label: "momentsOpenOriginalMessage", icon: "chat" },
      ...(hasFileFilter(media.tab) ? [deletion] : []),
    ]);
    await action?.(message);
  };
  return {
    openSource,
    // Returns nothing to wait for, so that it fits an event handler. Failures of the menu are
    // shown here, while `deleteLocalCopy` reports its own.
    showMenu: (message: ChatMessage, anchor: Element) => void showMenu(message, anchor).catch(showFailure),
    playVideo: (message: ChatMessage) => playback.playMessage(media.sourceChatId(message), message),
  };
}
