import type { Chat } from "../../simulator/state/Chat.ts";
import { ownMessages } from "./ownMessages.ts";
import { textIn } from "./Words.ts";

/** What the user said in a chat since the test began, the oldest first. */
export const ownTexts = (chat: Chat): readonly string[] => ownMessages(chat).map(textIn).reverse();
