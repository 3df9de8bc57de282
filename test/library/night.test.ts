/*
 * Breaks the line between the library and the simulated Telegram, lets more happen meanwhile than
 * TDLib fetches piece by piece, and compares what the program shows afterwards with what the
 * server holds. The first test keeps a feed, an open post, its comments and a forum's topics open
 * through the gap. The second writes messages into a conversation while the line is down, so that
 * they have to find their place among those of others. Both load everything before the break,
 * since the gap only matters to what was already there.
 */
import { expect, it } from "vitest";
import { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { MessageThread } from "../../src/chat/replies/MessageThread.ts";
import { GivenChannels } from "../../src/moments/feed/GivenChannels.ts";
import { MergedFeed } from "../../src/moments/feed/MergedFeed.ts";
import { OpenPost } from "../../src/moments/post/OpenPost.ts";
import { settled } from "../chat/SimulatedAccount.ts";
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
      // The thread starts with the post's copy in the group, which is no comment, so it is left
      // out. It is read anew on each call, to follow later edits and removals.
      const comments = () => group.thread(post.copy!.message.id).slice(1);
      const app = openLibraryAccount(td);
      await app.chats.loadAll("main", () => true);

      const feed = new MergedFeed(app.td, new GivenChannels(app.chats, [news.chatId]), app.unwanted);
      feed.open();
      const postId = post.id * 2 ** 20;
      const openPost = new OpenPost(app.td, channel.chatId, postId, { suppressReadReceipts: false });
      const thread = new MessageThread(app, channel.chatId, postId);
      const connections = [openPost.open(), { dispose: thread.open() }, feed];
      const topics = app.topics.of(forum.chatId);
      await topics.load();
      const topic = () => topics.topics.find(({ name }) => name === long.title);
      const loaded = () => [feed.posts.length, thread.replies.length, openPost.state];
      await expect.poll(loaded).toEqual([20, 30, "loaded"]);
      expect(topic()?.unreadCount).toBe(20);

      // Whoever follows them is led to the first new one: it mustn't come after others.
      const isInPart = ({ replies }: MessageThread) => {
        // While no message of the night is there yet, nothing is wrong. A list whose first one is,
        // say, "Night 31" has a hole before it.
        const news = replies.filter(({ text }) => text.startsWith("Night "));
        return news.length > 0 && news[0]!.text !== "Night 1";
      };
      // Once true, this stays true: a hole that is filled a moment later would escape a check of
      // the final list.
      let wasInPart = false;
      thread.addListener(() => {
        wasInPart ||= isInPart(thread);
      });

      const { end } = telegram.line.breakDown();
      // TDLib keeps the very last one as it was.
      const changeSome = (chat: ServerChat, [one, other] = chat.messages.slice(-3)) => {
        // Of the three newest messages, the oldest is edited and the middle one removed, both of
        // which the program has already loaded.
        others.edit(chat, one!, "Changed");
        others.remove(chat, other!);
      };
      changeSome(news);
      // The comments are passed in, so that the changes fall on this thread whatever else the
      // group holds.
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
        // Called again on every poll, since the new posts may arrive in several parts. The feed
        // has the newest first and the server the oldest, hence the reversal.
        feed.showNew();
        return texts(feed.posts.flatMap(({ messages }) => messages).reverse());
      };
      // Of the 20 posts loaded before, one was removed, which leaves 19. With the 130 of the night
      // the feed must hold the server's last 149.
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
      // The reaction from before the break and the one made during it add up to 2.
      await expect.poll(counts).toEqual([comments().length, 2]);
      for (const connection of connections) connection.dispose();
    }));

  it.each([
    ["a large group", 1],
    ["a large group", 3],
    ["their own channel", 2],
    ["a topic", 0],
  ])(
    "a conversation is whole for whoever wrote in %s before they heard of it (%i refused)",
    (where, refused) =>
      withTown(async (td, { account, others, club, telegram }) => {
        const { forum, long } = addForum(account, 710, [ana, bob]);
        const own = account.openChat("channel", 720, { title: "Mia's news" }, [account.me]);
        for (let number = 1; number <= 30; number++) account.addMessage(own, -own.id, `News ${number}`);
        const topicId = where === "a topic" ? long.id : undefined;
        const chat = topicId ? forum : where === "a large group" ? club : own;
        // Messages without text are dropped, as wholeText drops service messages from the
        // program's side, so that the two lists can be compared.
        const texts = () =>
          (topicId ? chat.thread(topicId) : chat.messages).flatMap(({ text }) => text || []);
        const app = openLibraryAccount(td);
        await app.chats.loadAll("main", () => true);
        const models: ChatViewModel[] = [];
        const open = async () => {
          const services = { ghostMode: { suppressReadReceipts: false } };
          const model = new ChatViewModel({
            chatId: chat.chatId,
            topicId,
            account: app,
            services,
            openAtLatest: true,
          });
          models.push(model);
          model.onAppear();
          await settled(model, () => model.isInitialLoadDone);
          return model;
        };
        const wholeText = async (model: ChatViewModel) => {
          // However the model was opened, this reaches the latest message first and then the very
          // beginning, so a hole anywhere in between shows up in the comparison.
          while (model.hasNewerMessages) await model.loadNewer();
          while (model.hasMoreOlder) await model.loadOlder();
          return model.messages.flatMap(({ text, isService }) => (isService ? [] : text));
        };

        const model = await open();
        const before = texts();
        const { end } = telegram.line.breakDown();
        const refusal = { code: 400, text: "CHAT_WRITE_FORBIDDEN" };
        // Turns down the first so many messages that reach the server once the line is back, and
        // lets the others through.
        account.rules.push({ method: "messages.sendMessage", times: refused, refusal });
        const written = ["One", "Two", "Three"];
        for (const text of written) void model.sendFormatted(text, []);
        // An id from the server is a multiple of 2 ** 20 and would leave 0. The remainder of 1
        // shows that the three are in the list but not sent yet.
        await expect.poll(() => model.messages.slice(-3).every(({ id }) => id % 8 === 1)).toBe(true);
        const from = chat === own ? -own.id : ana;
        const news = Array.from({ length: night }, (_, index) => `Night ${index + 1}`);
        for (const text of news) others.say(chat, from, text, { thread: topicId && chat.threadOf(topicId) });
        end();
        // Refused messages stay where they were written, before the night's, while the others get
        // their place on being sent, after them. With one refused the order is "One", "Night 1" to
        // "Night 130", "Two", "Three".
        const all = [...before, ...written.slice(0, refused), ...news, ...written.slice(refused)];
        // The server never gets the refused ones, so it holds that many fewer than the program
        // shows.
        await expect.poll(() => texts().length).toBe(all.length - refused);
        await expect.poll(() => model.messages.some(({ text }) => text === "Night 1")).toBe(true);
        expect(await wholeText(model)).toEqual(all);
        // A model made afresh has nothing of the first one's list to lean on, yet has to come to
        // the same order, refused messages included.
        expect(await wholeText(await open()), "opened again").toEqual(all);
        for (const one of models) one.dispose();
      }),
  );
});
