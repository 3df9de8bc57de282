/*
 * Runs two simulated clients one after the other against the same `worlds` map, and checks what
 * the second one is told of what the first one left behind. Closing a client doesn't empty the
 * map; the hook after each test does. How long a sending takes decides whether a text has arrived
 * by the time the first client closes.
 */
import { afterEach, expect, test } from "vitest";
import type { updateNewMessage } from "../protocol/generated/td.ts";
import { sayOwn } from "./state/arrive.ts";
import type { World } from "./state/World.ts";
import { SimulatorClient } from "./testing/SimulatorClient.ts";
import { plainText } from "./text/plainText.ts";

const worlds = new Map<number, World>();
let client: SimulatorClient;

// Faults are compared last, so that a failing comparison can't leave the client open or hand its
// worlds to the next test.
afterEach(() => {
  client.close();
  worlds.clear();
  expect(client.faults).toEqual([]);
});

const textOf = (text: string) =>
  ({ "@type": "inputMessageText", text: { "@type": "formattedText", text } }) as const;

test("what was taken back while Telegram got it is there if the library ends before it could delete it", async () => {
  const options = { worlds, answers: { sendMessage: { takes: 50 } } };
  client = await SimulatorClient.signedIn(options);
  const { chat_ids } = await client.ask("getChats", { chat_list: { "@type": "chatListMain" }, limit: 1 });
  const chat_id = chat_ids[0]!;
  const takeBack = async (text: string) => {
    const { id } = await client.ask("sendMessage", { chat_id, input_message_content: textOf(text) });
    await client.ask("deleteMessages", { chat_id, message_ids: [id], revoke: true });
  };
  await takeBack("In time");
  // Twice the time that a sending takes, so the first text has arrived and the client could still
  // delete it there. The second text gets no such pause before the close.
  await new Promise((resolve) => setTimeout(resolve, 100));
  await takeBack("Too late");
  client.close();

  client = await SimulatorClient.signedIn(options);
  const isOwn = ({ message }: updateNewMessage) => message.is_outgoing;
  // The lengths of the lists are compared too, so "In time" coming back would also fail here.
  expect(client.all("updateNewMessage").filter(isOwn)).toMatchObject([
    { message: { content: { text: { text: "Too late" } } } },
  ]);
});

test("the next run finds Telegram as it was left, and numbers anew what still waits", async () => {
  // A minute is longer than the test runs, so nothing that is sent here arrives before the client
  // closes.
  client = await SimulatorClient.signedIn({ worlds, answers: { sendMessage: { takes: 60_000 } } });
  const { chat_ids } = await client.ask("getChats", { chat_list: { "@type": "chatListMain" }, limit: 1 });
  const chat_id = chat_ids[0]!;
  const send = (text: string, send_date?: number) =>
    client.ask("sendMessage", {
      chat_id,
      input_message_content: textOf(text),
      options: {
        "@type": "messageSendOptions",
        ...(send_date && { scheduling_state: { "@type": "messageSchedulingStateSendAtDate", send_date } }),
      },
    });
  await client.ask("setNetworkType", { type: { "@type": "networkTypeNone" } });
  const first = await send("Is on its way");
  // Deleted before it left, so its number is free when the next run numbers what waits.
  await client.ask("deleteMessages", { chat_id, message_ids: [first.id], revoke: true });
  const second = await send("Waits");
  await send("For later", Math.floor(Date.now() / 1000) + 3600);
  const [world] = worlds.values();
  const chat = world!.chats.get(chat_id);
  // Goes into the world directly and not through the client, which has no network: the same person
  // writes on another device.
  world!.account.hear(() =>
    sayOwn(world!, chat, { "@type": "messageText", text: plainText("From the phone") }),
  );
  client.close();

  client = await SimulatorClient.signedIn({ worlds, answers: { sendMessage: { takes: 60_000 } } });
  // All that waits is told at once, whether somebody asks for its chat or not.
  const told = client.all("updateNewMessage").filter(({ message }) => message.sending_state);
  expect(told).toMatchObject([
    { message: { content: { text: { text: "Waits" } } } },
    { message: { content: { text: { text: "For later" } } } },
  ]);
  const [phone, pending] = await client.history({ chat_id, limit: 2 });
  expect(phone).toMatchObject({ content: { text: { text: "From the phone" } } });
  // The number of a message that is gone belongs to another one now.
  expect(pending).toMatchObject({ id: first.id, content: { text: { text: "Waits" } } });
  // This is the id that "Waits" had in the first run, so the number was given anew and not just
  // kept.
  expect(second.id).not.toBe(first.id);
  const { messages } = await client.ask("getChatScheduledMessages", { chat_id });
  expect(messages).toMatchObject([{ content: { text: { text: "For later" } } }]);
  // Scheduled messages are numbered far above those of the chat.
  expect(messages[0]!.id).toBeGreaterThan(phone!.id * 1000);
});
