import type { inputThumbnail$Input, MessageContent } from "../../../../protocol/generated/td.ts";
import type { TdFileCenter } from "../../../tdlib/files/TdFileCenter.ts";
import type { MessageContentInput } from "./contents.ts";
import { expectedContent } from "./expectedContent.ts";

/**
 * What is to be sent, as far as it can be shown without TDLib: its kind, its words, its picture or name. Undefined for
 * what only TDLib knows.
 */
export function localContent(content: MessageContentInput, files: TdFileCenter): MessageContent | undefined {
  const caption = "caption" in content ? content.caption : undefined;
  const file = (input: unknown) => {
    const [path] = localPaths(input);
    return path ? { id: files.addOwn(path) } : undefined;
  };
  const pictureOf = (thumbnail: inputThumbnail$Input | undefined) =>
    thumbnail && { ...thumbnail, file: file(thumbnail) };
  const known = (): object | undefined => {
    switch (content["@type"]) {
      case "inputMessageText":
        return { text: content.text };
      case "inputMessageDice":
        return { emoji: content.emoji };
      case "inputMessagePhoto": {
        const { width = 0, height = 0 } = content.photo ?? {};
        return { photo: { sizes: [{ photo: file(content.photo), width, height }] } };
      }
      case "inputMessageVideo": {
        const { video, thumbnail, ...facts } = content.video ?? {};
        return { video: { ...facts, video: file(video), thumbnail: pictureOf(thumbnail) } };
      }
      case "inputMessageDocument": {
        const [path = ""] = localPaths(content.document);
        return { document: { file_name: path.split("/").at(-1), document: file(content.document) } };
      }
      case "inputMessageVoiceNote": {
        const { duration = 0, waveform, voice_note } = content;
        return { voice_note: { duration, waveform, voice: file(voice_note) } };
      }
      case "inputMessageAnimation": {
        const { animation, thumbnail, ...facts } = content.animation ?? {};
        return { animation: { ...facts, animation: file(animation), thumbnail: pictureOf(thumbnail) } };
      }
      case "inputMessageAudio": {
        const { audio, ...facts } = content.audio ?? {};
        const [path] = localPaths(audio);
        return path === undefined
          ? undefined
          : { audio: { ...facts, file_name: path.split("/").at(-1), audio: file(audio) } };
      }
      case "inputMessagePoll": {
        const { question, options, is_anonymous } = content;
        const vote_restriction_reason = { "@type": "pollVoteRestrictionReasonYetUnsent" };
        return { poll: { question, options, is_anonymous, vote_restriction_reason } };
      }
      case "inputMessageChecklist":
        return { list: content.checklist };
      case "inputMessageLocation":
        return { location: content.location };
      default:
        return undefined;
    }
  };
  const facts = known();
  return facts && expectedContent(shownKind(content), { caption, ...facts });
}

/** The kind of message that the content becomes. */
export function shownKind(content: MessageContentInput): string {
  return content["@type"].replace("inputM", "m");
}

/** The files of this machine that something would send. */
export function localPaths(value: unknown): readonly string[] {
  if (typeof value !== "object" || value === null) return [];
  if ("@type" in value && value["@type"] === "inputFileLocal" && "path" in value) return [String(value.path)];
  return Object.values(value).flatMap(localPaths);
}
