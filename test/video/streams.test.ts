/*
 * Checks how a file that is still downloading is sent over HTTP to players that ask for ranges of
 * it. `openFilm` starts a simulated account on a temporary folder, and its `open` gives each
 * player a stream and a server of its own for the same file. Most tests then fetch ranges with
 * `get` and compare them with the film's real bytes or with the state of the download. Whatever
 * was started puts its undoing into `releases`.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, expect, test } from "vitest";
import { type PartSource, sendStream } from "../../host/server/sendStream.ts";
import type { FileStore } from "../../simulator/core/FileStore.ts";
import { DiskFileStore } from "../../simulator/DiskFileStore.ts";
import { sample } from "../../simulator/media/sample.ts";
import { stretchFilm } from "../../simulator/media/stretchFilm.ts";
import type { SimulatorOptions } from "../../simulator/SimulatorOptions.ts";
import { SimulatedAccount } from "../chat/SimulatedAccount.ts";

const mebi = 1024 * 1024;
const size = 24 * mebi;
/**
 * Undone from last to first after each test: servers close before the account, and the account
 * before its folder is deleted.
 */
const releases: (() => void)[] = [];

afterEach(() => {
  for (const release of releases.splice(0).reverse()) release();
});

/** Disk files for an account that believes to live elsewhere. */
function storeIn(root: string): FileStore {
  // The root is put in front of each path on the way to the disk, so the account's own paths never
  // contain it.
  const disk = new DiskFileStore();
  return {
    read: (path) => disk.read(root + path),
    write: (path, bytes) => disk.write(root + path, bytes),
    writePart: (path, bytes, offset) => disk.writePart(root + path, bytes, offset),
    remove: (path) => disk.remove(root + path),
  };
}

