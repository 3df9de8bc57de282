import { expect, it } from "vitest";
import { TabBarVisibility } from "./TabBarVisibility.ts";

it("tells once, afterwards, of all that changed at the same time", async () => {
  const visibility = new TabBarVisibility();
  let notifications = 0;
  visibility.addListener(() => notifications++);

  visibility.setDepth(0, 1);
  visibility.retainChatSuppression();
  visibility.retainChatSuppression();
  for (let i = 0; i < 3; i++) visibility.releaseChatSuppression();
  expect(notifications).toBe(0);
  await Promise.resolve();
  expect(notifications).toBe(1);
  expect(visibility.chatSuppressionCount).toBe(0);

  visibility.setDepth(0, 1);
  visibility.releaseChatSuppression();
  await Promise.resolve();
  expect(notifications).toBe(1);
});
