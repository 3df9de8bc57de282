import type { MessageContent } from "../../../../../protocol/generated/td.ts";
import type { Size } from "../../../../base/logicalPixels.ts";
import type { MessageContentInput } from "../../sending/contents.ts";
import { localPaths, shownKind } from "../../sending/localContent.ts";
import { isSameText } from "../isSameText.ts";

/**
 * Whether a message is what came of a content that TDLib was asked to send. TDLib may have moved its file meanwhile:
 * then it is known by what it shows.
 */
export function isSameContent(
  input: MessageContentInput,
  content: MessageContent,
  mayBeMoved = false,
): boolean {
  const isText = input["@type"] === "inputMessageText";
  // A single emoji becomes another kind of message.
  if (isText && content["@type"] === "messageAnimatedEmoji") return isSameText(wordsOf(input), content.emoji);
  if (content["@type"] !== shownKind(input) || !isSameText(wordsOf(input), wordsOf(content))) return false;
  const [path] = localPaths(input);
  if (path === undefined || pathsOf(content).includes(path)) return true;
  if (!mayBeMoved) return false;
  if (input["@type"] === "inputMessageVoiceNote" && content["@type"] === "messageVoiceNote")
    return input.duration === content.voice_note.duration && input.waveform === content.voice_note.waveform;
  if (input["@type"] === "inputMessagePhoto" && content["@type"] === "messagePhoto")
    return sameShape(input.photo, content.photo.sizes.at(-1));
  return sameName(path, content);
}

/** Whether a message may have been forwarded from another; its caption may have been left out. */
export function isCopy(source: MessageContent, content: MessageContent): boolean {
  if (source["@type"] !== content["@type"]) return false;
  const words = wordsOf(content);
  return words === "" || isSameText(wordsOf(source), words);
}

function sameName(path: string, content: MessageContent): boolean {
  const name = path.split("/").at(-1);
  return (
    (content["@type"] === "messageDocument" && content.document.file_name === name) ||
    (content["@type"] === "messageVideo" && content.video.file_name === name) ||
    (content["@type"] === "messageAnimation" && content.animation.file_name === name) ||
    (content["@type"] === "messageAudio" && content.audio.file_name === name)
  );
}

/** Telegram makes large photos smaller. One whose file TDLib can't find any more has no size. */
function sameShape(one: Partial<Size> = {}, other?: Partial<Size>): boolean {
  if (!other) return true;
  const ratio = ({ width = 0, height = 0 }: Partial<Size>) => width / height;
  return Math.abs(ratio(one) / ratio(other) - 1) < 0.01;
}

const wordFields = [
  "text",
  "caption",
  "question",
  "options",
  "title",
  "tasks",
  "emoji",
  "poll",
  "list",
  "checklist",
  "sticker",
];

/** Everything that the user wrote in it, in one order for what is sent and what becomes of it. */
function wordsOf(value: unknown): string {
  if (typeof value === "string") return value;
  if (Array.isArray(value)) return value.map(wordsOf).join();
  if (typeof value !== "object" || value === null) return "";
  return wordFields.map((field) => wordsOf((value as Record<string, unknown>)[field])).join("");
}

function pathsOf(value: unknown): readonly string[] {
  if (typeof value !== "object" || value === null) return [];
  if ("@type" in value && value["@type"] === "localFile" && "path" in value) return [String(value.path)];
  return Object.values(value).flatMap(pathsOf);
}
