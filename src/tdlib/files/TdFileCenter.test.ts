import { afterEach, describe, expect, test, vi } from "vitest";
import { startTestClient } from "../testing/startTestClient.ts";
import type { PictureWish } from "./PictureQueue.ts";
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

describe("pictures that views would like to show", () => {
  const start = async () => {
    vi.useFakeTimers();
    const { files, library } = await setup();
    const asked = () => library.requests("downloadFile").map(({ file_id }) => file_id);
    const want = (id: number, wish: Partial<PictureWish> = {}) =>
      files.path(id, { left: new AbortController().signal, ...wish });
    /** So many seconds after they were asked for. */
    const arrive = async (seconds: number, ...ids: number[]) => {
      for (const id of ids) library.push(update(file(id, { is_downloading_active: true })));
      await vi.advanceTimersByTimeAsync(seconds * 1000);
      for (const id of ids) library.push(update(done(id)));
      await vi.advanceTimersByTimeAsync(0);
    };
    return { files, library, asked, want, arrive };
  };

  test("come by turns on a slow line: first small ones, and what can be seen; never what was left", async () => {
    const { files, asked, want, arrive } = await start();
    const scrolling = new AbortController();
    for (let id = 1; id <= 40; id += 1) void want(id, { left: scrolling.signal, isSmall: true });
    await vi.advanceTimersByTimeAsync(0);
    expect(asked()).toEqual([1, 2, 3, 4]);
    scrolling.abort();
    void want(50);
    void want(51, { isSmall: true, isInSight: () => false });
    const seen = want(52, { isSmall: true });
    void want(53, { isSmall: true });
    await arrive(6, 1, 2, 3, 4);
    expect(asked().slice(4)).toEqual([52, 53]);
    await arrive(6, 52, 53);
    await expect(seen).resolves.toBe("/files/52");
    expect(asked().slice(6)).toEqual([50]);
    // Whoever saves one doesn't wait.
    void files.path(51);
    expect(asked().slice(7)).toEqual([51]);
  });

  test("soon come all at once on a quick line, and a refused one holds up nobody", async () => {
    const { library, asked, want, arrive } = await start();
    library.answer("downloadFile", ({ file_id }) =>
      file_id! < 4 ? { "@type": "error", code: 400, message: "FILE_ID_INVALID" } : file(file_id!, {}),
    );
    for (let id = 1; id <= 60; id += 1) void want(id, { isSmall: true });
    await vi.advanceTimersByTimeAsync(0);
    for (let round = 0; round < 4; round += 1) await arrive(0.1, ...(asked().slice(3) as number[]));
    expect(asked()).toHaveLength(60);
  });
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
