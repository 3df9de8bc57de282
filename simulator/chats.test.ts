import { afterEach, expect, test } from "vitest";
import { SimulatorClient } from "./testing/SimulatorClient.ts";

let client: SimulatorClient;
afterEach(() => {
  client.close();
  expect(client.faults).toEqual([]);
});

test("loads the chat list step by step and ends with 404", async () => {
  client = await SimulatorClient.signedIn();
  const places = new Map<number, bigint>();
  for (;;) {
    const end = await client.ask("loadChats", { limit: 10 }).then(
      () => "",
      (error: Error) => error.message,
    );
    if (end) {
      expect(end).toBe("Not Found");
      break;
    }
  }
  const announced = client.all("updateNewChat").map(({ chat }) => chat.id);
  expect(new Set(announced).size).toBe(announced.length);
  for (const { chat_id, positions } of client.all("updateChatLastMessage")) {
    for (const { list, order } of positions) if (list["@type"] === "chatListMain") places.set(chat_id, BigInt(order));
  }
  const { chat_ids } = await client.ask("getChats", { limit: 1000 });
  const byOrder = [...places].sort((a, b) => (a[1] < b[1] ? 1 : -1)).map(([id]) => id);
  expect(byOrder).toEqual(chat_ids);
});
