import type { ChatMessage } from "../../records/ChatMessage.ts";
import { hasCaption } from "../bubbles/hasCaption.ts";
import { postPicturesLayout } from "./PostPictures.tsx";
import { postWidth } from "./postWidth.ts";

const mostLines = 8;

/** About how high a post is, until it was drawn. */
export function estimatePostHeight(messages: readonly ChatMessage[], rowWidth: number): number {
  const width = postWidth(rowWidth);
  const pictures = messages.filter(({ image }) => image !== undefined);
  const linesOf = ({ text }: ChatMessage) => Math.min(mostLines, Math.ceil(text.length / (width / 7.5)));
  const lines = messages.filter(hasCaption).reduce((sum, message) => sum + linesOf(message), 0);
  const picturesHeight = pictures.length > 0 ? postPicturesLayout(pictures, width).height + 8 : 0;
  return 130 + lines * 20 + picturesHeight;
}
