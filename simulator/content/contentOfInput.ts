/*
 * Turns what a client asks to send into the content that the message will hold, and refuses what
 * it can't take with an error of code 400. The caption is checked first, then the branch for the
 * kind of input resolves its files and fills in the rest. Files come from the world's store, by
 * id, by remote id or from a path on disk. Plain texts share their rule with the messages that the
 * world writes itself. A separate function tells which file of a finished content has to be
 * uploaded before sending.
 */
import type * as td from "../../protocol/generated/td.ts";
import { asStored } from "../core/asStored.ts";
import { make } from "../core/make.ts";
import { type Received, refuse } from "../core/requests.ts";
import type { World } from "../state/World.ts";
import { checkText } from "../text/checkText.ts";
import { textContent } from "./contentOf.ts";
import { withVotes } from "./polls.ts";

type Input = Received<td.InputMessageContent$Input>;
type InputFile = Received<td.InputFile$Input>;

/**
 * Callers pass on optional fields unchecked, so a photo or video without its file is refused here.
 * Because the function is async, a refusal reaches them as a rejected promise.
 */
export async function fileOfInput(world: World, input: InputFile | undefined): Promise<td.file> {
  if (!input) return refuse(400, "File must be non-empty");
  if (input["@type"] === "inputFileId") return world.files.get(input.id);
  if (input["@type"] === "inputFileRemote") {
    // Only a remote id is checked for being unknown at this place.
    return world.files.byRemoteId(input.id) ?? refuse(400, "Wrong remote file identifier specified");
  }
  if (input["@type"] === "inputFileGenerated") return refuse(400, "Generated files are not simulated");
  // After the three kinds above only a local path is left, which the compiler confirms by allowing
  // input.path.
  return world.files.ofDisk(input.path);
}

type ThumbnailInput = { readonly thumbnail?: InputFile; readonly width: number; readonly height: number };

/**
 * A thumbnail is optional: without one the content simply has none. If one is given, its file is
 * resolved like any other, so a bad one refuses the whole message.
 */
async function thumbnailOf(
  world: World,
  input: ThumbnailInput | undefined,
): Promise<td.thumbnail | undefined> {
  if (!input?.thumbnail) return undefined;
  return {
    "@type": "thumbnail",
    format: { "@type": "thumbnailFormatJpeg" },
    width: input.width,
    height: input.height,
    file: await fileOfInput(world, input.thumbnail),
  };
}

/**
 * Splits at both kinds of slashes, so paths of Windows work as well. An empty path gives an empty
 * name.
 */
const nameOf = (file: td.file) => file.local.path.split(/[\\/]/).at(-1) ?? "";

const mimeTypes: Readonly<Record<string, string>> = {
  jpg: "image/jpeg",
  jpeg: "image/jpeg",
  png: "image/png",
  gif: "image/gif",
  webp: "image/webp",
  mp4: "video/mp4",
  mp3: "audio/mpeg",
  ogg: "audio/ogg",
  m4a: "audio/mp4",
  pdf: "application/pdf",
  txt: "text/plain",
};
/**
 * Goes by the ending alone, whatever its case: "Trip.JPG" is image/jpeg. An ending that isn't in
 * the table, or a name without one such as "README", gives the general binary type.
 */
const mimeTypeOf = (name: string) =>
  mimeTypes[name.split(".").at(-1)?.toLowerCase() ?? ""] ?? "application/octet-stream";

const nameAndType = (file: td.file) => ({
  file_name: nameOf(file),
  mime_type: mimeTypeOf(nameOf(file)),
});

/** The file that a message must upload before it can be sent. */
export function fileOfContent(content: td.MessageContent): td.file | undefined {
  // For a photo the last entry in its sizes counts; a photo without sizes has nothing to upload.
  // Kinds that fall to the default, stickers among them, are sent without waiting for a file.
  switch (content["@type"]) {
    case "messagePhoto":
      return content.photo.sizes.at(-1)?.photo;
    case "messageVideo":
      return content.video.video;
    case "messageDocument":
      return content.document.document;
    case "messageAudio":
      return content.audio.audio;
    case "messageAnimation":
      return content.animation.animation;
    case "messageVoiceNote":
      return content.voice_note.voice;
    default:
      return undefined;
  }
}

