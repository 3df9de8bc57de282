import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { BubbleInteractions } from "./BubbleInteractions.ts";

/** What each view inside a bubble's row gets. */
export interface ContentProps {
  readonly message: ChatMessage;
  /** Drawn as the user's own: on the right, white on the brand colour. Posts of a channel never are. */
  readonly isOutgoing: boolean;
  /** The other side has read it. */
  readonly isRead: boolean;
  readonly interactions: BubbleInteractions;
}
