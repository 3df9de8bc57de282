import type { Pages } from "../../../navigation/Pages.ts";
import { TdClient } from "../../../tdlib/TdClient.ts";
import { ChatViewModel } from "../../model/ChatViewModel.ts";
import { ChatViewState } from "./ChatViewState.ts";
import { type SessionPlace, sessionPlaces } from "./sessionPlaces.ts";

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
  // Not only at the end: the same chat may open elsewhere in the layout before this screen closes.
  const onPlace =
    messageId === undefined
      ? (place: SessionPlace | undefined) => sessionPlaces.set(slot, chatId, place)
      : undefined;
  const state = new ChatViewState(model, { initialMessageId: messageId, leftAt, openAtLatest, onPlace });
  return {
    model,
    state,
    start: () => model.onAppear(),
    end(): void {
      state.dispose();
      model.onDisappear();
      model.dispose();
    },
  };
}
