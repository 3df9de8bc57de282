/*
 * Checks that several programs on one machine hear each other's calls through sockets in a shared
 * folder, and that a call is taken by just one of those it rings in. Each test gets a fresh
 * folder, so that demos that happen to run on the machine don't mix in. Whatever a test opens is
 * registered with its closing function, which the hook runs before it removes the folder.
 */
import { spawnSync } from "node:child_process";
import { mkdtempSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { connect, createServer } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test } from "vitest";
import type * as td from "../protocol/generated/td.ts";
import type { CallNews } from "./core/CallLine.ts";
import { SocketCallLine } from "./SocketCallLine.ts";
import { SimulatorClient } from "./testing/SimulatorClient.ts";
import { idOf } from "./world/people.ts";

let folder: string;
const ends: (() => void)[] = [];
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "zelk-calls-"));
});
// Taking the functions out with splice empties the list for the next test, which would otherwise
// close these lines again.
afterEach(() => {
  for (const end of ends.splice(0)) end();
  rmSync(folder, { recursive: true });
});

function newLine(): SocketCallLine & { readonly heard: string[] } {
  const heard: string[] = [];
  const line = Object.assign(new SocketCallLine(folder), { heard });
  line.listen(({ id }) => heard.push(id));
  ends.push(() => line.close());
  return line;
}
const news = (id: string): CallNews => ({ id, what: "heard" });

test("programs hear each other while others come, end and break off", async () => {
  const [first, second, third] = [newLine(), newLine(), newLine()];
  // Whichever of the three comes first in the folder gets the broken connections.
  const [name = ""] = readdirSync(folder);
  first.send(news("a"));
  await expect.poll(() => [second.heard, third.heard]).toEqual([["a"], ["a"]]);

  // The first text ends without a line break, the second is a whole line that isn't JSON. Neither
  // may reach a listener or stop the line.
  for (const text of ['{"id":"half', "half\n"]) {
    const broken = connect(join(folder, name));
    // Waits until the text is written, as destroying the socket earlier could drop it.
    await new Promise<void>((resolve) => broken.write(text, () => resolve()));
    broken.destroy();
  }
  // It takes connections and cuts them off.
  const rude = createServer((socket) => socket.destroy()).listen(join(folder, `${process.pid}-rude`));
  ends.push(() => rude.close());
  // What is left of one that was killed.
  const dead = `${spawnSync("true").pid}-dead`;
  // spawnSync returns after its process has ended, so the number in this name belongs to no
  // running program. A plain file will do, because leftovers are judged by name.
  writeFileSync(join(folder, dead), "");
  first.close();
  // Every round also meets the closed line, the rude server and the dead file. The third must
  // still get all 50, which makes 51 with the first "a".
  for (let count = 0; count < 50; count += 1) second.send(news("b"));
  await expect.poll(() => third.heard).toHaveLength(51);

  const late = newLine();
  third.send(news("c"));
  // The second doesn't hear its own "b", and the late one hears only what was sent after it
  // joined. Its start also cleared the dead name away.
  await expect.poll(() => [second.heard, late.heard]).toEqual([["a", "c"], ["c"]]);
  expect(readdirSync(folder)).not.toContain(dead);
});

test("a call that rings in two programs is talked in one, and the other one is free", async () => {
  const clients = await Promise.all(
    [0, 1, 2].map(() => SimulatorClient.signedIn({ calls: new SocketCallLine(folder) })),
  );
  for (const client of clients) ends.push(() => client.close());
  const [caller, quick, slow] = clients as [SimulatorClient, SimulatorClient, SimulatorClient];
  const state = (client: SimulatorClient) => client.all("updateCall").at(-1)?.call.state["@type"];
  const protocol: td.callProtocol = {
    "@type": "callProtocol",
    udp_p2p: true,
    udp_reflector: true,
    min_layer: 65,
    max_layer: 92,
    library_versions: ["1"],
  };
  await caller.ask("createCall", { user_id: idOf("ana"), protocol, is_video: false });
  const { call } = await quick.until("updateCall");
  // Without this wait the call could be accepted before it rang here, and the test wouldn't show a
  // ringing call being taken back.
  await slow.until("updateCall");
  await quick.ask("acceptCall", { call_id: call.id, protocol });
  await expect
    .poll(() => clients.map(state))
    .toEqual(["callStateReady", "callStateReady", "callStateDiscarded"]);
  expect(clients.flatMap(({ faults }) => faults)).toEqual([]);
});
