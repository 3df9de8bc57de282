import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as delay } from "node:timers/promises";
import { afterAll, expect, test } from "vitest";
import { bundleModule } from "../../test/support/bundleModule.ts";
import { PreferenceStore } from "./PreferenceStore.ts";

const folder = mkdtempSync(join(tmpdir(), "zelk-preferences-"));
afterAll(() => rmSync(folder, { recursive: true, force: true }));

function newFile(): string {
  return join(mkdtempSync(join(folder, "store-")), "preferences.json");
}

test("the last of several writes at once wins, and a new store reads it", async () => {
  const file = newFile();
  const store = new PreferenceStore(file);
  const first = store.write({ a: 1, gone: "x" });
  const second = store.write({ a: 2, list: ["0", "2"] });
  await Promise.all([first, second, store.write({ gone: null, real: 1.5 })]);
  expect(new PreferenceStore(file).snapshot()).toEqual({ a: 2, list: ["0", "2"], real: 1.5 });
});

test("a write that fails says so, and the next one brings its values along", async () => {
  const file = newFile();
  const store = new PreferenceStore(file);
  // A directory in the file's place refuses it as a full disk does.
  mkdirSync(join(file, "blocked"), { recursive: true });
  await expect(store.write({ first: 1 })).rejects.toThrow();
  rmSync(file, { recursive: true });
  await store.write({ second: 2 });
  expect(new PreferenceStore(file).snapshot()).toEqual({ first: 1, second: 2 });
});

test("a damaged file is not taken for an empty one", () => {
  const file = newFile();
  writeFileSync(file, '{"accounts":["0"');
  expect(() => new PreferenceStore(file)).toThrow("is damaged");
});

test("keeps every acknowledged write when its process is killed at any moment", async () => {
  const source = join(folder, "writer.ts");
  const store = JSON.stringify(join(import.meta.dirname, "PreferenceStore.ts"));
  // Starting a process takes longest, so each writes many files at once.
  writeFileSync(
    source,
    `import { writeSync } from "node:fs";
     import { PreferenceStore } from ${store};
     const filling = "x".repeat(50_000);
     for (const [index, file] of process.argv.slice(2).entries()) void fill(index, new PreferenceStore(file));

     async function fill(index, store) {
       // Two writes are always under way, as in a busy program.
       const write = async (count) => {
         await store.write({ count, ["filling" + (count % 4)]: filling + count });
         writeSync(1, index + " " + count + "\\n");
       };
       const start = store.snapshot().count ?? 0;
       let last = write(start + 1);
       for (let count = start + 2; ; count += 1) {
         const next = write(count);
         await last;
         last = next;
       }
     }`,
  );
  const writer = await bundleModule(source, folder);

  const killMany = async (times: number) => {
    const files = Array.from({ length: 10 }, newFile);
    const acknowledged = files.map(() => 0);
    for (let kill = 0; kill < times; kill += 1) {
      const child = spawn(process.execPath, [writer, ...files]);
      let output = "";
      child.stdout.on("data", (text) => {
        output += text;
      });
      const ended = once(child, "close");
      while (new Set(output.match(/^\d+ /gm)).size < files.length) await once(child.stdout, "data");
      await delay(Math.random() * 40);
      child.kill("SIGKILL");
      await ended;
      for (const [, index, count] of output.matchAll(/(\d+) (\d+)\n/g))
        acknowledged[Number(index)] = Number(count);
      for (const [index, file] of files.entries()) {
        const stored = JSON.parse(readFileSync(file, "utf8"));
        expect(stored.count).toBeGreaterThanOrEqual(acknowledged[index]!);
        expect(stored[`filling${stored.count % 4}`]).toBe("x".repeat(50_000) + stored.count);
      }
    }
    for (const file of files) {
      new PreferenceStore(file);
      expect(readdirSync(join(file, ".."))).toEqual(["preferences.json"]);
    }
  };
  await Promise.all([killMany(10), killMany(10)]);
});

test("what waits to be sent is found where the data directory lies now", async () => {
  const store = new PreferenceStore(newFile());
  const entry = (folder: string) => JSON.stringify({ path: `${folder}upload-x1/trip.jpg` });
  await store.write({ "account.0.outbox.1": entry("/home/ana/zelk/temporary/"), other: 1 });
  const folder = '/home/"ana\\b" $& co/temporary/';
  await store.renamePath("/home/ana/zelk/temporary/", folder);
  expect(store.snapshot()).toEqual({ "account.0.outbox.1": entry(folder), other: 1 });
});
