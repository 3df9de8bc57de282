import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { openTestAccounts } from "../../../app/testing/openTestAccounts.ts";
import { Deferred } from "../../../base/Deferred.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import { startTestClient } from "../../../tdlib/testing/startTestClient.ts";
import { AudioSearch } from "./AudioSearch.ts";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const found = (title: string) => ({
  "@type": "foundMessages",
  messages: [
    {
      "@type": "message",
      id: 1,
      chat_id: 7,
      content: { "@type": "messageAudio", audio: { title, audio: { "@type": "file", id: 5 } } },
    },
  ],
});

test("asks once for what was typed, drops a late answer, and keeps what was found when a search fails", async () => {
  const { client, library } = await startTestClient();
  const search = new AudioSearch(openTestAccounts(client).active);
  const slow = new Deferred<TdObject>();
  const answers: Record<string, () => TdObject | Promise<TdObject>> = {
    ferry: () => slow.promise,
    waltz: () => found("Waltz"),
    snow: () => {
      throw new TdError(500, "Busy");
    },
  };
  library.answer("searchMessages", ({ query = "" }) => answers[query]!());
  const titles = () => search.items.map(({ music }) => music?.title);
  const type = async (text: string) => {
    search.type(text);
    await vi.advanceTimersByTimeAsync(350);
  };

  for (const text of ["f", "fe"]) search.type(text);
  await type("ferry ");
  await type("waltz");
  slow.resolve(found("Ferry"));
  await vi.advanceTimersByTimeAsync(0);
  expect([titles(), search.state]).toEqual([["Waltz"], "complete"]);
  expect(library.requests("searchMessages").map(({ query }) => query)).toEqual(["ferry", "waltz"]);

  await type("snow");
  expect([titles(), search.state]).toEqual([["Waltz"], "failed"]);
  search.type("");
  expect([titles(), search.state]).toEqual([[], "complete"]);
});
