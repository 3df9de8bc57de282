/*
 * Follows message links of several kinds through the link opener, then checks where the navigator
 * lands and what the toasts say. A forum, a channel with its discussion group and a megagroup
 * without a username are set up on the server's side before the account loads its chats. The cases
 * share one town and run in order: the toast count in the middle and the removal from the choir at
 * the end depend on what came before them.
 */
import { expect, it } from "vitest";
import { TelegramLinkOpener } from "../../src/chat/links/TelegramLinkOpener.ts";
import { appOverlay } from "../../src/components/overlay/Overlay.ts";
import { Navigator } from "../../src/navigation/Navigator.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { addDiscussion } from "../telegram/world/addDiscussion.ts";
import { addForum } from "../telegram/world/addForum.ts";
import { openLibraryAccount } from "./openLibraryAccount.ts";
import { withTown } from "./withLibrary.ts";

const ana = 1001;
const isGone = "This doesn’t exist, or no longer does";
const isHidden = "Only members of that chat can see this";

describeLibrary("a link to a message", () => {
  it("leads to it, or says why it can't", () =>
    withTown(async (library, { account: telegram, others }) => {
      const { forum, long } = addForum(telegram, 720, [ana]);
      forum.info.username = "town_forum";
      const { channel, group, posts } = addDiscussion(telegram, 710, [ana]);
      channel.info.username = "daily_news";
      const choir = telegram.openChat("channel", 603, { title: "Choir", isMegagroup: true }, [
        telegram.me,
        ana,
      ]);
      const hello = telegram.addMessage(choir, ana, "Hello");
      const account = openLibraryAccount(library);
      await account.chats.loadAll("main", () => true);
      const services = {
        offerProxy: async () => {},
        miniApps: { openMainOf: async () => {}, openNamed: async () => {} },
      };
      // Returns the chat, topic and message that were opened, then the toasts that this link
      // added. The overlay is shared between calls, so earlier toasts are cut off by count.
      // TDLib's id of a server message is the server's own times 2 ** 20, so 5242880 reads as 5
      // here, and a missing id stays undefined.
      const follow = async (path: string) => {
        const navigator = new Navigator();
        const before = appOverlay.toasts.length;
        await new TelegramLinkOpener(navigator, account, services).open(`https://t.me/${path}`);
        const { chatId, topicId, messageId } = navigator.top.page!.input as Record<string, number>;
        const told = appOverlay.toasts.slice(before).map(({ text }) => text);
        return [chatId, topicId, messageId && messageId / 2 ** 20, ...told];
      };
      const post = posts.at(-1)!.id;
      const inTopic = forum.messages.findLast(({ thread }) => thread === forum.threadOf(long.id))!.id;
      const comment = group.newest!.id;
      const { chatId } = forum;
      expect(await follow(`town_forum/${long.id}/${inTopic}`)).toEqual([chatId, long.id, inTopic]);
      expect(await follow(`town_forum/${long.id}/999`)).toEqual([chatId, long.id, undefined, isGone]);
      expect(await follow(`c/720/${long.id}/999`)).toEqual([chatId, long.id, undefined, isGone]);
      expect((await follow(`town_forum/${long.id}`)).slice(0, 2)).toEqual([chatId, long.id]);
      // These came from the two links to 999: those that found their message or topic told
      // nothing.
      expect(appOverlay.toasts).toHaveLength(2);
      // A link to a comment ends in the discussion group, not in the channel that it names.
      expect(await follow(`daily_news/${post}?comment=${comment}`)).toEqual([
        group.chatId,
        undefined,
        comment,
      ]);
      expect(await follow(`daily_news/${post}?comment=999`)).toEqual([
        group.chatId,
        undefined,
        undefined,
        isGone,
      ]);
      expect(await follow("daily_news/999")).toEqual([channel.chatId, undefined, undefined, isGone]);
      expect(await follow(`c/603/${hello.id}`)).toEqual([choir.chatId, undefined, hello.id]);
      expect(await follow("c/603/999")).toEqual([choir.chatId, undefined, undefined, isGone]);
      others.manage(choir, ana, (owner) => owner.remove(telegram.me));
      // The library has to hear of the removal first, or the link could still be answered as for a
      // member.
      await expect.poll(() => account.people.isJoined(choir.chatId)).toBe(false);
      expect(await follow(`c/603/${hello.id}`)).toEqual([choir.chatId, undefined, undefined, isHidden]);
    }));
});
