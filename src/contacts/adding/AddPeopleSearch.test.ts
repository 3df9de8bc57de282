import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { openTestAccounts } from "../../app/testing/openTestAccounts.ts";
import { Deferred } from "../../base/Deferred.ts";
import type { Account } from "../../models/Account.ts";
import { TdError } from "../../tdlib/TdError.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
import type { ScriptedBindings } from "../../tdlib/testing/ScriptedBindings.ts";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import { AddPeopleSearch } from "./AddPeopleSearch.ts";
import { phoneNumberOf } from "./phoneNumberOf.ts";

let library: ScriptedBindings;
let account: Account;
let search: AddPeopleSearch;
const users = (...user_ids: number[]) => ({ "@type": "users", user_ids });
const type = async (text: string) => {
  search.setText(text);
  await vi.advanceTimersByTimeAsync(400);
};

beforeEach(async () => {
  const started = await startTestClient();
  library = started.library;
  account = openTestAccounts(started.client).active;
  search = new AddPeopleSearch(account);
  library
    .answer("searchContacts", users())
    .answer("searchPublicChat", { "@type": "error", code: 400, message: "USERNAME_NOT_OCCUPIED" });
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  search.dispose();
});

it("finds contacts and whoever has the username, each once, when the typing stops", async () => {
  library.answer("searchContacts", users(5, 6));
  library.answer("searchPublicChat", { "@type": "chat", type: { "@type": "chatTypePrivate", user_id: 5 } });
  search.setText("an");
  await vi.advanceTimersByTimeAsync(100);
  await type(" anna ");
  expect(library.requests("searchContacts")).toMatchObject([{ query: "anna" }]);
  expect(search.hits).toEqual([5, 6]);
});

it("drops what an older text finds, even when it comes last", async () => {
  const slow = new Deferred<TdObject>();
  library.answer("searchContacts", ({ query }) => (query === "old" ? slow.promise : users(7)));
  await type("old");
  await type("new");
  slow.resolve(users(6));
  await vi.advanceTimersByTimeAsync(0);
  expect(search.hits).toEqual([7]);
  search.setText("  ");
  expect([search.hits, search.isSearching]).toEqual([[], false]);
});

it("finds nobody only once all contacts are known", async () => {
  const contacts = new Deferred<TdObject>();
  library.answer("getContacts", () => contacts.promise);
  void account.contacts.load();
  await type("ivan");
  expect(search.isSearching).toBe(true);
  contacts.resolve(users());
  await vi.advanceTimersByTimeAsync(0);
  expect(search.isSearching).toBe(false);
});

it("tells nobody found from nobody asked", async () => {
  await type("nobody");
  expect([search.hits, search.hasFailed]).toEqual([[], false]);
  library.answer("searchPublicChat", () => {
    throw new TdError(429, "Too Many Requests: retry after 5");
  });
  await type("nobody2");
  expect([search.isSearching, search.hasFailed]).toEqual([false, true]);
});

it.each([
  ["+46 70 174 06 00", "+46701740600"],
  ["0046 (70) 174-06-00", "+46701740600"],
  ["12345", undefined],
  ["anna2024999", undefined],
])("takes '%s' for the number %s", (text, expected) => {
  expect(phoneNumberOf(text)).toBe(expected);
});