/** What a message that the user sends will hold. */
export async function contentOfInput(world: World, input: Input | undefined): Promise<td.MessageContent> {
  if (!input) return refuse(400, "Can't send message without content");
  // Runs before any file is resolved, so a bad caption is refused first. Kinds without a caption
  // pass undefined, so the variable has a value in every branch.
  const caption = "caption" in input ? checkText(input.caption, true) : checkText(undefined, true);
  switch (input["@type"]) {
    case "inputMessageText": {
      const content = textContent(world, checkText(input.text));
      // A single emoji may have become an animated one, which has no place for a preview or its
      // options.
      if (content["@type"] !== "messageText" || !input.link_preview_options) return content;
      const { is_disabled } = input.link_preview_options;
      // Disabling takes the preview away but still stores the options, so the message keeps what
      // was chosen.
      return {
        ...content,
        link_preview: is_disabled ? undefined : content.link_preview,
        link_preview_options: asStored<td.linkPreviewOptions>(input.link_preview_options),
      };
    }
    case "inputMessagePhoto": {
      const photo = await fileOfInput(world, input.photo?.photo);
      // Missing sizes become 0 instead of refusing the message; only the file is required.
      const { width = 0, height = 0 } = input.photo ?? {};
      // The photo gets a single size, which is therefore also the one that fileOfContent finds for
      // the upload.
      return make<td.messagePhoto>({
        "@type": "messagePhoto",
        photo: make<td.photo>({
          "@type": "photo",
          sizes: [make<td.photoSize>({ "@type": "photoSize", type: "i", photo, width, height })],
        }),
        caption,
        show_caption_above_media: input.show_caption_above_media,
        has_spoiler: input.has_spoiler,
      });
    }
    case "inputMessageVideo": {
      const file = await fileOfInput(world, input.video?.video);
      // These values are taken as the client states them; nothing here measures the file. The type
      // is always video/mp4, whatever the ending of its name.
      const { duration = 0, width = 0, height = 0, supports_streaming = false } = input.video ?? {};
      return make<td.messageVideo>({
        "@type": "messageVideo",
        video: make<td.video>({
          "@type": "video",
          duration,
          width,
          height,
          supports_streaming,
          file_name: nameOf(file),
          mime_type: "video/mp4",
          thumbnail: await thumbnailOf(world, input.video?.thumbnail),
          video: file,
        }),
        caption,
        show_caption_above_media: input.show_caption_above_media,
        has_spoiler: input.has_spoiler,
      });
    }
    case "inputMessageAnimation": {
      const file = await fileOfInput(world, input.animation?.animation);
      const { duration = 0, width = 0, height = 0 } = input.animation ?? {};
      // A saved animation is found by comparing file objects, not ids, so it depends on the store
      // handing out the same object for the same file. When one is found, its own length and size
      // win over those in the input.
      return make<td.messageAnimation>({
        "@type": "messageAnimation",
        animation:
          world.stickers.savedAnimations.find(({ animation }) => animation === file) ??
          make<td.animation>({
            "@type": "animation",
            duration,
            width,
            height,
            ...nameAndType(file),
            animation: file,
          }),
        caption,
        has_spoiler: input.has_spoiler,
      });
    }
    case "inputMessageDocument": {
      const file = await fileOfInput(world, input.document?.document);
      // Name and type both come from the local path: "/tmp/plan.pdf" gives "plan.pdf" and
      // application/pdf.
      return {
        "@type": "messageDocument",
        document: make<td.document>({
          "@type": "document",
          ...nameAndType(file),
          thumbnail: await thumbnailOf(world, input.document?.thumbnail),
          document: file,
        }),
        caption,
      };
    }
    case "inputMessageAudio": {
      const file = await fileOfInput(world, input.audio?.audio);
      // Title and performer are whatever the client sends. Nothing is read from the file, so they
      // stay empty if left out.
      const { duration = 0, title = "", performer = "" } = input.audio ?? {};
      return {
        "@type": "messageAudio",
        audio: make<td.audio>({
          "@type": "audio",
          duration,
          title,
          performer,
          ...nameAndType(file),
          audio: file,
        }),
        caption,
      };
    }
    case "inputMessageVoiceNote":
      // Here the input's voice_note is the file itself, not an object around it as with the other
      // media.
      return make<td.messageVoiceNote>({
        "@type": "messageVoiceNote",
        voice_note: make<td.voiceNote>({
          "@type": "voiceNote",
          duration: input.duration,
          waveform: input.waveform,
          mime_type: "audio/ogg",
          voice: await fileOfInput(world, input.voice_note),
        }),
        caption,
      });
    case "inputMessageSticker": {
      const file = await fileOfInput(world, input.sticker);
      // A sticker that the world knows is used with all its data, and the input's size and emoji
      // are ignored. Its use is recorded already here, before the message is sent. An unknown file
      // becomes a regular WebP sticker made from the input.
      const known = world.stickers.byFile(file.id);
      if (known) world.useSticker(known.id);
      const sticker =
        known ??
        make<td.sticker>({
          "@type": "sticker",
          width: input.width,
          height: input.height,
          emoji: input.emoji,
          format: { "@type": "stickerFormatWebp" },
          full_type: { "@type": "stickerFullTypeRegular" },
          sticker: file,
        });
      return { "@type": "messageSticker", sticker, is_premium: false };
    }
    case "inputMessageLocation":
      if (!input.location) return refuse(400, "Invalid location specified");
      return { "@type": "messageLocation", location: asStored<td.location>(input.location) };
    case "inputMessageDice":
      // No value is set here, unlike the dice in contentOf, whose value comes from the seed.
      return make<td.messageDice>({ "@type": "messageDice", emoji: input.emoji || "🎲" });
    case "inputMessagePoll":
      return pollOfInput(input);
    case "inputMessageChecklist": {
      const { checklist } = input;
      // A missing checklist counts as one without tasks and is refused by the next check.
      const tasks = checklist?.tasks ?? [];
      // Nothing returns after the checks, so they rely on refuse throwing; otherwise a list of 31
      // tasks would go through.
      if (tasks.length < 1) refuse(400, "Checklist must have at least 1 task");
      if (tasks.length > 30) refuse(400, "Checklist must have at most 30 tasks");
      checkLength(checklist?.title, 255, "Checklist title");
      for (const { text } of tasks) checkLength(text, 100, "Checklist task text");
      return {
        "@type": "messageChecklist",
        list: make<td.checklist>({
          "@type": "checklist",
          title: checkText(checklist?.title),
          tasks: tasks.map(({ id, text }) =>
            make<td.checklistTask>({ "@type": "checklistTask", id, text: checkText(text) }),
          ),
          others_can_add_tasks: checklist?.others_can_add_tasks,
          others_can_mark_tasks_as_done: checklist?.others_can_mark_tasks_as_done,
          can_add_tasks: true,
          can_mark_tasks_as_done: true,
        }),
      };
    }
    default:
      // Names the kind that was asked for, so a client sees which one the simulator lacks.
      return refuse(400, `${input["@type"]} is not simulated`);
  }
}

