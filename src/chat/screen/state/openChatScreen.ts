import type { Pages } from "../../../navigation/Pages.ts";
import { TdClient } from "../../../tdlib/TdClient.ts";
import { ChatViewModel } from "../../model/ChatViewModel.ts";
import { ChatViewState } from "./ChatViewState.ts";
import { sessionPlaces } from "./sessionPlaces.ts";

/** The models of one open conversation. */
export function openChatScreen(
  { chatId, title, messageId, seedMessage }: Pages["chat"]["input"],
  openAtLatest: boolean,
) {
  const slot = TdClient.shared.activeSlot;
  const leftAt = messageId === undefined && !openAtLatest ? sessionPlaces.get(slot, chatId) : undefined;
  const model = new ChatViewModel({
    chatId,
    title,
    seedMessage,
    openAtLatest,
    initialMessageId: messageId ?? leftAt?.messageId,
  });
  const state = new ChatViewState(model, { initialMessageId: messageId, leftAt, openAtLatest });
  return {
    model,
    state,
    start: () => model.onAppear(),
    /** Called while the views are still there. */
    end(): void {
      if (messageId === undefined && state.isPlaced) sessionPlaces.set(slot, chatId, state.leftAt);
      state.dispose();
      model.onDisappear();
      model.dispose();
    },
  };
}
