import type { ContentProps } from "./ContentProps.ts";
import { TextBubble } from "./TextBubble.tsx";

/** A message that is a text, or is told by one. */
export function TextContent(props: ContentProps) {
  return <TextBubble {...props} hasOrigin />;
}
