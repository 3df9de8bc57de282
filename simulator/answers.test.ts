/*
 * Checks how a simulated TDLib delays and refuses its answers by rules given per request, and how
 * such rules are read from typed text. Two tests go through a helper that signs in with the rules
 * under test and leaves the client and a private chat in shared variables, from which messages are
 * then sent. The test of closing talks to the library in raw JSON instead, because the order of
 * the received texts is what it compares. After each test the last client is closed and must have
 * noted no faults.
 */
import { afterEach, expect, test } from "vitest";
import type { AnswerRules } from "./AnswerRules.ts";
import { readAnswerRules } from "./core/readAnswerRules.ts";
import { createSimulator } from "./createSimulator.ts";
import { SimulatorClient } from "./testing/SimulatorClient.ts";

let client: SimulatorClient;
let chat_id: number;

// A test that never calls start may run alone, so there may be no client here.
afterEach(() => {
  client?.close();
  expect(client?.faults ?? []).toEqual([]);
});

/**
 * Overwrites the shared client without closing the one before, so a test that starts several times
 * must close each itself; the hook sees only the last.
 */
async function start(answers: AnswerRules): Promise<void> {
  client = await SimulatorClient.signedIn({ answers });
  const { user_ids } = await client.ask("searchContacts", { query: "Ben", limit: 1 });
  chat_id = (await client.ask("createPrivateChat", { user_id: user_ids[0] })).id;
}

const content = (text: string) =>
  ({ "@type": "inputMessageText", text: { "@type": "formattedText", text } }) as const;
const send = (text: string) => client.ask("sendMessage", { chat_id, input_message_content: content(text) });

test("questions overtake each other, the same way with the same seed; changes of a chat don't", async () => {
  const orders: string[][] = [];
  for (const seed of [1, 1, 2]) {
    // By default an answer takes between 0 and 200 ms, drawn from the seed. Sending is exempt, so
    // that the message to edit is there at once.
    await start({ seed, "*": { takes: [0, 200] }, sendMessage: { takes: 0 } });
    void send("0");
    // The edits need the id that the message has after sending, which comes with this update and
    // not with the answer to sendMessage.
    const { message } = await client.until("updateMessageSendSucceeded");
    const order: string[] = [];
    const note = (name: string) => () => void order.push(name);
    const edits = [1, 2, 3, 4, 5, 6].map((turn) =>
      client
        .ask("editMessageText", {
          chat_id,
          message_id: message.id,
          input_message_content: content(String(turn)),
        })
        .then(note(`edit ${turn}`)),
    );
    // Noted on success and on failure alike: only the moment of the answer counts here, not
    // whether the chat has a pinned message.
    const questions = (["getContacts", "getActiveSessions", "getChatPinnedMessage"] as const).map((name) =>
      client
        .ask(name, (name === "getChatPinnedMessage" ? { chat_id } : {}) as never)
        .then(note(name), note(name)),
    );
    // Asked last and yet expected first, so the default delay must not hold it back.
    await client.ask("getMe", {}).then(note("getMe"));
    await Promise.all([...edits, ...questions]);
    expect(order[0]).toBe("getMe");
    expect(order.filter((name) => name.startsWith("edit"))).toEqual(
      [1, 2, 3, 4, 5, 6].map((n) => `edit ${n}`),
    );
    // The edits keep their order under any seed and would only blur the comparison. What remains
    // has to be equal for the two runs with seed 1 and different for seed 2.
    orders.push(order.filter((name) => !name.startsWith("edit")));
    client.close();
  }
  expect(orders[1]).toEqual(orders[0]);
  expect(orders[2]).not.toEqual(orders[0]);
});

test("refuses one message in five, some at once and some later, and lets the others arrive in order", async () => {
  await start({
    sendMessage: { takes: [0, 5], refused: 0.2, error: "429 Too Many Requests: retry after 5" },
  });
  const all = Array.from({ length: 200 }, (_, index) => String(index));
  // Messages refused at once become null and drop out, so this keeps those that were accepted and
  // can still fail later.
  const taken = (await Promise.all(all.map((text) => send(text).catch(() => null)))).filter(Boolean);
  const arrived = () => client.all("updateMessageSendSucceeded");
  const failed = () => client.all("updateMessageSendFailed");
  // An accepted message ends in one of the two updates, so both together must reach the number
  // accepted.
  await expect.poll(() => arrived().length + failed().length).toBe(taken.length);
  const refusedAtOnce = all.length - taken.length;
  // A fifth of 200 makes about 40 refusals, some 20 of each sort. The bounds of 9 to 34 leave room
  // for chance, but not for one sort taking them all.
  for (const count of [refusedAtOnce, failed().length]) {
    expect(count).toBeGreaterThan(8);
    expect(count).toBeLessThan(35);
  }
  expect(failed()[0]).toMatchObject({ error: { code: 429 }, message: { sending_state: { retry_after: 5 } } });
  // Sorted as a copy, since sort works in place and would otherwise compare the list with itself.
  const ids = arrived().map(({ message }) => message.id);
  expect(ids).toEqual([...ids].sort((a, b) => a - b));
  const before = arrived().map(({ old_message_id }) => old_message_id);
  expect(before).toEqual([...before].sort((a, b) => a - b));
});

test("a client that closes refuses what still waits, before its last word", async () => {
  // A minute is far longer than the test runs, so the question is sure to be waiting when the
  // client closes.
  const library = createSimulator({ answers: { getContacts: { takes: 60_000 } } });
  const said: string[] = [];
  library.onReceive((text) => said.push(text));
  const clientId = library.createClientId();
  const ask = (name: string, fields = {}) =>
    library.send(clientId, JSON.stringify({ ...fields, "@type": name, "@extra": name }));
  ask("setTdlibParameters", { database_directory: "/db", api_id: 1, api_hash: "hash" });
  await expect.poll(() => said.at(-1)).toContain("connectionStateReady");
  ask("getContacts");
  ask("close");
  await expect.poll(() => said.at(-1)).toContain("authorizationStateClosed");
  expect(said.at(-2)).toContain("Request aborted");
  library.close();
});

// A span without a request name goes to "*", percentages become fractions, and times become
// milliseconds: "0.3-4s; 20%" gives [300, 4000] and 0.2. A single time is a span with equal ends.
test.each([
  ["0-2s", { "*": { takes: [0, 2000] } }],
  ["0.3-4s; 20%", { "*": { takes: [300, 4000], refused: 0.2 } }],
  ["sendMessage 20%; seed 7", { sendMessage: { refused: 0.2 }, seed: 7 }],
  ["getChat 300ms 50% 400 NO", { getChat: { takes: [300, 300], refused: 0.5, error: "400 NO" } }],
  [
    "getChatHistory 429 Too Many Requests: retry after 5",
    { getChatHistory: { refused: 1, error: "429 Too Many Requests: retry after 5" } },
  ],
])("rules can be typed: %s", (text, rules) => {
  expect(readAnswerRules(text)).toEqual(rules);
});

test("a mistyped request is no rule", () => {
  expect(() => readAnswerRules("sendMesage 20%")).toThrow('no request "sendMesage"');
});
