/*
 * Times 100,000 tiny requests to the library with up to 5000 under way, five times over. One round
 * before them isn't kept, so warming up doesn't count.
 */
import type { TdClient } from "../../../src/tdlib/TdClient.ts";
import { report } from "./report.ts";

const count = 100_000;
const atOnce = 5000;
const runs = 5;

await report(async (client) => {
  await client.start();
  await measure(client);
  const times: number[] = [];
  while (times.length < runs) times.push(await measure(client));
  return times;
});

/** Milliseconds until the library answered all requests, with some thousands of them under way. */
async function measure(client: TdClient): Promise<number> {
  // One of 5000 chains, each waiting for its answer before it asks again. Chain 3 asks 3, 5003 and
  // so on to 95,003: 20 requests, and no number falls to two chains.
  const askInTurn = async (first: number) => {
    for (let x = first; x < count; x += atOnce) {
      const reply = await client.query({ "@type": "testSquareInt", x: x % 1000 });
      if (reply.value !== (x % 1000) ** 2) throw new Error("A wrong answer");
    }
  };
  const start = performance.now();
  await Promise.all(Array.from({ length: atOnce }, (_, index) => askInTurn(index)));
  return performance.now() - start;
}
