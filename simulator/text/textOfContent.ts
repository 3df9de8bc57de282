/*
 * Gathers the searchable words of a message: its text, a poll's question, or a caption with the
 * file name or the song's title and performer. Content without any of these gives an empty string.
 */
import type * as td from "../../protocol/generated/td.ts";

/** What a search looks at. */
export const textOfContent = (content: td.MessageContent): string => {
  if (content["@type"] === "messageText") return content.text.text;
  if (content["@type"] === "messagePoll") return content.poll.question.text;
  const name = content["@type"] === "messageDocument" ? ` ${content.document.file_name}` : "";
  const song =
    content["@type"] === "messageAudio" ? ` ${content.audio.title} ${content.audio.performer}` : "";
  return "caption" in content ? content.caption.text + name + song : "";
};
