import type { TextBlocker } from "../../chat/model/ChatModelServices.ts";
import type { Account } from "../../models/Account.ts";
import { ChannelRows } from "./ChannelRows.ts";
import { MergedFeed } from "./MergedFeed.ts";

const feeds = new WeakMap<Account, MergedFeed>();

/** The feed of all channels that the user joined. It goes on counting new posts while nobody reads it. */
export function joinedFeed(account: Account, blocker: TextBlocker): MergedFeed {
  const known = feeds.get(account);
  if (known) return known;
  const { td, chats } = account;
  const feed = td.resources.add(new MergedFeed(td, new ChannelRows(chats), blocker));
  feeds.set(account, feed);
  return feed;
}
