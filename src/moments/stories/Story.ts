import type { story } from "../../../protocol/generated/td.ts";
import type { MediaAttachment } from "../../records/MessageMedia.ts";
import type { MessageTextEntity } from "../../records/MessageTextEntity.ts";
import { TDParse } from "../../records/TDParse.ts";

/** One story, as it is shown. */
export interface Story {
  readonly chatId: number;
  readonly id: number;
  /** Unix time, seconds. */
  readonly date: number;
  readonly caption: string;
  readonly entities: readonly MessageTextEntity[];
  /** A photo or a video; undefined for what can't be shown here, as what is broadcast live. */
  readonly media: MediaAttachment | undefined;
  readonly canBeReplied: boolean;
  /** Nobody may keep or copy it. */
  readonly isProtected: boolean;
}

export function parseStory(story: story): Story {
  const { poster_chat_id, id, date, caption, content, can_be_replied, can_be_forwarded } = story;
  return {
    chatId: poster_chat_id,
    id,
    date,
    caption: caption.text,
    entities: TDParse.textEntities(caption),
    media: mediaOf(content),
    canBeReplied: can_be_replied,
    isProtected: !can_be_forwarded,
  };
}

function mediaOf(content: story["content"]): MediaAttachment | undefined {
  if (content["@type"] === "storyContentPhoto") return TDParse.photoAttachment(content.photo);
  if (content["@type"] !== "storyContentVideo") return undefined;
  // The other one has a format that browsers rarely play.
  const { video, alternative_video } = content;
  return {
    ...TDParse.videoAttachment(alternative_video ?? video),
    image: TDParse.videoAttachment(video).image,
  };
}
