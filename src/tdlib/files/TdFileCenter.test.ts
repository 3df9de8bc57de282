import { afterEach, expect, test, vi } from "vitest";
import { startTestClient } from "../testing/startTestClient.ts";
import { TdFileCenter } from "./TdFileCenter.ts";
import type { TdFileProgress } from "./TdFileProgress.ts";

const file = (id: number, local: object, size = 1000) => ({
  "@type": "file",
  id,
  size,
  expected_size: size,
  local: { "@type": "localFile", path: "", downloaded_prefix_size: 0, downloaded_size: 0, ...local },
});
const done = (id: number, path = `/files/${id}`) =>
  file(id, { path, is_downloading_completed: true, downloaded_size: 1000 });
const update = (value: object) => ({ "@type": "updateFile", file: value });

async function setup() {
  const test = await startTestClient();
  test.library.answer("downloadFile", (request) => file(request.file_id ?? 0, {}));
  const lost = new Set<string>();
  return {
    ...test,
    lost,
    files: new TdFileCenter(test.client.activeAccount, async (path) => !lost.has(path)),
  };
}

afterEach(() => vi.useRealTimers());

test("many views share one download for each file", async () => {
  const { files, library } = await setup();
  const paths = Array.from({ length: 500 }, (_, index) => files.path((index % 200) + 1));
  expect(library.requests("downloadFile")).toHaveLength(200);
  await new Promise((resolve) => setTimeout(resolve));
  for (let id = 1; id <= 200; id += 1) library.push(update(done(id)));
  expect(new Set(await Promise.all(paths)).size).toBe(200);
  expect(files.cachedPath(7)).toBe("/files/7");
  await files.path(7);
  expect(library.requests("downloadFile")).toHaveLength(200);
});

test("what was scrolled past isn't loaded, and what came into sight last is next", async () => {
  vi.useFakeTimers();
  const { files, library } = await setup();
  const scroll = new AbortController();
  for (let id = 1; id <= 50; id += 1) void files.path(id, scroll.signal);
  await vi.advanceTimersByTimeAsync(0);
  const begun = library.requests("downloadFile").map(({ file_id }) => Number(file_id));
  void files.path(begun[0]!);
  scroll.abort();
  const shown = files.path(60, new AbortController().signal);
  await vi.advanceTimersByTimeAsync(1000);
  expect(library.requests("cancelDownloadFile").map(({ file_id }) => file_id)).toEqual(
    begun.slice(1).reverse(),
  );
  expect(library.requests("downloadFile").map(({ file_id }) => file_id)).toEqual([...begun, 60]);
  library.push(update(done(60)));
  await expect(shown).resolves.toBe("/files/60");
});

test("a file that is there already answers from the reply", async () => {
  const { files, library } = await setup();
  library.answer("downloadFile", done(5));
  await expect(files.path(5)).resolves.toBe("/files/5");
});

test("a download goes on for an account that the user has left", async () => {
  const { files, library, client } = await setup();
  const path = files.path(8);
  client.setActive(client.addSlot());
  library.push(update(done(8, "/files/of-the-other")), 2);
  library.push(update(done(8)));
  await expect(path).resolves.toBe("/files/8");
});

test("a path is forgotten when TDLib deleted the file", async () => {
  const { files, library } = await setup();
  void files.path(6);
  library.push(update(done(6)));
  expect(files.cachedPath(6)).toBe("/files/6");
  library.push(update(file(6, { path: "", is_downloading_completed: false })));
  expect(files.cachedPath(6)).toBeUndefined();
});

test("a file that somebody deleted behind TDLib's back is fetched again, once for each who asks", async () => {
  const { files, library, lost } = await setup();
  library.answer("downloadFile", done(6));
  await files.path(6);
  lost.add("/files/6");
  expect(await Promise.all([files.path(6), files.path(6)])).toEqual(["/files/6", "/files/6"]);
  expect(library.requests("downloadFile")).toHaveLength(2);
});

test("a wait ends when the download stops, is cancelled, stands still for too long, or the library is lost", async () => {
  vi.useFakeTimers();
  const { files, library } = await setup();
  const stopped = files.path(1);
  library.push(update(file(1, {})));
  library.push(update(file(1, { is_downloading_active: true })));
  library.push(update(file(1, {})));
  await expect(stopped).resolves.toBeUndefined();

  const cancelled = files.path(2);
  files.cancelDownload(2);
  await expect(cancelled).resolves.toBeUndefined();
  expect(library.requests("cancelDownloadFile")).toMatchObject([{ file_id: 2 }]);

  let slow: string | undefined | null = null;
  void files.path(3).then((path) => {
    slow = path;
  });
  for (let size = 100; size <= 500; size += 100) {
    await vi.advanceTimersByTimeAsync(100_000);
    library.push(update(file(3, { is_downloading_active: true, downloaded_size: size })));
  }
  await vi.advanceTimersByTimeAsync(179_000);
  expect(slow).toBeNull();
  await vi.advanceTimersByTimeAsync(1000);
  expect(slow).toBeUndefined();

  library.answer("downloadFile", library.never);
  const lost = files.path(4);
  library.lose();
  await expect(lost).resolves.toBeUndefined();
});

test("a file that the disk had already is there once TDLib has compared it, though it says nothing of that", async () => {
  vi.useFakeTimers();
  const { files, library, client } = await setup();
  let isTold = false;
  client.activeAccount.updates.listen((told) => {
    isTold ||= told["@type"] === "updateFile" && told.file.local.is_downloading_completed;
  });
  const path = files.path(1);
  await vi.advanceTimersByTimeAsync(0);
  const compared = file(1, { path: "/files/1", is_downloading_active: true, downloaded_size: 1000 });
  library.answer("getFile", compared);
  library.push(update(compared));
  await vi.advanceTimersByTimeAsync(2000);
  library.answer("getFile", done(1));
  await vi.advanceTimersByTimeAsync(1000);
  await expect(path).resolves.toBe("/files/1");
  expect(isTold).toBe(true);
  const { length } = library.requests("getFile");
  await vi.advanceTimersByTimeAsync(5000);
  expect(library.requests("getFile")).toHaveLength(length);
});

test("progress starts with the present state and ends complete", async () => {
  const { files, library } = await setup();
  library.answer("getFile", file(9, { downloaded_size: 100, downloaded_prefix_size: 300 }));
  const seen: TdFileProgress[] = [];
  const subscription = files.progress(9).listen((progress) => seen.push(progress));
  await expect.poll(() => seen).toHaveLength(1);
  expect(seen[0]).toMatchObject({ downloadedSize: 300, totalSize: 1000 });
  expect([seen[0]?.fraction, seen[0]?.prefixFraction]).toEqual([0.3, 0.3]);
  library.push(update(file(9, { is_downloading_active: true, downloaded_size: 10 }, 0)));
  expect(seen[1]?.fraction).toBeUndefined();
  files.cancelDownload(9);
  expect(seen[2]).toMatchObject({ isActive: false, downloadedSize: 0 });
  library.push(update(done(9)));
  expect(seen[3]?.fraction).toBe(1);
  // A player went on somewhere else: what is loaded there can't be played from the start.
  library.push(update(file(9, { download_offset: 600, downloaded_size: 700, downloaded_prefix_size: 100 })));
  expect([seen[4]?.fraction, seen[4]?.prefixFraction]).toEqual([0.7, undefined]);
  subscription.dispose();
  library.push(update(done(9)));
  expect(seen).toHaveLength(5);
});
