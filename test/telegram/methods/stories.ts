import type { Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { activeStories, type ServerStory, tlPeerStories, tlStory } from "../world/ServerStory.ts";
import { now } from "../world/time.ts";
import type { Methods } from "./Methods.ts";

const stealth_mode = { _: "storiesStealthMode" } as const;

/** What people show to others for a day. */
export const stories: Methods = {
  "stories.getAllStories": (account, { hidden }) => {
    const posters = hidden ? [] : account.allChats.filter((chat) => activeStories(chat).length > 0);
    return {
      _: "stories.allStories",
      count: posters.length,
      state: "all",
      peer_stories: posters.map(tlPeerStories),
      stealth_mode,
    };
  },
  "stories.getPeerStories": (account, { peer }) => ({
    _: "stories.peerStories",
    stories: tlPeerStories(account.chatOf(peer)),
  }),
  "stories.getStoriesByID": (account, { peer, id }) => {
    const found = activeStories(account.chatOf(peer)).filter((story) => id.includes(story.id));
    return { _: "stories.stories", count: found.length, stories: found.map(tlStory) };
  },
  "stories.getPinnedStories": () => ({ _: "stories.stories", count: 0 }),
  "stories.readStories": (account, { peer, max_id }) => {
    const chat = account.chatOf(peer);
    const read = activeStories(chat).filter(({ id }) => id > chat.readStory && id <= max_id);
    chat.readStory = Math.max(chat.readStory, max_id);
    return read.map(({ id }) => id);
  },
  "stories.incrementStoryViews": () => true,
};

/** Somebody shows something new. */
export function postStory(
  account: TelegramAccount,
  chat: ServerChat,
  media: Written<"MessageMedia">,
  more: Partial<ServerStory> = {},
): ServerStory {
  const id = chat.nextStoryId++;
  const story = { id, date: now(), expires: now() + 86_400, media, ...more };
  chat.stories.push(story);
  noteNewest(account, chat);
  account.tellLoosely({ _: "updateStory", peer: chat.peer, story: tlStory(story) });
  return story;
}

/** They take it back. */
export function removeStory(account: TelegramAccount, chat: ServerChat, { id }: ServerStory): void {
  chat.stories = chat.stories.filter((story) => story.id !== id);
  noteNewest(account, chat);
  account.tellLoosely({ _: "updateStory", peer: chat.peer, story: { _: "storyItemDeleted", id } });
}

function noteNewest(account: TelegramAccount, chat: ServerChat): void {
  const poster = chat.kind === "user" && account.people.get(chat.id);
  if (poster) poster.newestStory = chat.stories.at(-1)?.id;
}
