/*
 * Turns the content of a message TDLib already holds back into input that can be sent. The
 * content's type picks the branch. Media branches get their files from inputFile, which throws
 * when a file can be had neither here nor by a remote id, and their caption and spoiler from look.
 * Texts and captions both pass through words, so their formatting is rebuilt in the same way.
 * Simpler kinds go to the builders in contents. Nothing is sent here: the caller gets a new object
 * or an exception.
 */
import type {
  file,
  formattedText,
  InputFile$Input,
  MessageContent,
} from "../../../../protocol/generated/td.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { ExplainedError } from "../../../l10n/ExplainedError.ts";
import { TDParse } from "../../../records/TDParse.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import { composedText } from "../sending/composedText.ts";
import { contents, formatted, type MessageContentInput } from "../sending/contents.ts";

/** What sends the content of a failed message once more. Fails when its file is gone. */
export function contentAnew(content: MessageContent): MessageContentInput {
  switch (content["@type"]) {
    case "messageText":
      return { "@type": "inputMessageText", text: words(content.text) };
    case "messageAnimatedEmoji":
      return contents.text({ text: content.emoji, entities: [] });
    case "messagePhoto": {
      // Sizes of types "s", "i", "x" give the "i" one; "s", "x" give "x", the last.
      const { sizes } = content.photo;
      // Once it was uploaded, Telegram's own versions stand beside the one that was sent.
      const { photo, width, height } = sizes.find(({ type }) => type === "i") ?? sizes.at(-1) ?? {};
      // Without any size, photo is undefined here, and inputFile throws before a picture without a
      // file can be built.
      const picture = { "@type": "inputPhoto", photo: inputFile(photo), width, height } as const;
      return { "@type": "inputMessagePhoto", photo: picture, ...look(content) };
    }
    case "messageVideo": {
      const { video, thumbnail, duration, width, height, supports_streaming } = content.video;
      // Without a thumbnail, or with an empty path, this is falsy, and spreading it into the facts
      // below adds no key.
      const picture = thumbnail?.file.local.path && {
        thumbnail: {
          "@type": "inputThumbnail",
          thumbnail: inputFile(thumbnail.file),
          width: thumbnail.width,
          height: thumbnail.height,
        } as const,
      };
      const facts = { duration, width, height, supports_streaming, ...picture };
      const film = { "@type": "inputVideo", video: inputFile(video), ...facts } as const;
      return { "@type": "inputMessageVideo", video: film, ...look(content) };
    }
    case "messageAnimation": {
      const { animation, duration, width, height } = content.animation;
      const film = {
        "@type": "inputAnimation",
        animation: inputFile(animation),
        duration,
        width,
        height,
      } as const;
      return { "@type": "inputMessageAnimation", animation: film, ...look(content) };
    }
    case "messageDocument": {
      const document = inputFile(content.document.document);
      // Without this flag TDLib may detect the file's type and send it as another kind of media
      // than the document it was.
      const plain = { "@type": "inputDocument", document, disable_content_type_detection: true } as const;
      return { "@type": "inputMessageDocument", document: plain, ...look(content) };
    }
    case "messageAudio": {
      const { audio, duration, title, performer } = content.audio;
      const music = { "@type": "inputAudio", audio: inputFile(audio), duration, title, performer } as const;
      return { "@type": "inputMessageAudio", audio: music, ...look(content) };
    }
    case "messageVoiceNote": {
      const { voice, duration, waveform } = content.voice_note;
      return {
        "@type": "inputMessageVoiceNote",
        voice_note: inputFile(voice),
        duration,
        waveform,
        ...look(content),
      };
    }
    case "messageSticker": {
      const { sticker, width, height, emoji } = content.sticker;
      // The file's number holds for this run only, the remote id beyond it, so both are handed on.
      return contents.sticker({ fileId: sticker.id, remoteId: sticker.remote.id, width, height, emoji });
    }
    case "messageDice":
      return contents.dice(content.emoji);
    case "messageLocation":
      return contents.location(content.location.latitude, content.location.longitude);
    case "messagePoll": {
      const { question, options, is_anonymous } = content.poll;
      return contents.poll(
        question.text,
        options.map(({ text }) => text.text),
        is_anonymous,
      );
    }
    case "messageChecklist":
      return contents.checklist(
        content.list.title.text,
        content.list.tasks.map(({ text }) => text.text),
      );
    default:
      // Kinds without a case above, a contact for example, end here instead of going out as
      // something else.
      throw new TdError(400, "Message can't be re-sent");
  }
}

/** Of what isn't on this machine any more, Telegram may have a copy. */
function inputFile(sent: file | undefined): InputFile$Input {
  // A path alone isn't enough, as an unfinished download can have one too. With a path, an
  // incomplete download and a remote id, the result is inputFileRemote; with no file at all, both
  // are undefined and the last line throws.
  const { local, remote } = sent ?? {};
  if (local?.path && local.is_downloading_completed) return { "@type": "inputFileLocal", path: local.path };
  if (remote?.id) return { "@type": "inputFileRemote", id: remote.id };
  throw new ExplainedError(AppStrings.t("failedFileGone"));
}

function words(text: formattedText) {
  return formatted(composedText({ text: text.text, entities: TDParse.textEntities(text) }));
}

function look(content: { readonly caption: formattedText; readonly has_spoiler?: boolean }) {
  const { caption, has_spoiler } = content;
  // An empty caption or a missing spoiler leaves its key out: caption text "" with has_spoiler
  // true gives just { has_spoiler: true }.
  return { ...(caption.text && { caption: words(caption) }), ...(has_spoiler && { has_spoiler }) };
}
