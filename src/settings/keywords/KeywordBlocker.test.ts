/*
 * Tests which texts the rules of a KeywordBlocker meet, that costly expressions stay within
 * bounds, and how its list is kept in storage and filled from the web. Preferences live in memory
 * and the web is a function that answers from local variables, so a test steers both directly.
 */
import { expect, it, test } from "vitest";
import { processorTime } from "../../../test/support/processorTime.ts";
import { SnapshotPreferences } from "../../platform/Preferences.ts";
import { createTestPlatform } from "../../platform/testing/createTestPlatform.ts";
import { KeywordBlocker } from "./KeywordBlocker.ts";

/**
 * New preferences for each blocker keep the cases apart, and as they hold nothing, filtering is
 * on.
 */
function blockerWith(...rules: string[]): KeywordBlocker {
  const blocker = new KeywordBlocker(new SnapshotPreferences());
  blocker.replaceAll(rules);
  return blocker;
}

test.each([
  ["Airdrop", "FREE AIRDROP now", true],
  ["Airdrop", "free air\u200bdrop", true],
  ["\u200b", "free air\u200bdrop", true],
  ["re:gift\\s+card", "Buy a Gift  Card", true],
  ["regex: gift[\\s-]card", "a gift\u3000card", true],
  ["re:^gift$", "a gift", false],
  ["re:\\u5e7f\\u544a", "这是广告", true],
  ["/Gift/", "gift", false],
  ["/Gift/i", "gift", true],
  ["/Gift/m", "gift", false],
  ["/a/b/", "see a/b", true],
  ["/", "and/or", true],
  ["/half", "a /HALF b", true],
  ["re:", "look: re: this", true],
  ["re:(", "gift (", false],
  ["re:(", "a RE:( b", true],
  ["re:(?=x)", "x", false],
])("the rule %j on %j: %s", (rule, text, isBlocked) => {
  expect(blockerWith(rule).matches(text)).toBe(isBlocked);
});

// Nested or ambiguous repeats, for which a backtracking matcher may try exponentially many ways.
// For "(a+)+$" the "!" at the end of the text rules out a match after each of them.
test.each(["re:(a+)+$", "re:(a|a)*b", "re:((a{0,99}){0,99})b", "re:(a?){240}a{240}", "re:(x+x+)+y"])(
  "%s can't hold the program up",
  (rule) => {
    const blocker = blockerWith(rule);
    // Rules are read at the first match after a change, so the time measured includes parsing the
    // expression.
    const start = processorTime();
    blocker.matches(`${"a".repeat(4000)}!`);
    expect(processorTime() - start).toBeLessThan(1000);
  },
);

it("keeps the first spelling of a rule, in storage too, and tells of real changes only", async () => {
  // Comes out as "Spam" and "scam": blanks are trimmed, the empty rule goes, and "spam" yields to
  // the earlier spelling.
  const preferences = new SnapshotPreferences({ spamBlockKeywords: [" Spam", "", "spam", "scam "] });
  const blocker = new KeywordBlocker(preferences);
  let changes = 0;
  blocker.addListener(() => {
    changes += 1;
  });
  // This and the next three calls ask for what already holds, so listeners hear nothing.
  blocker.add("SCAM ");
  blocker.remove("other");
  blocker.setFilteringEnabled(true);
  blocker.ensureStarterKeywords();
  expect([blocker.keywords, changes]).toEqual([["Spam", "scam"], 0]);
  blocker.remove("SPAM");
  expect([preferences.getStringList("spamBlockKeywords"), changes]).toEqual([["scam"], 1]);
  blocker.setFilteringEnabled(false);
  // "scam" is still in the list; the text passes because filtering is off.
  expect([blocker.matches("a scam"), changes]).toEqual([false, 2]);
});

it("adds what a downloaded list has more", async () => {
  // Three rules remain: the comments and the empty line drop out, " Spam " repeats "spam", and
  // "[ad]" is an ordinary keyword.
  let document = "# list\r\n\r\nspam\n  // comment\n Spam \nscam\n[ad]";
  let status = 200;
  const { http } = createTestPlatform({
    http: () => ({ status, bytes: new TextEncoder().encode(document) }),
  });
  const blocker = new KeywordBlocker(new SnapshotPreferences());
  blocker.setListUrl(" https://lists.test/rules ");
  // The awaits run in turn, so the second download finds all three rules there and adds none.
  expect([await blocker.refreshFromUrl(http), await blocker.refreshFromUrl(http)]).toEqual([3, 0]);
  // Assigns the outer variable, which the web function reads at each request. The first two begin
  // like markup and the third parses as JSON, so all are refused and the list stays as it is.
  for (document of ["<!doctype html>\n<p>\nhello", "<?xml version='1'?>\n<rss>\nhello", '{\n"hello": 1\n}'])
    await expect(blocker.refreshFromUrl(http)).rejects.toThrow();
  expect(blocker.keywords).toEqual(["spam", "scam", "[ad]"]);
  status = 404;
  await expect(blocker.refreshFromUrl(http)).rejects.toThrow("HTTP 404");
  // Refused for its protocol before anything is requested: the status is still 404, yet the
  // message is another.
  blocker.setListUrl("file:///etc/passwd");
  await expect(blocker.refreshFromUrl(http)).rejects.toThrow("This isn’t a web address");
});