function checkLength(text: { readonly text: string } | undefined, most: number, what: string): void {
  // Spreading counts code points, not UTF-16 units: a thumbs-up emoji is one, though its length is
  // 2. The limit itself is allowed, so a title of 255 passes and one of 256 doesn't. A missing
  // text counts as 0.
  if ([...(text?.text ?? "")].length > most) refuse(400, `${what} length must not exceed ${most}`);
}

/**
 * Limits are checked before anything is built: 1 to 12 options, up to 255 characters for the
 * question and 100 for an option.
 */
function pollOfInput(input: Extract<Input, { "@type": "inputMessagePoll" }>): td.messagePoll {
  if (input.options.length < 1) refuse(400, "Poll must have at least 1 option");
  if (input.options.length > 12) refuse(400, "Poll can't have more than 12 options");
  checkLength(input.question, 255, "Poll question");
  for (const { text } of input.options) checkLength(text, 100, "Poll options");
  // The id is computed as a BigInt and kept as a string, because a number of this size is beyond
  // what a plain number holds exactly. Options are numbered from "0" in the order given, and
  // option_order starts out as that same order.
  const poll = make<td.poll>({
    "@type": "poll",
    id: String(5_100_000_000_000_000_000n + BigInt(Date.now())),
    question: checkText(input.question),
    options: input.options.map(({ text }, index) =>
      make<td.pollOption>({ "@type": "pollOption", id: String(index), text: checkText(text) }),
    ),
    option_order: input.options.map((_, index) => index),
    is_anonymous: input.is_anonymous,
    allows_multiple_answers: input.allows_multiple_answers,
    allows_revoting: input.allows_revoting,
    open_period: input.open_period,
    close_date: input.close_date,
    is_closed: input.is_closed,
    type: { "@type": "pollTypeRegular" },
  });
  return make<td.messagePoll>({
    "@type": "messagePoll",
    poll: withVotes(poll, [], []),
    description: checkText(input.description, true),
  });
}
