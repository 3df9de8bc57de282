import { expect, it, vi } from "vitest";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import { RecentComments } from "./RecentComments.ts";

const content = (text: string) => ({
  "@type": "messageText",
  text: { "@type": "formattedText", text, entities: [] },
});

it("follows what becomes of the comments below a post", async () => {
  const { client, library } = await startTestClient();
  const said = new Map([1, 2, 3, 4].map((id) => [id, `Comment ${id}`]));
  library.answer("getMessageThreadHistory", () => ({
    "@type": "messages",
    messages: [...said]
      .reverse()
      .map(([id, text]) => ({ "@type": "message", id, chat_id: -6, content: content(text) })),
  }));
  const unwanted = Object.assign(new ChangeNotifier(), {
    has: (_: { readonly text: string }): boolean => false,
  });
  const comments = new RecentComments(client.activeAccount, unwanted);
  const post = (commentCount: number) => ({
    chatId: -5,
    messages: [ChatMessage.create({ id: 9, chatId: -5, commentCount, lastCommentMessageId: 4 })],
  });
  const shown = () => comments.of(post(4))?.map(({ text }) => text);
  comments.want([post(4)]);
  await vi.waitFor(() => expect(shown()).toEqual(["Comment 2", "Comment 3", "Comment 4"]));

  library.push({
    "@type": "updateMessageContent",
    chat_id: -6,
    message_id: 4,
    new_content: content("Edited"),
  });
  await vi.waitFor(() => expect(shown()).toEqual(["Comment 2", "Comment 3", "Edited"]));

  said.set(4, "Edited");
  said.delete(3);
  const deletion = { "@type": "updateDeleteMessages", message_ids: [3], from_cache: false };
  library.push({ ...deletion, chat_id: -6 });
  await vi.waitFor(() => expect(shown()).toEqual(["Comment 1", "Comment 2", "Edited"]));

  // Nobody tells of it where the user isn't a member: only the count is another one.
  said.delete(2);
  comments.want([post(2)]);
  await vi.waitFor(() => expect(shown()).toEqual(["Comment 1", "Edited"]));

  unwanted.has = ({ text }) => text === "Edited";
  unwanted.notifyListeners();
  expect(shown()).toEqual(["Comment 1"]);
  comments.dispose();
});