async function serve(source: PartSource): Promise<string> {
  const server: Server = createServer((request, response) => {
    void sendStream(request, response, size, source);
  });
  // Port 0 lets the system choose a free one, so several servers can run side by side.
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  releases.push(() => {
    server.close();
    // `close` only stops new connections; those that a player keeps open have to be ended too.
    server.closeAllConnections();
  });
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

/** The demo's large film, none of which is here yet. */
async function openFilm(answers: SimulatorOptions["answers"]) {
  const root = mkdtempSync(join(tmpdir(), "zelk-stream-"));
  releases.push(() => rmSync(root, { recursive: true, force: true, maxRetries: 5 }));
  const simulated = await SimulatedAccount.start({ files: storeIn(root), answers });
  releases.push(() => simulated.close());
  const { td, files } = simulated.account;
  const { messages } = await td.query({
    "@type": "searchMessages",
    query: "crossing",
    filter: { "@type": "searchMessagesFilterVideo" },
    limit: 1,
  });
  const content = messages[0]!.content;
  // Also narrows the type, so that the video's file can be read below.
  if (content["@type"] !== "messageVideo") throw new Error("No film");
  const fileId = content.video.video.id;
  const open = async () => {
    const stream = files.stream(fileId);
    const address = await serve(async (start, end, signal) => {
      const part = await stream.file.read(start, end, signal);
      // The part's path is the account's, without the root, but `sendStream` reads from the real
      // disk. A missing part is passed on as it is.
      return part && { ...part, path: root + part.path };
    });
    return { address, stream };
  };
  return { simulated, td, fileId, open };
}

/**
 * The range has no end, as when a player asks for everything from a position on; how much comes is
 * up to the server.
 */
const get = (address: string, start: number, signal?: AbortSignal) =>
  fetch(address, { headers: { range: `bytes=${start}-` }, signal });

test("sends only bytes that are there, wherever players jump while a slow and unreliable line loads", async () => {
  const film = await openFilm({ downloadFile: { takes: 20, refused: 0.3 } });
  // Built apart from the download, so bytes from a hole in the unfinished file would show as a
  // difference.
  const original = Buffer.from(stretchFilm(await sample("videos/crossing.mp4").read(), size));
  const players = await Promise.all([film.open(), film.open()]);
  const look = async ({ address }: { address: string }, starts: readonly number[]) => {
    for (const start of starts) {
      // Somebody who drags the slider leaves most answers unread.
      const left = new AbortController();
      // Being aborted rejects this request, which is expected; without the catch it would fail the
      // test.
      const passing = get(address, size - start - 1, left.signal).catch(() => {});
      await new Promise((resolve) => setTimeout(resolve, 5));
      left.abort();
      await passing;
      const answer = await get(address, start);
      expect(answer.status).toBe(206);
      const bytes = Buffer.from(await answer.arrayBuffer());
      // An answer holds at most 2 MiB: from 20 MiB + 17 on there is more left, so 2 MiB come, but
      // 100,000 bytes before the end just those come.
      expect(bytes.length).toBe(Math.min(2 * mebi, size - start));
      expect(bytes.compare(original, start, start + bytes.length)).toBe(0);
    }
  };
  // Both players read at once, each with its own jumps, so they compete for the same download.
  await Promise.all([
    look(players[0]!, [0, 20 * mebi + 17, 5 * mebi, size - 100_000]),
    look(players[1]!, [9 * mebi + 1, 0, 21 * mebi]),
  ]);
});

test("the last player of a file ends its download, not the first", async () => {
  const { open, td, fileId } = await openFilm({ downloadFile: { takes: 2000 } });
  const isLoading = async () =>
    (await td.query({ "@type": "getFile", file_id: fileId })).local.is_downloading_active;
  const [first, second] = [await open(), await open()];
  // Both answers have begun before either player leaves, so the download really has two users.
  const [one, other] = [await get(first.address, 0), await get(second.address, 10 * mebi)];
  await one.body?.cancel();
  first.stream.dispose();
  // The first player is gone, but the second still holds its stream, so loading must go on.
  expect(await isLoading()).toBe(true);
  second.stream.dispose();
  expect(await isLoading()).toBe(false);
  await other.body?.cancel();
});

test.each(["stays open", "closes"])(
  "who waits for the whole file gets it after the player's part, whether that player %s",
  async (then) => {
    const { open, simulated, fileId } = await openFilm({ downloadFile: { takes: 30 } });
    const { address, stream } = await open();
    const playing = get(address, 20 * mebi);
    // Not awaited yet: the wish for the whole file has to exist while the player's part is being
    // loaded.
    const whole = simulated.account.files.path(fileId);
    await (await playing).arrayBuffer();
    // The player has its part from 20 MiB on, but the file isn't complete, so there is no path to
    // give out.
    expect(simulated.account.files.cachedPath(fileId)).toBeUndefined();
    // In one case the player's stream goes while the other wish is still pending, which must not
    // end the download for both.
    if (then === "closes") stream.dispose();
    expect(await whole).toMatch(/large crossing\.mp4$/);
  },
);

test("says after some attempts that a file is refused, to the player and to who waits for all of it", async () => {
  const { open, simulated, fileId } = await openFilm({ downloadFile: { takes: 0, refused: 1 } });
  const { address, stream } = await open();
  // Asked for before the player's request, so both are waiting when the refusals come.
  const whole = simulated.account.files.path(fileId);
  expect((await get(address, 0)).status).toBe(503);
  stream.dispose();
  expect(await whole).toBeUndefined();
});

test("says that nothing comes, and breaks off what it had begun", async () => {
  const silent = await serve(async () => null);
  expect((await get(silent, 0)).status).toBe(503);
  // The length is known without any part being there, so a HEAD request is answered even by this
  // source.
  expect((await fetch(silent, { method: "HEAD" })).headers.get("content-length")).toBe(String(size));

  const file = join(mkdtempSync(join(tmpdir(), "zelk-part-")), "film");
  releases.push(() => rmSync(join(file, ".."), { recursive: true }));
  await new DiskFileStore().write(file, new Uint8Array(1000));
  // Gives the first 1000 bytes and then nothing. The answer has already begun by then, so its
  // status can't tell of the failure; only a broken connection keeps the reader from taking 1000
  // bytes for all of it.
  const short = await serve(async (start) => (start === 0 ? { path: file, length: 1000 } : null));
  await expect(get(short, 0).then((answer) => answer.arrayBuffer())).rejects.toThrow();
});
