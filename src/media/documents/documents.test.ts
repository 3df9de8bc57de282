import { beforeEach, expect, test, vi } from "vitest";
import { appOverlay } from "../../components/overlay/Overlay.ts";
import { installPlatform } from "../../platform/Platform.ts";
import { createTestPlatform } from "../../platform/testing/createTestPlatform.ts";
import { TdFileCenter } from "../../tdlib/files/TdFileCenter.ts";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import { DocumentFile } from "./DocumentFile.ts";
import { fileSizeText } from "./fileSizeText.ts";

const open = vi.fn(async () => true);
beforeEach(() => {
  open.mockClear();
  installPlatform(createTestPlatform({ invoke: open }));
});

const file = (downloaded_size: number, local: object) => ({
  "@type": "file",
  id: 5,
  size: 1000,
  expected_size: 1000,
  local: { "@type": "localFile", path: "", downloaded_prefix_size: 0, downloaded_size, ...local },
});
const document = { fileName: "plan.pdf", size: 1000, file: { id: 5 }, isDownloaded: false };

async function twoRows() {
  const { client, library } = await startTestClient();
  let present = file(0, {});
  library.answer("getFile", () => present).answer("downloadFile", () => present);
  library.answer("cancelDownloadFile", { "@type": "ok" });
  const files = new TdFileCenter(client.activeAccount, async () => true);
  const rows = [new DocumentFile(document, files), new DocumentFile(document, files)] as const;
  for (const row of rows) row.connect();
  const tell = (size: number, local: object) => {
    present = file(size, local);
    library.push({ "@type": "updateFile", file: present });
  };
  await expect.poll(() => library.requests("getFile").length).toBe(2);
  return { rows, tell, phases: () => rows.map(({ phase }) => phase) };
}

test("all rows of a file show its download, and open it once it is here", async () => {
  const { rows, tell, phases } = await twoRows();
  const fetched = rows[0].activate();
  // TDLib answers before it tells more.
  await new Promise((resolve) => setTimeout(resolve));
  tell(400, { is_downloading_active: true });
  expect([phases(), rows[1].received]).toEqual([["downloading", "downloading"], 400]);
  tell(1000, { is_downloading_completed: true, path: "/plan.pdf" });
  await fetched;
  expect(phases()).toEqual(["done", "done"]);
  expect(open).not.toHaveBeenCalled();
  // A double click.
  await Promise.all([rows[1].activate(), rows[1].activate()]);
  expect(open.mock.calls).toEqual([["zelk/documents", "open", { path: "/plan.pdf", name: "plan.pdf" }]]);
  // The cache was cleared.
  tell(0, {});
  expect(phases()).toEqual(["idle", "idle"]);
});

test("a download cancelled in one row is no failure in the other, and late news don't bring it back", async () => {
  const { rows, tell, phases } = await twoRows();
  const fetched = rows[0].activate();
  tell(400, { is_downloading_active: true });
  rows[1].cancel();
  await fetched;
  expect(phases()).toEqual(["idle", "idle"]);
  expect(appOverlay.toasts).toEqual([]);
  tell(450, { is_downloading_active: true });
  expect(rows[1].phase).toBe("idle");
});

test("a download that stops by itself failed", async () => {
  const { rows, tell, phases } = await twoRows();
  const fetched = rows[0].activate();
  tell(400, { is_downloading_active: true });
  tell(400, {});
  await fetched;
  expect(phases()).toEqual(["idle", "idle"]);
  expect(appOverlay.toasts.map(({ text }) => text)).toEqual(["Download failed"]);
});

test.each([
  [0, "0 B"],
  [1023, "1023 B"],
  [1024, "1.0 KB"],
  [1048575, "1024.0 KB"],
  [5000000, "4.8 MB"],
  [1073741824, "1.00 GB"],
])("%d bytes are %s", (bytes, text) => expect(fileSizeText(bytes)).toBe(text));
