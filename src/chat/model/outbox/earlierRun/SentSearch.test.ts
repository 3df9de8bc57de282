import { afterEach, expect, test, vi } from "vitest";
import { addSleep } from "../../../../base/passedTime.ts";
import type { TdAccount } from "../../../../tdlib/TdAccount.ts";
import { contents } from "../../sending/contents.ts";
import type { OutboxEntry } from "../OutboxEntry.ts";
import type { OwnMessages } from "./OwnMessages.ts";
import { SentSearch } from "./SentSearch.ts";

afterEach(() => vi.useRealTimers());

/** Looks for a message while the library lacks the news as often as it is asked. */
async function look(timesBehind: number): Promise<void> {
  vi.useFakeTimers();
  // The current call is counted already: with 3, the first three answers are true and the fourth
  // is false.
  const isBehind = vi.fn(async () => isBehind.mock.calls.length <= timesBehind);
  const own = { candidates: [], readRemote: async () => {}, isBehind } as unknown as OwnMessages;
  const search = new SentSearch({ clock: { now: 0 } } as TdAccount, 1, own, 60_000);
  const part = { content: contents.text({ text: "Hi", entities: [] }) };
  // The machine sleeps before anybody can answer.
  addSleep(8 * 3600_000);
  const looking = search.askTelegram([{ parts: [part], state: "unsure", date: 0, stars: 0 } as OutboxEntry]);
  await Promise.all([looking, vi.advanceTimersByTimeAsync(120_000)]);
}

test("a night's sleep leaves the library its time to hear the news", () => look(3));

// Pauses of 5 seconds use up the 60 after twelve; the thirteenth true answer throws.
test("whoever waits behind it isn't held up for ever", () => expect(look(1000)).rejects.toThrow("no news"));
