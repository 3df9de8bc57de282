import type { Account } from "../../models/Account.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import { ChannelRows } from "./ChannelRows.ts";
import { MergedFeed } from "./MergedFeed.ts";

const kept = perAccount((_: Account): { feed?: MergedFeed } => ({}));

/** The feed of all channels that the user joined. It goes on counting new posts while nobody reads it. */
export function joinedFeed(account: Account): MergedFeed {
  const { td, chats, unwanted } = account;
  const own = kept(account);
  own.feed ??= td.resources.add(new MergedFeed(td, new ChannelRows(chats), unwanted));
  return own.feed;
}
