import { expect, it } from "vitest";
import type { message } from "../../../../protocol/generated/td.ts";
import { messageIdStep } from "../../../tdlib/messageIdStep.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { contents } from "./contents.ts";
import { findSent } from "./findSent.ts";
import type { OutboxEntry } from "./OutboxEntry.ts";

const text = (words: string) => ({ text: words, entities: [] });

const waiting = (place: number, words: string) =>
  ({
    id: 7 * messageIdStep + place,
    is_outgoing: true,
    content: { "@type": "messageText", text: { "@type": "formattedText", ...text(words) } },
  }) as unknown as message;

it("finds a message that arrives while the chat's pages are read", async () => {
  let messages = [waiting(17, "Second"), waiting(9, "First")];
  let pages = 0;
  const query = async (request: { "@type": string; from_message_id: number }) => {
    if (request["@type"] !== "getChatHistory") return {};
    // TDLib gives the newest one alone at first.
    const older = messages.filter(({ id }) => request.from_message_id === 0 || id < request.from_message_id);
    pages += 1;
    if (pages === 1) {
      const first = { ...messages[1]!, id: 8 * messageIdStep };
      messages = [first, messages[0]!];
    }
    return { messages: request.from_message_id === 0 ? older.slice(0, 1) : older };
  };
  const asked = ["First", "Second"].map(
    (words): OutboxEntry => ({
      parts: [{ content: contents.text(text(words)) }],
      stars: 0,
      date: 0,
      state: "asked",
      after: 7 * messageIdStep,
    }),
  );
  const found = await findSent(
    { query, ask: query, clock: { now: 0 } } as unknown as TdAccount,
    1,
    asked,
    [],
  );
  expect([...found.values()].map(({ id }) => id / messageIdStep)).toEqual([8, 7 + 17 / messageIdStep]);
});
