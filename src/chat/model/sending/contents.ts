import type { InputMessageContent$Input } from "../../../../protocol/generated/td.ts";
import type { MessageMusic } from "../../../records/MessageMedia.ts";
import type { OutgoingSticker } from "../records/OutgoingSticker.ts";
import type { PreparedMedia } from "../records/PreparedMedia.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";

export type MessageContentInput = InputMessageContent$Input;

const localFile = (path: string) => ({ "@type": "inputFileLocal", path }) as const;

export function formatted({ text, entities }: ComposedText) {
  return { "@type": "formattedText", text, ...(entities.length > 0 && { entities }) } as const;
}

const plain = (text: string) => ({ "@type": "formattedText", text }) as const;

/** What TDLib takes for each kind of message. */
export const contents = {
  text: (text: ComposedText): MessageContentInput => ({ "@type": "inputMessageText", text: formatted(text) }),

  dice: (emoji: string): MessageContentInput => ({ "@type": "inputMessageDice", emoji }),

  sticker: ({ fileId, remoteId, width, height, emoji }: OutgoingSticker): MessageContentInput => ({
    "@type": "inputMessageSticker",
    sticker: remoteId ? { "@type": "inputFileRemote", id: remoteId } : { "@type": "inputFileId", id: fileId },
    width,
    height,
    emoji,
  }),

  voice: (path: string, duration: number, waveform?: string): MessageContentInput => ({
    "@type": "inputMessageVoiceNote",
    voice_note: localFile(path),
    duration,
    waveform,
  }),

  audio: (path: string): MessageContentInput => ({
    "@type": "inputMessageAudio",
    audio: { "@type": "inputAudio", audio: localFile(path), duration: 0, title: "", performer: "" },
  }),

  /** Music that Telegram has already. */
  knownAudio: ({ file, duration, title, performer = "" }: MessageMusic): MessageContentInput => ({
    "@type": "inputMessageAudio",
    audio: {
      "@type": "inputAudio",
      audio: { "@type": "inputFileId", id: file?.id ?? 0 },
      duration,
      title,
      performer,
    },
  }),

  forwarded: (from_chat_id: number, message_id: number): MessageContentInput => ({
    "@type": "inputMessageForwarded",
    from_chat_id,
    message_id,
  }),

  location: (latitude: number, longitude: number): MessageContentInput => ({
    "@type": "inputMessageLocation",
    location: { "@type": "location", latitude, longitude, horizontal_accuracy: 0 },
  }),

  poll: (question: string, options: readonly string[], is_anonymous: boolean): MessageContentInput => ({
    "@type": "inputMessagePoll",
    is_anonymous,
    question: plain(question),
    options: options.map((text) => ({ "@type": "inputPollOption", text: plain(text) })),
    allows_multiple_answers: false,
    // Who tapped the wrong answer can take it back.
    allows_revoting: true,
    type: { "@type": "inputPollTypeRegular" },
  }),

  checklist: (title: string, tasks: readonly string[]): MessageContentInput => ({
    "@type": "inputMessageChecklist",
    checklist: {
      "@type": "inputChecklist",
      title: plain(title),
      tasks: tasks.map((text, index) => ({
        "@type": "inputChecklistTask",
        id: index + 1,
        text: plain(text),
      })),
      others_can_add_tasks: false,
      others_can_mark_tasks_as_done: true,
    },
  }),

  media(media: PreparedMedia, text: ComposedText | undefined): MessageContentInput {
    const { kind, path, width, height, duration, isPlainFile } = media;
    const caption = text && { caption: formatted(text) };
    const file = localFile(path);
    const size = width && height ? { width, height } : undefined;
    const thumbnail = media.thumbnail && {
      thumbnail: {
        "@type": "inputThumbnail",
        thumbnail: localFile(media.thumbnail.path),
        width: media.thumbnail.width,
        height: media.thumbnail.height,
      } as const,
    };
    const facts = { ...size, ...(duration && { duration }), ...thumbnail };
    switch (kind) {
      case "photo": {
        const photo = { "@type": "inputPhoto", photo: file, ...size } as const;
        return { "@type": "inputMessagePhoto", photo, ...caption };
      }
      case "video": {
        const video = { "@type": "inputVideo", video: file, supports_streaming: true, ...facts } as const;
        return { "@type": "inputMessageVideo", video, ...caption };
      }
      case "animation": {
        const animation = { "@type": "inputAnimation", animation: file, ...facts } as const;
        return { "@type": "inputMessageAnimation", animation, ...caption };
      }
      case "document": {
        const plain = isPlainFile && { disable_content_type_detection: true };
        const document = { "@type": "inputDocument", document: file, ...plain } as const;
        return { "@type": "inputMessageDocument", document, ...caption };
      }
    }
  },
};
