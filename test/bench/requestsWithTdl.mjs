// The same work as `page/requests.ts`, done by the npm package `tdl` in a Node process.
import { getTdjson } from "prebuilt-tdlib";
import * as tdl from "tdl";

const count = 100_000;
const atOnce = 5000;
const runs = 5;

tdl.configure({ tdjson: getTdjson(), verbosityLevel: 1 });
const client = tdl.createBareClient();

async function askInTurn(first) {
  for (let x = first; x < count; x += atOnce) await client.invoke({ _: "testSquareInt", x: x % 1000 });
}

const times = [];
// The first round only warms up.
while (times.length <= runs) {
  const start = performance.now();
  await Promise.all(Array.from({ length: atOnce }, (_, index) => askInTurn(index)));
  times.push(performance.now() - start);
}
process.stdout.write(JSON.stringify(times.slice(1)), () => process.kill(process.pid, "SIGKILL"));
