/*
 * Makes a small town busier: it adds a forum and a channel with a discussion group, gives the
 * messages new words and then lists the places where people can write. The list has the chats
 * themselves, the topics of the forum and the comments on the last three posts. Words come before
 * places, because the names of the comment places are taken from the posts' texts.
 */
import { addPhoto } from "../methods/files.ts";
import type { Others } from "../Others.ts";
import type { Written } from "../scheme/Tl.ts";
import { smallTown } from "../smallTown.ts";
import type { Telegram } from "../Telegram.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { addDiscussion } from "../world/addDiscussion.ts";
import { addForum } from "../world/addForum.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { nameOf, type Place } from "./Place.ts";

/** One account with chats of every kind. Each text is there only once. */
export interface BusyTown {
  readonly user: string;
  readonly account: TelegramAccount;
  readonly others: Others;
  readonly writers: readonly number[];
  readonly chats: ServerChat[];
  readonly forum: ServerChat;
  /** Their posts are in Moments. */
  readonly channels: readonly ServerChat[];
  readonly places: Place[];
  readonly photo: Written<"MessageMedia">;
}

export function busyTown(
  telegram: Telegram,
  user: string,
  picture: Buffer,
  newWords: () => string,
): BusyTown {
  const { account, others, ana, bob, group, club, news } = smallTown(telegram);
  account.people.get(account.me)!.firstName = user;
  const writers = [ana.id, bob.id];
  const { forum } = addForum(account, 603, writers);
  const { channel, group: comments, posts } = addDiscussion(account, 610, writers);
  const chats = [ana, bob, group, club, news, forum, channel];
  // The discussion group is not among the chats but gets new words too. Messages with an action
  // keep what they have.
  for (const chat of [...chats, comments])
    for (const message of chat.messages) if (!message.action) message.text = newWords();
  const places: Place[] = [];
  const photo = addPhoto(account, picture);
  const channels = [news, channel];
  // The town and its places point at each other, so the town takes the still empty array, which is
  // filled below.
  const town = { user, account, others, writers, chats, forum, channels, places, photo };
  // The forum is no place as a whole; each of its topics becomes one.
  for (const chat of chats) if (chat !== forum) places.push({ town, chat, name: nameOf(account, chat) });
  for (const { id, title } of forum.topics.values())
    places.push({ town, chat: forum, name: title, thread: id });
  for (const post of posts.slice(-3))
    places.push({
      town,
      chat: comments,
      name: `the comments on ${post.text}`,
      thread: post.copy!.message.id,
      post,
    });
  return town;
}
