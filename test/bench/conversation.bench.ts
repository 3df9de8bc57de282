/*
 * Runs the same in-page measurement of a chat for a history of 100 messages and for one of
 * 200,000, and turns what it reports into result rows. The work happens in the script that
 * measureInPage builds and loads; here the numbers only get names, units and targets. Both rounds
 * report opening, receiving and a storm of updates, and only the long one reports the scrolling.
 */
import { measureInPage } from "./measureInPage.ts";
import type { Conversation } from "./page/measureConversation.tsx";
import { format, median, type Result } from "./Result.ts";

const updates = 5000;

/** One chat, once with a short history and once with a very long one. */
export default async function conversation(): Promise<Result[]> {
  const results: Result[] = [];
  for (const history of [100, 200_000]) {
    const kinds = ["updateChatAction", "updateMessageInteractionInfo", "updateFile"];
    // 5,000 updates at 1,000 a second make a storm of about five seconds.
    const simulator = { history, latency: 0, storm: { updates, perSecond: 1000, kinds } };
    // Each call builds the page and starts a host and a browser with an empty profile, so the
    // second round finds no browser cache from the first.
    const found = await measureInPage<Conversation>("conversation.ts", { simulator });
    const tell = (what: string, value: string, target?: string) =>
      results.push({ what: `${history.toLocaleString("en")} messages, ${what}`, value, target });
    // The median shows the usual case and the maximum the worst one; times of 10, 12 and 90 ms
    // give a median of 12 and at most 90.
    const tellTime = (what: string, times: readonly number[], target?: string) =>
      tell(what, `${format(median(times), "ms")}, at most ${format(Math.max(...times), "ms")}`, target);

    tellTime("tap to first picture", found.opened, "under 100 ms");
    tellTime("tap to a message in the middle", found.jumped);
    tellTime("sent to drawn", found.received);
    const { storm, scrolled } = found;
    tell("longest frame in 1,000 updates a second", format(storm.longestFrame, "ms"), "under 50 ms");
    tell("frames over 50 ms in them", `${storm.longFrames} in ${storm.seconds.toFixed(1)} s`, "0");
    tell("rows that changed", `${storm.changedRows} of ${storm.rows}`);
    // The rows below are about scrolling through a long history, so the short one ends here.
    if (history === 100) continue;
    tell(
      "scrolled through",
      `${format(scrolled.messages, "messages")}, down and up, in ${scrolled.seconds.toFixed(1)} s`,
    );
    tell("tasks over 50 ms while scrolling", `${scrolled.longTasks}`, "0");
    tell(
      "longest frame while scrolling, with drawing",
      `${format(scrolled.longestFrame, "ms")}, ${scrolled.longFrames} over 50 ms`,
    );
    tell("worst shift of a text meanwhile", `${scrolled.worstShift.toFixed(1)} px`, "at most 1 px");
    tell("elements in the page at most", format(scrolled.mostNodes, ""));
    tell("memory after 2,000 and all messages", scrolled.memory.map((used) => format(used, "MB")).join(", "));
  }
  return results;
}
