import { expect, it, vi } from "vitest";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import { OpenPost } from "./OpenPost.ts";

const textOf = (text: string) => ({
  "@type": "messageText",
  text: { "@type": "formattedText", text, entities: [] },
});

it("is as Telegram has it when TDLib skipped what happened in the channel", async () => {
  const { client, library } = await startTestClient();
  const say = (text: string) =>
    library.answer("getMessage", { "@type": "message", id: 1, chat_id: -5, content: textOf(text) });
  const skip = (id: number) => {
    library.push({ "@type": "updateChatLastMessage", chat_id: -5, positions: [] });
    const message = { "@type": "message", id, chat_id: -5, content: textOf("New") };
    library.push({ "@type": "updateNewMessage", message });
  };
  say("Who comes?");
  const model = new OpenPost(client.activeAccount, -5, 1, { suppressReadReceipts: true });
  const connection = model.open();
  const text = () => model.post?.messages[0]?.text;
  await vi.waitFor(() => expect(text()).toBe("Who comes?"));
  say("Who came?");
  skip(500);
  await vi.waitFor(() => expect(text()).toBe("Who came?"));
  library.answer("getMessage", { "@type": "error", code: 404, message: "Not Found" });
  skip(1000);
  await vi.waitFor(() => expect(model.state).toBe("deleted"));
  connection.dispose();
});

it("shows the buttons that its channel gives it later", async () => {
  const { client, library } = await startTestClient();
  const markup = (text: string) => ({ "@type": "replyMarkupInlineKeyboard", rows: [[{ text }]] });
  library.answer("getMessage", {
    "@type": "message",
    id: 1,
    chat_id: -5,
    content: textOf("Who comes?"),
    reply_markup: markup("Me (0)"),
  });
  const model = new OpenPost(client.activeAccount, -5, 1, { suppressReadReceipts: true });
  const connection = model.open();
  const labels = () =>
    model.post?.messages.flatMap(({ buttonRows }) => buttonRows.flat().map(({ text }) => text));
  await vi.waitFor(() => expect(labels()).toEqual(["Me (0)"]));
  const edited = { "@type": "updateMessageEdited", chat_id: -5, message_id: 1, edit_date: 0 };
  library.push({ ...edited, reply_markup: markup("Me (1)") });
  await vi.waitFor(() => expect(labels()).toEqual(["Me (1)"]));
  connection.dispose();
});
