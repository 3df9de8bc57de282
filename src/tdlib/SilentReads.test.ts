import { expect, test } from "vitest";
import { SilentReads } from "./SilentReads.ts";

test("what was taken for read too early counts again, and who asks once more hears nothing", () => {
  const reads = new SilentReads();
  const mainList = { "@type": "chatListMain" } as const;
  const leave = (left_count: number) =>
    reads.read({
      "@type": "zelkReadSilently",
      chat_id: 1,
      message_id: 7,
      unread_count: 65,
      left_count,
      is_muted: false,
      chat_lists: [mainList],
    });
  const shown = (unread_count: number) => ({
    "@type": "updateChatReadInbox",
    chat_id: 1,
    last_read_inbox_message_id: 7,
    unread_count,
  });
  expect(leave(50)).toEqual([shown(50)]);
  expect(leave(50)).toEqual([]);
  expect(leave(65)).toEqual([shown(65)]);
  // Nobody left more unread than Telegram counts.
  expect(leave(70)).toEqual([]);
});
