import { expect, it } from "vitest";
import { startChats, textMessage } from "../../chats/store/testing/startChats.ts";
import { foundPosts } from "./foundPosts.ts";

it("doesn't keep a post that its channel deletes", async () => {
  const { accounts, library } = await startChats();
  const messages = [3, 2].map((id) => textMessage(id, -100, `Post ${id}`, { chat_id: -100 }));
  library.answer("searchMessages", { "@type": "foundMessages", messages, next_offset: "" });
  const posts = foundPosts(accounts.active, "post", []);
  await posts.loadMore();
  const titles = () => posts.items.map(({ text }) => text);
  expect(titles()).toEqual(["Post 3", "Post 2"]);
  const deleted = { chat_id: -100, message_ids: [3], is_permanent: true, from_cache: false };
  library.push({ "@type": "updateDeleteMessages", ...deleted });
  await expect.poll(titles).toEqual(["Post 2"]);
  posts.dispose();
});
