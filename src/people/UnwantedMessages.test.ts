import { describe, expect, it } from "vitest";
import { nothingBlocked } from "../app/testing/openTestAccounts.ts";
import { TDParse } from "../records/TDParse.ts";
import { startTestClient } from "../tdlib/testing/startTestClient.ts";
import { BlockedPeople } from "./BlockedPeople.ts";
import { UnwantedMessages } from "./UnwantedMessages.ts";

const words = (text: string) => ({ "@type": "formattedText", text });
const text = (said: string) => ({ "@type": "messageText", text: words(said) });
const file = (file_name: string) => ({
  "@type": "messageDocument",
  document: { "@type": "document", file_name },
});
const poll = (question: string, ...answers: string[]) => ({
  "@type": "messagePoll",
  poll: { question: words(question), options: answers.map((answer) => ({ text: words(answer) })) },
});
const checklist = (title: string, ...tasks: string[]) => ({
  "@type": "messageChecklist",
  list: { title: words(title), tasks: tasks.map((task, id) => ({ id, text: words(task) })) },
});
const by = (user_id: number) => ({ sender_id: { "@type": "messageSenderUser", user_id } });
const channel = { "@type": "messageSenderChat", chat_id: -7 };

describe("somebody who has blocked a person and a channel, and wants no casinos", async () => {
  const { client, library } = await startTestClient();
  const unwanted = new UnwantedMessages(new BlockedPeople(client.activeAccount), {
    ...nothingBlocked,
    matches: (words) => words.includes("casino"),
  });
  for (const chat_id of [5, -7])
    library.push({ "@type": "updateChatBlockList", chat_id, block_list: { "@type": "blockListMain" } });

  it.each([
    [true, "the word", { content: text("To the casino!") }],
    [
      true,
      "it in the middle of a long file name",
      { content: file("the-very-best-offers-of-the-casino-in-our-town-this-week.pdf") },
    ],
    [true, "it in the question of a poll", { content: poll("Shall we go to the casino?", "Yes") }],
    [true, "it in an answer of a poll", { content: poll("Where to?", "The park", "The casino") }],
    [true, "it in a checklist", { content: checklist("Tonight", "Dinner", "The casino") }],
    [true, "anything by that person", by(5)],
    [false, "what they wrote to the user alone", { ...by(5), chat_id: 5 }],
    [false, "what they wrote to the user in secret", { ...by(5), chat_id: -2e12 + 3 }],
    [true, "anything by that channel in a group", { sender_id: channel }],
    [false, "a post of that channel in itself", { sender_id: channel, chat_id: -7 }],
    [false, "the word in the user's own message", { content: text("No casino!"), is_outgoing: true }],
    [false, "something else by somebody else", by(6)],
  ])("hides (%s) %s", (isHidden, _, more) => {
    const message = { "@type": "message", id: 1, chat_id: -9, content: text("Hello"), ...more };
    expect(unwanted.has(TDParse.message(message as never)!)).toBe(isHidden);
  });
});
