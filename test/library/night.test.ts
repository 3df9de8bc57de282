import { expect, it } from "vitest";
import { nothingBlocked } from "../../src/app/testing/openTestAccounts.ts";
import { MessageThread } from "../../src/chat/replies/MessageThread.ts";
import { GivenChannels } from "../../src/moments/feed/GivenChannels.ts";
import { MergedFeed } from "../../src/moments/feed/MergedFeed.ts";
import { OpenPost } from "../../src/moments/post/OpenPost.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { addDiscussion } from "../telegram/world/addDiscussion.ts";
import { addForum } from "../telegram/world/addForum.ts";
import type { ServerChat } from "../telegram/world/ServerChat.ts";
import { openLibraryAccount } from "./openLibraryAccount.ts";
import { withTown } from "./withLibrary.ts";

const ana = 1001;
const bob = 1002;
/** TDLib doesn't ask for so many one by one. */
const night = 130;

describeLibrary("after a night's sleep", () => {
  it("feeds, comments and topics are whole, and as Telegram has them now", () =>
    withTown(async (td, { account, others, news, telegram }) => {
      const { channel, group, posts } = addDiscussion(account, 700, [ana, bob]);
      const { forum, long } = addForum(account, 710, [ana, bob]);
      const post = posts.at(-1)!;
      post.reactions.set(ana, ["👍"]);
      const comments = () => group.thread(post.copy!.message.id).slice(1);
      const app = openLibraryAccount(td);
      await app.chats.loadAll("main", () => true);

      const feed = new MergedFeed(app.td, new GivenChannels(app.chats, [news.chatId]), nothingBlocked);
      feed.open();
      const postId = post.id * 2 ** 20;
      const openPost = new OpenPost(app.td, channel.chatId, postId, { suppressReadReceipts: false });
      const thread = new MessageThread(app, channel.chatId, postId, nothingBlocked);
      const connections = [openPost.open(), { dispose: thread.open() }, feed];
      const topics = app.topics.of(forum.chatId);
      await topics.load();
      const topic = () => topics.topics.find(({ name }) => name === long.title);
      const loaded = () => [feed.posts.length, thread.replies.length, openPost.state];
      await expect.poll(loaded).toEqual([20, 30, "here"]);
      expect(topic()?.unreadCount).toBe(20);

      // Whoever follows them is led to the first new one: it mustn't come after others.
      const isInPart = ({ replies }: MessageThread) => {
        const news = replies.filter(({ text }) => text.startsWith("Night "));
        return news.length > 0 && news[0]!.text !== "Night 1";
      };
      let wasInPart = false;
      thread.addListener(() => {
        wasInPart ||= isInPart(thread);
      });

      const { end } = telegram.line.breakDown();
      // TDLib keeps the very last one as it was.
      const changeSome = (chat: ServerChat, [one, other] = chat.messages.slice(-3)) => {
        others.edit(chat, one!, "Changed");
        others.remove(chat, other!);
      };
      changeSome(news);
      changeSome(group, comments().slice(-3));
      for (let number = 1; number <= night; number++) {
        others.say(news, -news.id, `Night ${number}`);
        others.say(group, bob, `Night ${number}`, { thread: post.copy!.message.id });
        others.say(forum, bob, `Night ${number}`, { thread: long.id });
      }
      others.react(channel, post, bob, "👍");
      end();

      const texts = (messages: readonly { readonly text: string }[]) => messages.map(({ text }) => text);
      const shown = () => {
        feed.showNew();
        return texts(feed.posts.flatMap(({ messages }) => messages).reverse());
      };
      await expect.poll(shown).toEqual(texts(news.messages).slice(-night - 19));
      // Ten were never loaded.
      await expect.poll(() => texts(thread.replies)).toEqual(texts(comments()).slice(10));
      expect(wasInPart).toBe(false);
      await expect.poll(() => topic()?.unreadCount).toBe(20 + night);
      expect(topic()?.lastMessageText).toBe(`Night ${night}`);
      const counts = () => {
        const { commentCount, reactions = [] } = openPost.post!.messages[0]!;
        return [commentCount, reactions[0]?.count];
      };
      await expect.poll(counts).toEqual([comments().length, 2]);
      for (const connection of connections) connection.dispose();
    }));
});
