import { expect, test } from "vitest";
import { ChatMessage } from "../../records/ChatMessage.ts";
import { PostList } from "./PostList.ts";

/** A conversation whose messages are `id` or `id>answered`, and an album's end in a letter. */
function conversation() {
  const all = new Map<number, ChatMessage>();
  const model = {
    messages: [] as readonly ChatMessage[],
    message: (id: number) => all.get(id),
    rowKey: (id: number) => id,
  };
  const list = new PostList(model);
  const show = () => {
    model.messages = [...all.values()].sort((a, b) => a.id - b.id);
    list.update();
    return list.posts.map((post) => {
      const comments = list.commentsOf(post).flatMap(({ messageIds }) => messageIds);
      return `${post.messageIds.join("+")}: ${comments.join(" ")}`.trim();
    });
  };
  return {
    add(...notes: string[]) {
      for (const note of notes) {
        const [, id, target, album] = /^(\d+)(?:>(\d+))?([a-z])?$/.exec(note)!;
        all.set(
          Number(id),
          ChatMessage.create({
            id: Number(id),
            replyToMessageId: target ? Number(target) : undefined,
            mediaAlbumId: BigInt(album?.charCodeAt(0) ?? 0),
          }),
        );
      }
      return show();
    },
    delete(id: number) {
      all.delete(id);
      return show();
    },
  };
}

test("what answers a post, directly or not, is its comment", () => {
  expect(conversation().add("1", "2", "3>1", "4>3", "5a", "6a", "7>6", "8>2")).toEqual([
    "5+6: 7",
    "2: 8",
    "1: 3 4",
  ]);
});

test("an answer to something older is a post, and stays one when that is loaded", () => {
  const chat = conversation();
  expect(chat.add("5>2", "6")).toEqual(["6:", "5:"]);
  expect(chat.add("2", "3>2")).toEqual(["6:", "5:", "2: 3 5"]);
});

test("comments go with their post, and stay when only what they answer is deleted", () => {
  const chat = conversation();
  chat.add("1", "2>1", "3>2", "4");
  expect(chat.delete(2)).toEqual(["4:", "1: 3"]);
  expect(chat.delete(1)).toEqual(["4:"]);
});
