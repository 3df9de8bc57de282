import { useEffect, useState } from "react";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { BubbleInteractions } from "../BubbleInteractions.ts";
import { BubbleGestures } from "./BubbleGestures.ts";

/** Swipe to reply and the ways to the action menu, for the element that takes `gestures`. */
export function useBubbleGestures(messages: readonly ChatMessage[], interactions: BubbleInteractions) {
  const [isSwiping, setSwiping] = useState(false);
  const [model] = useState(() => new BubbleGestures(setSwiping));
  useEffect(() => {
    model.messages = messages;
    model.interactions = interactions;
  });
  useEffect(() => () => model.dispose(), [model]);
  return { gestures: model.handlers, isSwiping };
}
