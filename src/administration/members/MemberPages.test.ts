import { expect, test } from "vitest";
import { Deferred } from "../../base/Deferred.ts";
import { Removals } from "../../base/Removals.ts";
import type { Account } from "../../models/Account.ts";
import { MemberPages } from "./MemberPages.ts";

/** A group whose members have the ids from 1 on, the newest first. */
function openGroup(size: number) {
  let ids = Array.from({ length: size }, (_, index) => index + 1);
  const member = (user_id: number) => ({
    member_id: { "@type": "messageSenderUser", user_id },
    status: { "@type": "chatMemberStatusMember" },
    tag: "",
  });
  const query = async ({ filter, offset, limit }: { filter: object; offset: number; limit: number }) => {
    const isLeaders = JSON.stringify(filter).includes("Administrators");
    const found = isLeaders ? [] : ids;
    return { total_count: found.length, members: found.slice(offset, offset + limit).map(member) };
  };
  const removals = new Removals();
  const people = {
    nameOf: String,
    group: () => ({ "@type": "supergroup", id: 1 }),
    renamed: { listen: () => removals },
    watchMembers: () => removals,
  };
  const account = { td: { query }, people } as unknown as Account;
  return {
    pages: new MemberPages(account, 1, "", removals),
    removals,
    change: (next: (ids: readonly number[]) => number[]) => {
      ids = next(ids);
    },
    ids: () => ids,
  };
}

test("nobody is missed or shown twice when people come and go between two pages", async () => {
  const { pages, change, ids } = openGroup(450);
  await pages.loadMore();
  for (const removed of [3, 8, 200]) {
    change((all) => all.filter((id) => id !== removed));
    pages.remove(removed);
  }
  await pages.loadMore();
  change((all) => [451, ...all]);
  while (pages.state !== "complete") await pages.loadMore();
  const shown = pages.items.map(({ userId }) => userId);
  expect(shown).toEqual(ids().slice(1));
});

test.each(["before", "after"])(
  "nobody is missed when a removal is answered %s the next page",
  async (when) => {
    const { pages, removals, change, ids } = openGroup(450);
    await pages.loadMore();
    const answer = new Deferred<void>();
    // Telegram takes them out long before it says so.
    change((all) => all.filter((id) => id !== 3));
    const removed = removals.remove(3, answer.promise);
    if (when === "before") answer.resolve();
    const loaded = pages.loadMore();
    await new Promise((resolve) => setTimeout(resolve, 5));
    answer.resolve();
    await Promise.all([removed, loaded]);
    while (pages.state !== "complete") await pages.loadMore();
    expect(pages.items.map(({ userId }) => userId)).toEqual(ids());
  },
);
