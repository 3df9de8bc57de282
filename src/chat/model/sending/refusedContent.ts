import type { MessageContent } from "../../../../protocol/generated/td.ts";
import type { TdFileCenter } from "../../../tdlib/files/TdFileCenter.ts";
import type { MessageContentInput } from "./contents.ts";
import { expectedContent } from "./expectedContent.ts";

/** What was refused, as far as it can be shown without TDLib: its kind, its caption, its picture or name. */
export function refusedContent(content: MessageContentInput, files: TdFileCenter): MessageContent {
  const caption = "caption" in content ? content.caption : undefined;
  const file = (input: unknown) => {
    const [path] = localPaths(input);
    return path && { id: files.addOwn(path) };
  };
  const known = (): object => {
    switch (content["@type"]) {
      case "inputMessagePhoto": {
        const { width = 0, height = 0 } = content.photo ?? {};
        return { photo: { sizes: [{ photo: file(content.photo), width, height }] } };
      }
      case "inputMessageVideo": {
        const { video, thumbnail, ...facts } = content.video ?? {};
        const picture = thumbnail && { ...thumbnail, file: file(thumbnail) };
        return { video: { ...facts, video: file(video), thumbnail: picture } };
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
        const { animation, ...facts } = content.animation ?? {};
        return { animation: { ...facts, animation: file(animation) } };
      }
      case "inputMessageAudio": {
        const { audio, ...facts } = content.audio ?? {};
        const [path = ""] = localPaths(audio);
        return { audio: { ...facts, file_name: path.split("/").at(-1), audio: file(audio) } };
      }
      case "inputMessageLocation":
        return { location: content.location };
      default:
        return {};
    }
  };
  return expectedContent(content["@type"].replace("inputM", "m"), { caption, ...known() });
}

/** The files of this machine that something would have sent. */
export function localPaths(value: unknown): readonly string[] {
  if (typeof value !== "object" || value === null) return [];
  if ("@type" in value && value["@type"] === "inputFileLocal" && "path" in value) return [String(value.path)];
  return Object.values(value).flatMap(localPaths);
}
