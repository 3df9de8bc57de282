import { expect, onTestFinished, test, vi } from "vitest";
import { startTestClient } from "../testing/startTestClient.ts";
import { followNetwork } from "./followNetwork.ts";

const text = { "@type": "messageText" };
const photo = { "@type": "messagePhoto" };
const sent = (old_message_id: number) => ({
  "@type": "updateMessageSendSucceeded",
  message: { "@type": "message", id: 100 + old_message_id, chat_id: 7 },
  old_message_id,
});

test.each([
  { name: "texts that don't arrive", content: text, news: [], count: 1 },
  { name: "one of them", content: text, news: [sent(1)], count: 1 },
  { name: "nothing, when they all arrive", content: text, news: [sent(1), sent(2)], count: 0 },
  { name: "nothing, as long as files may be on their way", content: photo, news: [], count: 0 },
])("opens new connections for $name", async ({ content, news, count }) => {
  const { client, library, platform } = await startTestClient();
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  followNetwork(platform.networkChanges, client);
  for (const id of [1, 2]) {
    const sending_state = { "@type": "messageSendingStatePending" };
    library.push({
      "@type": "updateNewMessage",
      message: { "@type": "message", id, chat_id: 7, content, sending_state },
    });
  }
  for (const update of news) library.push(update);
  vi.advanceTimersByTime(60_000);
  expect(library.requests("setNetworkType")).toHaveLength(count);
});
