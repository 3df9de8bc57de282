import { useEffect, useState } from "react";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { BubbleInteractions } from "../BubbleInteractions.ts";
import { BubbleGestures } from "./BubbleGestures.ts";

/** Swipe to reply and the ways to the action menu, for the element that takes `gestures`. */
export function useBubbleGestures(
  message: ChatMessage,
  interactions: BubbleInteractions,
  menuMessage = message,
  parts?: readonly ChatMessage[],
) {
  const [isSwiping, setSwiping] = useState(false);
  const [model] = useState(() => new BubbleGestures(setSwiping));
  useEffect(() => {
    model.message = message;
    model.menuMessage = menuMessage;
    model.parts = parts;
    model.interactions = interactions;
  });
  useEffect(() => () => model.dispose(), [model]);
  return { gestures: model.handlers, isSwiping };
}
