import { chmodSync, mkdirSync, mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { basename, join } from "node:path";
import { afterAll, expect, test } from "vitest";
import { DataDirectory } from "../DataDirectory.ts";
import { openDocument } from "./openDocument.ts";

const root = mkdtempSync(join(tmpdir(), "zelk-documents-"));
const data = new DataDirectory(root);
const folder = join(data.support, "tdlib/files/documents");
mkdirSync(folder, { recursive: true });
mkdirSync(data.temporary, { recursive: true });
afterAll(() => rmSync(root, { recursive: true }));

async function opened(name: string, content: string, called = name): Promise<string[]> {
  writeFileSync(join(folder, name), content);
  chmodSync(join(folder, name), 0o755);
  const targets: string[] = [];
  await openDocument(
    data,
    { path: join(folder, name), name: called },
    async (target) => targets.push(target) > 0,
  );
  return targets;
}

test.each([
  ["Plan.pdf", "%PDF"],
  ["page.html", "<script>alert(1)</script>"],
  ["picture.svg", "<svg/>"],
  ["empty", ""],
])("opens %s with the desktop's program for it", async (name, content) => {
  expect(await opened(name, content)).toEqual([join(folder, name)]);
});

test.each([
  ["setup.EXE", "MZ"],
  ["invoice.pdf.desktop", "x"],
  ["run.sh ", "echo"],
  ["photo.jpg", "#!/bin/sh\nrm -r ~"],
  ["readme", "\x7fELF"],
])("shows the folder of %s instead of running it", async (name, content) => {
  expect(await opened(name, content)).toEqual([folder]);
});

test("gives a file that has lost its name to other programs under that", async () => {
  const [target] = await opened("5018", "%PDF", "Plan.pdf");
  expect([basename(target!), readFileSync(target!, "utf8")]).toEqual(["Plan.pdf", "%PDF"]);
  const [report] = await opened("रपरट.pdf", "%PDF", "रिपोर्ट.pdf");
  expect([basename(report!), readFileSync(report!, "utf8")]).toEqual(["रिपोर्ट.pdf", "%PDF"]);
  expect(await opened("5019", "echo", "run.sh")).toEqual([folder]);
  expect(await opened("run.sh", "echo", "run.s\u0301h")).toEqual([folder]);
  expect(await opened("5020", "%PDF", "../Plan.pdf")).toEqual([join(folder, "5020")]);
});

test("keeps other programs from writing into the cache, where their work would be lost", async () => {
  const [target] = await opened("Minutes.odt", "PK");
  expect(statSync(target!).mode & 0o222).toBe(0);
});

test("opens nothing that isn't a received file", async () => {
  writeFileSync(join(data.support, "tdlib/td.binlog"), "key");
  const opener = async () => expect.unreachable();
  for (const path of ["/etc/passwd", join(data.support, "tdlib/td.binlog"), "--help", `${folder}/none`])
    expect(await openDocument(data, { path, name: "Plan.pdf" }, opener)).toBe(false);
});
