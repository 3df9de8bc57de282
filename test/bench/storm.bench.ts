import { measureInPage } from "./measureInPage.ts";
import type { Storm } from "./page/storm.ts";
import { format, median, type Result } from "./Result.ts";

const count = 20_000;

/** What a large account sends at its start: when the last of it arrives, and how long the page is blocked. */
export default async function largeAccountStarts(): Promise<Result[]> {
  const storms = await measureInPage<Storm[]>("storm.ts", {
    simulator: { chats: 2_000, storm: { updates: count } },
  });
  const medianOf = (read: (storm: Storm) => number) => median(storms.map(read));
  return [
    // Some updates bring others with them, of unread counts for example.
    { what: "updates", value: medianOf(({ updates }) => updates).toLocaleString("en") },
    {
      what: "from the first to the last",
      value: format(
        medianOf(({ milliseconds }) => milliseconds),
        "ms",
      ),
    },
    {
      what: "longest block of the page",
      value: format(
        medianOf(({ longestBlock }) => longestBlock),
        "ms",
      ),
      target: "under 50 ms",
    },
  ];
}
