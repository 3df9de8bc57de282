import type { Account } from "../../../models/Account.ts";
import type { AppModels } from "../../../models/AppModels.ts";
import { layoutChange } from "../../../navigation/layoutChange.ts";
import type { Pages } from "../../../navigation/Pages.ts";
import { perAccount } from "../../../tdlib/perAccount.ts";
import type { ChatModelServices } from "../../model/ChatModelServices.ts";
import { ChatViewModel } from "../../model/ChatViewModel.ts";
import { conversationKey } from "../../model/conversationKey.ts";
import type { MessageAnchor } from "./ChatAnchors.ts";
import { ChatViewState } from "./ChatViewState.ts";

type ScreenServices = ChatModelServices & Pick<AppModels, "ads">;
export type OpenedChat = ReturnType<typeof create>;

/** On their way from one layout of the window to another. */
const moving = perAccount((_: Account) => new Map<string, OpenedChat>());
/** A conversation that isn't shown again by then was closed. */
const longestMove = 1000;

/** The models of one open conversation. */
export function openChatScreen(
  input: Pages["chat"]["input"],
  openAtLatest: boolean,
  account: Account,
  services: ScreenServices,
): OpenedChat {
  const key = `${conversationKey(input.chatId, input.topicId)} ${input.messageId}`;
  const movingHere = moving(account);
  const moved = movingHere.get(key);
  movingHere.delete(key);
  if (moved) return moved;
  const opened = create(input, openAtLatest, account, services, () => {
    movingHere.set(key, opened);
    const closeUnlessShown = () => {
      if (movingHere.get(key) !== opened) return;
      // The new layout may not show the chat at all, and files chosen for it still wait for the user.
      if (opened.model.isOccupied) {
        setTimeout(closeUnlessShown, longestMove);
        return;
      }
      movingHere.delete(key);
      opened.close();
    };
    setTimeout(closeUnlessShown, longestMove);
  });
  return opened;
}

export function isWriting(): boolean {
  return (document.activeElement as HTMLElement | null)?.isContentEditable ?? false;
}

function create(
  { chatId, topicId, title, messageId, seedMessage, startParameter }: Pages["chat"]["input"],
  openAtLatest: boolean,
  account: Account,
  services: ScreenServices,
  move: () => void,
) {
  const { chatAnchors } = account;
  const leftAt = messageId === undefined && !openAtLatest ? chatAnchors.get(chatId, topicId) : undefined;
  const model = new ChatViewModel({
    account,
    services,
    chatId,
    topicId,
    title,
    seedMessage,
    startParameter,
    openAtLatest,
    initialMessageId: messageId ?? leftAt?.messageId,
  });
  // Not only at the end: the same chat may open elsewhere in the layout before this screen closes.
  const onAnchor =
    messageId === undefined
      ? (anchor: MessageAnchor | undefined) => chatAnchors.set(chatId, topicId, anchor)
      : undefined;
  const { ads } = services;
  const options = { initialMessageId: messageId, leftAt, openAtLatest, onAnchor, ads };
  const state = new ChatViewState(model, options);
  return {
    model,
    state,
    isStarted: false,
    /** Resolves before the next picture, once the chat has asked for what it needs first. */
    async start(): Promise<void> {
      this.isStarted = true;
      model.onAppear();
      // It waits as long to see whether it is only passed by.
      await Promise.resolve();
    },
    /** The user was writing when the conversation was last taken from the screen. */
    wasWriting: false,
    /** It is no longer on screen. */
    end(): void {
      this.wasWriting = isWriting();
      if (layoutChange.isRunning) move();
      else this.close();
    },
    close(): void {
      state.dispose();
      model.onDisappear();
      model.dispose();
    },
  };
}
