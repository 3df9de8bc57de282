import { expect, test } from "vitest";
import type { supergroup } from "../../../protocol/generated/td.ts";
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
  const account = { td: { query }, people: { nameOf: String } } as unknown as Account;
  return {
    pages: new MemberPages(account, { "@type": "supergroup", id: 1 } as supergroup),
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
