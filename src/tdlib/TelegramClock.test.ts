import { afterEach, expect, test, vi } from "vitest";
import { Broadcast } from "../base/Broadcast.ts";
import type { TdUpdate } from "./TdUpdate.ts";
import { TelegramClock } from "./TelegramClock.ts";

afterEach(() => void vi.useRealTimers());

test("tells Telegram's time, also when the machine's clock is put right meanwhile", async () => {
  vi.useFakeTimers({ now: 5_000_000 });
  const value = (seconds: number) => ({ "@type": "optionValueInteger", value: String(seconds) }) as const;
  const updates = new Broadcast<TdUpdate>();
  const clock = new TelegramClock({ updates, ask: async () => value(8601) as never });
  // Whole seconds say little of a clock that is nearly right.
  updates.add({ "@type": "updateOption", name: "unix_time", value: value(4999) });
  expect(clock.now).toBe(5000);
  updates.add({ "@type": "updateOption", name: "unix_time", value: value(8600) });
  expect(clock.now).toBe(8600);
  vi.setSystemTime(8_601_000);
  updates.add({ "@type": "updateConnectionState", state: { "@type": "connectionStateReady" } });
  await vi.waitFor(() => expect(clock.now).toBe(8601));
});
