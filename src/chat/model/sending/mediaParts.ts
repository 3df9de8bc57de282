import { platform } from "../../../platform/Platform.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { PrepareLocalMedia } from "../ChatModelServices.ts";
import type { OutboxEntry, OutboxPart } from "../outbox/OutboxEntry.ts";
import type { MediaSendItem, MediaSendResult } from "../records/MediaSendResult.ts";
import type { PreparedMedia } from "../records/PreparedMedia.ts";
import type { ComposedText, TextEntityInput } from "../records/TextEntityInput.ts";
import { endOf, isFree, startOf } from "./composedText.ts";
import { contents, formatted, type MessageContentInput } from "./contents.ts";

const albumSize = 10;

/** The messages that picked files become: photos and videos together, then documents; the first has the caption. */
export function partsOf(
  { items, sendAsFile }: Pick<MediaSendResult, "items" | "sendAsFile">,
  caption: ComposedText | undefined,
): readonly (readonly OutboxPart[])[] {
  const parts = items.map((item) => ({
    item,
    content: contents.media(asPicked(item, sendAsFile), undefined),
  }));
  const groups = groupsOf<OutboxPart>(parts, ({ content }) => content["@type"]);
  const first = groups[0]?.[0];
  if (first && caption) first.content = withWords(first.content, caption);
  return groups;
}

/** What goes out together; each animation goes alone. */
export function groupsOf<T>(
  all: readonly T[],
  kindOf: (one: T) => MessageContentInput["@type"],
): (readonly T[])[] {
  const those = (...kinds: MessageContentInput["@type"][]) =>
    all.filter((one) => kinds.includes(kindOf(one)));
  const visual = those("inputMessagePhoto", "inputMessageVideo");
  const documents = those("inputMessageDocument");
  const others = all.filter((one) => !visual.includes(one) && !documents.includes(one));
  return [...slices(visual), ...slices(documents), ...others.map((one) => [one])];
}

function slices<T>(all: readonly T[]): (readonly T[])[] {
  const result: (readonly T[])[] = [];
  for (let start = 0; start < all.length; start += albumSize)
    result.push(all.slice(start, start + albumSize));
  return result;
}

export const isReady = ({ item, recording, replaces }: OutboxPart): boolean =>
  !item && !recording && !replaces;

/** Makes a picked file or a recording ready to be sent. */
export async function makeReady(
  part: OutboxPart,
  { quality = "original", sendAsFile = false }: OutboxEntry,
  prepare: PrepareLocalMedia | undefined,
): Promise<void> {
  const { item, content, recording } = part;
  if (recording && content["@type"] === "inputMessageVoiceNote") {
    const bytes = Uint8Array.from(atob(recording), (letter) => letter.charCodeAt(0));
    const path = await platform().files.takeIn(new Blob([bytes]), `voice_${Date.now()}.ogg`);
    part.content = contents.voice(path, content.duration ?? 0, content.waveform);
    part.recording = undefined;
  }
  if (!item) return;
  const media = (await prepare?.(item, quality, sendAsFile)) ?? asPicked(item, sendAsFile);
  part.content = withWords(contents.media(media, undefined), wordsOf(content));
  part.item = undefined;
}

/** Marks the links, names and the like that TDLib finds in a message's words, where nothing else is marked. */
export async function findEntities(part: OutboxPart, td: TdAccount): Promise<void> {
  const { text, entities } = wordsOf(part.content);
  if (text === "") return;
  const found = await td.execute({ "@type": "getTextEntities", text }).catch(() => undefined);
  const all = [...entities];
  for (const entity of (found?.entities ?? []) as TextEntityInput[])
    if (isFree(startOf(entity), endOf(entity), all)) all.push(entity);
  part.content = withWords(part.content, { text, entities: all });
}

/** The files that the user picked for it, which it may not need any more once it is ready. */
export function pickedPaths({ item }: OutboxPart): readonly string[] {
  return item ? [item.path, item.editedPath ?? item.path] : [];
}

function asPicked({ path, editedPath, ...item }: MediaSendItem, isPlainFile: boolean): PreparedMedia {
  const { kind, width, height } = item;
  return { kind: isPlainFile ? "document" : kind, path: editedPath ?? path, width, height, isPlainFile };
}

/** A text, or the caption of something else. */
export function wordsOf(content: MessageContentInput): ComposedText {
  const words =
    content["@type"] === "inputMessageText"
      ? content.text
      : "caption" in content
        ? content.caption
        : undefined;
  return { text: words?.text ?? "", entities: words?.entities ?? [] };
}

/** The same with these words, if there are any. */
export function withWords(content: MessageContentInput, words: ComposedText): MessageContentInput {
  if (words.text === "") return content;
  const field = content["@type"] === "inputMessageText" ? "text" : "caption";
  return { ...content, [field]: formatted(words) } as MessageContentInput;
}
