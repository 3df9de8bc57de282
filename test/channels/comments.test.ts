import type { Page } from "playwright-core";
import { afterEach, expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";

declare const program: Program;

let page: Page;
afterEach(() => page.context().close());

it("shows all pictures of a comment", async () => {
  page = await openProgram();
  await page.evaluate(async () => {
    const { client, openAccounts } = program.models!;
    const find = async (query: string) =>
      (await client.query({ "@type": "searchChats", query, limit: 1 })).chat_ids[0]!;
    const [chatId, scrapbookId] = [await find("Community Garden"), await find("Scrapbook")];
    const { messages: found } = await client.query({
      "@type": "searchChatMessages",
      chat_id: scrapbookId,
      limit: 9,
      filter: { "@type": "searchMessagesFilterPhoto" },
    });
    const { last_message: post } = await client.query({ "@type": "getChat", chat_id: chatId });
    await client.query({
      "@type": "sendMessageAlbum",
      chat_id: chatId,
      topic_id: post!.topic_id,
      reply_to: { "@type": "inputMessageReplyToMessage", message_id: post!.id },
      input_message_contents: found.slice(0, 3).map(({ content }) => {
        const id = content["@type"] === "messagePhoto" ? content.photo.sizes[0]!.photo.id : 0;
        const photo = { "@type": "inputFileId", id } as const;
        return {
          "@type": "inputMessagePhoto",
          photo: { "@type": "inputPhoto", photo, width: 90, height: 60 },
        } as const;
      }),
    });
    const chat = openAccounts.active.chats.find(chatId)!;
    program.open("topicChat", { chat });
  });
  await page.getByRole("article").first().getByRole("button", { name: "Comment" }).click();
  const comment = page.getByRole("dialog").getByRole("article").nth(1);
  await expect.poll(() => comment.getByRole("button", { name: "Image" }).count()).toBe(3);
});
