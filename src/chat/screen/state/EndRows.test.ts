import { expect, it } from "vitest";
import { MessageWindow } from "../../model/state/MessageWindow.ts";
import { failedEnd } from "../../model/state/WindowEnd.ts";
import { EndRows } from "./EndRows.ts";

it.each([
  ["a member", true, false, 1],
  ["a visitor", false, true, 1],
  ["somebody who was removed", false, false, 0],
])("offers %s to ask again for refused messages, if that can help", (_who, isMember, canJoin, count) => {
  const olderEnd = failedEnd(new Error("Can't access the chat"), { state: "more" });
  const newerEnd = { state: "complete" } as const;
  const ends = new EndRows({ window: new MessageWindow(), isMember, canJoin, olderEnd, newerEnd });
  ends.update([]);
  expect(ends.rows).toHaveLength(count);
});
