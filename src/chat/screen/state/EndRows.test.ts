import { expect, it } from "vitest";
import { MessageWindow } from "../../model/state/MessageWindow.ts";
import { failedEnd } from "../../model/state/WindowEnd.ts";
import { EndRows } from "./EndRows.ts";

it.each([
  ["a visitor", false, true, "Can't access the chat", 1],
  ["somebody who was removed", false, false, "Can't access the chat", 0],
  ["somebody who was removed and has no line", false, false, "Request aborted", 1],
])(
  "offers %s to ask again for refused messages, if that can help",
  (_who, isMember, canJoin, reason, count) => {
    const olderEnd = failedEnd(new Error(reason), { state: "more" });
    const newerEnd = { state: "complete" } as const;
    const ends = new EndRows({ window: new MessageWindow(), isMember, canJoin, olderEnd, newerEnd });
    ends.update([]);
    expect(ends.rows).toHaveLength(count);
  },
);
