/*
 * Compares three opinions on whether the user may write in a chat: the hurdle that the program
 * works out, the one the test expects, and what happens when a text is really sent. One account
 * goes through a series of roles in a discussion group, its channel, a club and a forum. Each
 * check changes the simulated Telegram, waits until the program names the expected hurdle, and
 * only then sends. The changes add up, so the order of the checks matters.
 */
import { expect, it } from "vitest";
import { writingRights } from "../../src/people/writingRights.ts";
import { TdError } from "../../src/tdlib/TdError.ts";
import type { TdUpdate } from "../../src/tdlib/TdUpdate.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { Administration } from "../telegram/world/Administration.ts";
import { addDiscussion } from "../telegram/world/addDiscussion.ts";
import { addForum } from "../telegram/world/addForum.ts";
import type { ServerChat } from "../telegram/world/ServerChat.ts";
import { type AdminRights, silence } from "../telegram/world/ServerMember.ts";
import { openLibraryAccount } from "./openLibraryAccount.ts";
import type { TestClient } from "./TestClient.ts";
import { withTown } from "./withLibrary.ts";

type Updates = ReturnType<Administration["restrictAll"]>;

/** Whether the library takes a text, and Telegram too. */
async function isTaken(td: TestClient, chat_id: number, place: object): Promise<boolean> {
  // Listening starts before the sending, since the outcome could otherwise come before anybody
  // waits for it.
  const fate = new Promise<boolean>((resolve) => {
    const watch = td.updates.listen((object) => {
      const update = object as TdUpdate;
      const isSent = update["@type"] === "updateMessageSendSucceeded";
      if (!isSent && update["@type"] !== "updateMessageSendFailed") return;
      // Only the chat is compared, not the message, so there may be just one attempt in a chat at
      // a time. The checks keep to that by waiting for each other.
      if (update.message.chat_id !== chat_id) return;
      watch.dispose();
      resolve(isSent);
    });
  });
  const text = { "@type": "formattedText", text: "May I?" } as const;
  const input_message_content = { "@type": "inputMessageText", text } as const;
  try {
    await td.query({ "@type": "sendMessage", chat_id, ...place, input_message_content });
  } catch (error) {
    // A refusal by the library itself is an answer, too, and no update needs to be waited for.
    // Other errors are the test's own and let it fail.
    if (!(error instanceof TdError)) throw error;
    return false;
  }
  return fate;
}

describeLibrary("who may write where", () => {
  it("is what the library and Telegram say, for everybody from stranger to owner", () =>
    withTown(async (td, { account, ana, bob, club }) => {
      const { me } = account;
      const daily = addDiscussion(account, 700, [ana.id, bob.id]);
      const { forum, general } = addForum(account, 710, [ana.id, bob.id]);
      await td.query({ "@type": "loadChats", chat_list: { "@type": "chatListMain" }, limit: 100 });
      const { people, topics } = openLibraryAccount(td);

      // The library's number for a supergroup or channel: 710 becomes -1000000000710.
      const idOf = (chat: ServerChat) => -1_000_000_000_000 - chat.id;
      const [chat_id, post] = [idOf(daily.channel), daily.posts.at(-1)!];
      // Asked with the channel's post, whose number the library keeps shifted by 20 bits: 3
      // becomes 3145728. The thread number that comes back is the one for writing in the
      // discussion group.
      const thread = await td.query({
        "@type": "getMessageThread",
        chat_id,
        message_id: post.id * 2 ** 20,
      });
      const belowPost = {
        topic_id: { "@type": "messageTopicThread", message_thread_id: thread.message_thread_id },
      };
      await topics.of(idOf(forum)).load();

      const check = async (
        who: string,
        chat: ServerChat,
        hurdle: string | undefined,
        change: (by: Administration) => Updates = () => [],
      ) => {
        // Ana makes the changes, as the user often lacks the rights, and `tell` passes on the
        // updates that they result in.
        account.tell(...change(new Administration(account, chat, ana.id)));
        const isComment = chat === daily.group;
        // Looked up anew at each poll, because loading may replace what is known of the topic.
        // Topic 1 is the general one, where a text without a topic goes.
        const topic = () => (chat === forum ? topics.of(idOf(forum)).find(1) : undefined);
        const rights = () => writingRights(people, idOf(chat), { isComment, topic: topic() });
        await expect.poll(() => rights().hurdle, { message: who }).toBe(hurdle);
        expect(await isTaken(td, idOf(chat), isComment ? belowPost : {}), who).toBe(!hurdle);
      };
      // The extra right makes somebody an administrator even where no right that matters for
      // writing is given.
      const promoted = (rights: AdminRights) => (by: Administration) =>
        by.promote(me, { other: true, ...rights });

      const { group, channel } = daily;
      await check("a stranger below a post", group, undefined);
      await check("where all are muted", group, "chatAllMembersMuted", (by) => by.restrictAll(silence));
      // Lifts the mute of the step before, so that joining is the only hurdle left. The next step
      // likewise drops the demand to join.
      await check("where one has to join", group, "chatJoinToWrite", (by) => [
        ...by.restrictAll({}),
        ...by.demandJoining(true),
      ]);
      await check("a muted stranger", group, "chatYouAreMuted", (by) => [
        ...by.demandJoining(false),
        ...by.restrict(me, silence),
      ]);
      await check("a muted member", group, "chatYouAreMuted", (by) => [
        ...by.add(me),
        ...by.restrict(me, silence),
      ]);
      await check("an administrator", group, undefined, promoted({}));
      await check("somebody removed", group, "chatYouWereRemovedFromGroup", (by) => by.remove(me));

      await check("a reader", channel, "chatAdminsOnlyPosting");
      // Being an administrator isn't enough in a channel: only the right to post takes the hurdle
      // away.
      await check("an editor", channel, "chatAdminsOnlyPosting", promoted({ edit_messages: true }));
      await check("an author", channel, undefined, promoted({ post_messages: true }));

      await check("a member", club, "chatAllMembersMuted", (by) => by.restrictAll(silence));
      // All are still muted from the line above, which doesn't hold for an administrator.
      await check("a nameless administrator", club, undefined, promoted({ anonymous: true }));

      general.isClosed = true;
      // The topic was closed directly on the server's object, without an update, so it has to be
      // loaded again.
      await topics.of(idOf(forum)).load();
      await check("a member in a closed topic", forum, "chatTopicClosed");
      await check("an administrator there", forum, "chatTopicClosed", promoted({}));
      await check("who manages topics", forum, undefined, promoted({ manage_topics: true }));
    }));
});
