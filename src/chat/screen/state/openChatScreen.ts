import type { Account } from "../../../models/Account.ts";
import type { Pages } from "../../../navigation/Pages.ts";
import type { ChatModelServices } from "../../model/ChatModelServices.ts";
import { ChatViewModel } from "../../model/ChatViewModel.ts";
import { ChatViewState } from "./ChatViewState.ts";
import type { SessionPlace } from "./SessionPlaces.ts";

/** The models of one open conversation. */
export function openChatScreen(
  { chatId, title, messageId, seedMessage }: Pages["chat"]["input"],
  openAtLatest: boolean,
  account: Account,
  services: ChatModelServices,
) {
  const { places } = account;
  const leftAt = messageId === undefined && !openAtLatest ? places.get(chatId) : undefined;
  const model = new ChatViewModel({
    account,
    services,
    chatId,
    title,
    seedMessage,
    openAtLatest,
    initialMessageId: messageId ?? leftAt?.messageId,
  });
  // Not only at the end: the same chat may open elsewhere in the layout before this screen closes.
  const onPlace =
    messageId === undefined ? (place: SessionPlace | undefined) => places.set(chatId, place) : undefined;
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
