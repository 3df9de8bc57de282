import { createContext, useContext } from "react";
import type { ChatViewModel } from "../model/ChatViewModel.ts";
import type { ChatViewState } from "./state/ChatViewState.ts";

/** What every part of one open conversation works with. */
export interface ChatScreen {
  readonly model: ChatViewModel;
  readonly state: ChatViewState;
  /** Leaves the conversation, as its back button does. */
  readonly close: () => void;
}

export const ChatScreenContext = createContext<ChatScreen | null>(null);

export function useChatScreen(): ChatScreen {
  const screen = useContext(ChatScreenContext);
  if (!screen) throw new Error("Only parts of a conversation's screen can use this");
  return screen;
}
