/*
 * Measures three storms of updates, one after another on the same client: how many came, how long
 * they took and the longest block of the page. The client must be signed in and have asked for its
 * chats first, so that this work stays out of the storms.
 */
import type { TdClient } from "../../../src/tdlib/TdClient.ts";
import { report } from "./report.ts";
import { watchBlocks } from "./watchBlocks.ts";

const runs = 3;

export interface Storm {
  readonly updates: number;
  /** From the first update to the last, as a subscriber sees them. */
  readonly milliseconds: number;
  readonly longestBlock: number;
}

await report(async (client) => {
  await client.start();
  while ((await client.query({ "@type": "getAuthorizationState" }))["@type"] !== "authorizationStateReady") {
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
  await client.query({ "@type": "getChats", limit: 100_000 });
  const storms: Storm[] = [];
  while (storms.length < runs) storms.push(await storm(client));
  return storms;
});

async function storm(client: TdClient): Promise<Storm> {
  let updates = 0;
  let first = 0;
  let last = 0;
  const subscription = client.subscribe().listen(() => {
    last = performance.now();
    // Set by the first update alone. Without updates both times stay 0, and a single update gives
    // 0 ms as well.
    first ||= last;
    updates += 1;
  });
  // Begins before the request, so blocks from the very first updates count.
  const longestBlock = watchBlocks();
  // The simulator's storm; the answer comes behind it.
  await client.query({ "@type": "testGetDifference" });
  subscription.dispose();
  return { updates, milliseconds: last - first, longestBlock: longestBlock() };
}
