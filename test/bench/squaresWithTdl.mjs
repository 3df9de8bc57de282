// The same work done by the npm package `tdl`, in a Node process of its own.
import { getTdjson } from "prebuilt-tdlib";
import * as tdl from "tdl";

tdl.configure({ tdjson: getTdjson(), verbosityLevel: 1 });
const client = tdl.createBareClient();
const [count, atOnce] = process.argv.slice(2).map(Number);

async function askInTurn(first, end) {
  for (let x = first; x < end; x += atOnce) await client.invoke({ _: "testSquareInt", x: x % 1000 });
}

// The first round only warms up.
for (const size of [atOnce, count]) {
  const start = performance.now();
  await Promise.all(Array.from({ length: atOnce }, (_, index) => askInTurn(index, size)));
  if (size === count) console.log(performance.now() - start);
}
process.kill(process.pid, "SIGKILL");
