/*
 * Drives the jump with fake timers against one shared target whose `unread` field plays the list's
 * state, so that both the alternation and the wait for loading are checked without real delays.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { FirstUnreadJump } from "./FirstUnreadJump.ts";

const target = {
  unread: null as number | null,
  firstUnreadOffset: () => target.unread,
  canScroll: () => true,
  scrollTo: vi.fn(),
  loadMore: vi.fn(),
};

beforeEach(() => {
  vi.useFakeTimers();
  target.scrollTo.mockClear();
  target.loadMore.mockClear();
});
afterEach(() => vi.useRealTimers());

it("goes to the first unread chat and to the top in turns", () => {
  target.unread = 200;
  const jump = new FirstUnreadJump(target);
  for (let request = 0; request < 3; request++) {
    jump.begin(true);
    // The first try comes after 35 ms and succeeds, so 100 ms complete one request.
    vi.advanceTimersByTime(100);
  }
  expect(target.scrollTo.mock.calls).toEqual([[200], [0], [200]]);
});

it("loads chats until the unread one comes, and gives up after a while", () => {
  target.unread = null;
  const jump = new FirstUnreadJump(target);
  jump.begin(true);
  vi.advanceTimersByTime(200);
  expect(target.loadMore).toHaveBeenCalled();
  expect(target.scrollTo).not.toHaveBeenCalled();
  target.unread = 900;
  jump.tryNow();
  expect(target.scrollTo.mock.calls).toEqual([[900]]);

  target.unread = null;
  jump.begin(true);
  // The jump gives up at the 161st timer run, after 161 × 35 = 5635 ms, and settles for the top.
  vi.advanceTimersByTime(10_000);
  expect(target.scrollTo.mock.calls).toEqual([[900], [0]]);
});
