/*
 * Opens a merged feed over a simulated account with 500 channels, then asks it for one more page.
 * `settle` drives both steps: it listens to the feed, begins the step and polls until the page has
 * stopped changing. The opening yields two times and two request counts, the second step request
 * counts alone. Those counts come from the account's growing record of sent requests, so the order
 * of reading them and loading more matters.
 */
import { ChannelRows } from "../../src/moments/feed/ChannelRows.ts";
import { MergedFeed } from "../../src/moments/feed/MergedFeed.ts";
import { Post } from "../../src/moments/postCard/Post.ts";
import { SimulatedAccount } from "../chat/SimulatedAccount.ts";
import { format, type Result } from "./Result.ts";

const channels = 500;
const firstPage = 20;
/** After this long without a change the page is the final one. */
const quietMs = 1000;

/** The feed of somebody who reads 500 channels; half of them have only their newest post on the disk. */
export default async function moments(): Promise<Result[]> {
  const account = await SimulatedAccount.start({
    channels,
    distance: 1,
    answers: { getChatHistory: { takes: [60, 260] } },
  });
  const { td, chats, unwanted } = account.account;
  const feed = new MergedFeed(td, new ChannelRows(chats), unwanted);
  const asked = () => account.sent("getChatHistory");
  const count = (onlyLocal: boolean) => `${asked().filter((one) => one.only_local === onlyLocal).length}`;

  const first = await settle(feed, () => feed.open());
  const results: Result[] = [
    { what: `${channels} channels, time to the first ${firstPage} posts`, value: format(first.full, "ms") },
    { what: "the first page is the final one after", value: format(first.final, "ms") },
    { what: "its requests to the disk", value: count(true), target: "under 60" },
    { what: "its requests to the server", value: count(false), target: "under 20" },
  ];
  // The counts run on from the opening, so they are kept before the next page is asked for. With
  // 50 before and 65 after, the next page cost 15.
  const [disk, server] = [Number(count(true)), Number(count(false))];
  await settle(feed, () => feed.loadMore());
  results.push({
    what: "requests of the next page",
    value: `${Number(count(true)) - disk} to the disk, ${Number(count(false)) - server} to the server`,
  });
  feed.dispose();
  account.close();
  return results;
}

/** When the page was full, and when it last changed. */
async function settle(feed: MergedFeed, begin: () => void): Promise<{ full: number; final: number }> {
  const start = performance.now();
  // Counts on from what is already there: 20 for an empty feed, 40 when 20 posts are loaded.
  const wanted = feed.posts.length + firstPage;
  let full = 0;
  let final = 0;
  let shown = "";
  const look = () => {
    // Just the keys of the wanted posts are compared, so posts that arrive below the page don't
    // put off its end, while a new order within it does.
    const now = feed.posts.slice(0, wanted).map(Post.key).join();
    if (now === shown) return;
    shown = now;
    final = performance.now() - start;
    if (full === 0 && feed.posts.length >= wanted) full = final;
  };
  const subscription = feed.addListener(look);
  begin();
  // `final` stays 0 until something changes, so a feed that shows nothing ends after about a
  // second with both times 0.
  while (performance.now() - start - final < quietMs) await new Promise((resolve) => setTimeout(resolve, 50));
  subscription.dispose();
  return { full, final };
}
