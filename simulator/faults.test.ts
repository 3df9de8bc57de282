/*
 * Sends wrong requests through a signed-in simulator and expects each to be rejected and to leave
 * a fault with the given words. The client is made within each test and closed after it.
 */
import { afterEach, expect, test } from "vitest";
import { SimulatorClient } from "./testing/SimulatorClient.ts";

let client: SimulatorClient;
afterEach(() => client.close());

const text = { "@type": "formattedText", text: "a" };

// Each row has a title, a request, its fields and a part of the expected fault.
test.each([
  ["an unknown field", "getChat", { chat_id: 1, chatId: 1 }, 'no field "chatId"'],
  ["a text for a number", "getChat", { chat_id: "1" }, "is not of type number"],
  [
    "another class inside",
    "sendMessage",
    {
      chat_id: 1,
      input_message_content: {
        "@type": "inputMessagePhoto",
        photo: { "@type": "inputFileLocal", path: "/a" },
      },
    },
    '"inputFileLocal" is not a inputPhoto',
  ],
  [
    "a field of a nested object",
    "setChatDraftMessage",
    { draft_message: { "@type": "draftMessage", input_message_text: text } },
    'no field "input_message_text"',
  ],
  ["an unknown request", "getChatFolders", {}, "is not a request of TDLib"],
  ["a request without a handler", "getPassportElement", {}, "doesn't know"],
])("%s is refused and reported", async (_, name, fields, fault) => {
  client = await SimulatorClient.signedIn();
  // The casts let the table hold names and fields that the types would refuse.
  await expect(client.ask(name as "getChat", fields as object)).rejects.toThrow();
  // One mistake must give one fault, without others in its wake.
  expect(client.faults).toHaveLength(1);
  expect(client.faults[0]).toContain(fault);
});
