import { expect, it, vi } from "vitest";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import { OpenPost } from "./OpenPost.ts";

it("shows the buttons that its channel gives it later", async () => {
  const { client, library } = await startTestClient();
  const content = { "@type": "messageText", text: { "@type": "formattedText", text: "Who comes?" } };
  const markup = (text: string) => ({ "@type": "replyMarkupInlineKeyboard", rows: [[{ text }]] });
  library.answer("getMessage", {
    "@type": "message",
    id: 1,
    chat_id: -5,
    content,
    reply_markup: markup("Me (0)"),
  });
  const model = new OpenPost(client.activeAccount, -5, 1, () => false);
  const connection = model.open();
  const labels = () =>
    model.post?.messages.flatMap(({ buttonRows }) => buttonRows.flat().map(({ text }) => text));
  await vi.waitFor(() => expect(labels()).toEqual(["Me (0)"]));
  const edited = { "@type": "updateMessageEdited", chat_id: -5, message_id: 1, edit_date: 0 };
  library.push({ ...edited, reply_markup: markup("Me (1)") });
  await vi.waitFor(() => expect(labels()).toEqual(["Me (1)"]));
  connection.dispose();
});
