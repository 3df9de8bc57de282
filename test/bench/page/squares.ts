import { openClient } from "./openClient.ts";

const client = await openClient();

/** Milliseconds until the library answered so many requests, with some thousands of them under way. */
async function measure(count: number, atOnce: number): Promise<number> {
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

Object.assign(globalThis, { measure });
