import { Reader } from "../../../base/Reader.ts";
import type { PictureEdits } from "../../../imageEditor/PictureEdits.ts";
import type { MediaSendItem } from "../records/MediaSendResult.ts";
import type { ComposedText, TextEntityInput } from "../records/TextEntityInput.ts";
import type { FormContents, ListContent, MediaContent, VoiceContent } from "./FormContents.ts";

const { text, number, flag, optional, list, fields, oneOf, object } = Reader;

const entities = list(object as Reader<TextEntityInput>);
const composedText = fields<ComposedText>({ text, entities });
const entries = fields<ListContent>({ heading: text, entries: list(text) });
const items = list(
  fields<MediaSendItem & { readonly size: number }>({
    path: text,
    size: number,
    kind: oneOf("photo", "video", "animation", "document"),
    editedPath: optional(text),
    width: optional(number),
    height: optional(number),
  }),
);

/** What is stored of each kind of form, by whichever version. */
export const formReaders: { readonly [K in keyof FormContents]: Reader<FormContents[K]> } = {
  message: fields({ text: composedText, earlier: list(text), isTold: optional(flag) }),
  answer: fields({ messageId: number, mentionedId: optional(number) }),
  edit: fields({
    text: composedText,
    topicId: optional(number),
    time: number,
    begun: optional(fields({ text, time: number })),
  }),
  poll: entries,
  checklist: entries,
  media: list(
    fields<MediaContent>({
      id: text,
      items: (value) => {
        const picked = items(value);
        if (picked.length === 0) throw new TypeError("There are no files");
        return picked;
      },
      caption: text,
      sendAsFile: flag,
      quality: oneOf("compressed", "original"),
      isFilm: optional(flag),
      drawing: optional(fields({ index: number, edits: object as unknown as Reader<PictureEdits> })),
    }),
  ),
  voices: list(fields<VoiceContent>({ path: text, duration: number, waveform: text })),
  pictures: list(text),
  comment: fields({
    text,
    entities,
    answered: optional(fields({ id: number, senderId: optional(number) })),
  }),
  post: fields({ text, entities, channelId: optional(number), isSilent: optional(flag) }),
  sendDate: fields({ time: number }),
  point: fields({ latitude: number, longitude: number }),
};
