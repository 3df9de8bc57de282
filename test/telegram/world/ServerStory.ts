import type { Written } from "../scheme/Tl.ts";
import type { ServerChat } from "./ServerChat.ts";
import { now } from "./time.ts";

/** What somebody shows to others for a day. */
export interface ServerStory {
  readonly id: number;
  /** Seconds since 1970. */
  readonly date: number;
  readonly expires: number;
  readonly caption?: string;
  readonly media: Written<"MessageMedia">;
}

export const tlStory = ({ id, date, expires, caption, media }: ServerStory): Written<"StoryItem"> => ({
  _: "storyItem",
  id,
  date,
  expire_date: expires,
  contacts: true,
  caption,
  media,
});

/** The list of a chat's stories names all, and shows none. */
const tlStoryName = ({ id, date, expires }: ServerStory): Written<"StoryItem"> => ({
  _: "storyItemSkipped",
  id,
  date,
  expire_date: expires,
});

/** What there is to see, the oldest first. */
export const activeStories = ({ stories }: ServerChat): readonly ServerStory[] =>
  stories.filter(({ expires }) => expires > now());

export const tlPeerStories = (chat: ServerChat): Written<"PeerStories"> => ({
  _: "peerStories",
  peer: chat.peer,
  max_read_id: chat.readStory || undefined,
  stories: activeStories(chat).map(tlStoryName),
});
