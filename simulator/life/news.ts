/*
 * Gives channels their life: new posts appear, and recent ones gain views and reactions. Both
 * exported functions choose a channel through newsOf, which considers just the chats that have a
 * publishes function, and do nothing if there is none.
 */
import type { Account } from "../Account.ts";
import { pick, whole } from "../core/random.ts";
import { react } from "../requests/reactions.ts";
import { arrive } from "../state/arrive.ts";
import type { Chat } from "../state/Chat.ts";
import { fromChat, interaction, reactions } from "../world/message.ts";

/** Channels don't tell who reads them. */
const somebody = 1;
/**
 * Views and likes go to the first eight ids that idsBelow yields; posts beyond them keep their
 * numbers.
 */
const stillRead = 8;

function newsOf(account: Account, seed: number): Chat | undefined {
  const channels = [...account.world.chats.all].filter((chat) => chat.publishes);
  return channels.length > 0 ? pick(channels, seed, 6) : undefined;
}

export function publishNews(account: Account, seed: number): void {
  const chat = newsOf(account, seed);
  // One call may yield several messages, such as an album, and each arrives separately with its
  // own media_album_id.
  for (const { content, media_album_id } of chat?.publishes?.() ?? []) {
    const post = {
      sender_id: fromChat((chat as Chat).id),
      content,
      media_album_id,
      interaction_info: interaction({ view_count: 1, reactions: reactions([["👍", 1]]) }),
    };
    account.hear(() => arrive(account.world, chat as Chat, post));
  }
}

/** Some people read one of the newest posts, and one of them likes it. */
export function readNews(account: Account, seed: number): void {
  const chat = newsOf(account, seed);
  const ids = [...(chat?.messages.idsBelow(Number.MAX_SAFE_INTEGER) ?? [])].slice(0, stillRead);
  const post = chat && ids.length > 0 ? chat.messages.get(pick(ids, seed, 7)) : undefined;
  const info = post?.interaction_info;
  const favourite = info?.reactions?.reactions[0]?.type;
  // A post whose first reaction isn't an emoji is skipped entirely, so its views don't grow
  // either.
  if (!chat || !post || !info || favourite?.["@type"] !== "reactionTypeEmoji") return;
  const view_count = info.view_count + 5 + whole(40, seed, 8);
  // The new view count is stored before react runs, which is given just the message id and not
  // this copy.
  chat.messages.put({ ...post, interaction_info: { ...info, view_count } });
  react(account, chat, post.id, favourite.emoji, somebody, true);
}
