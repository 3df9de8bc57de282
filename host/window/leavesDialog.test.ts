import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { leavesDialog } from "./leavesDialog.ts";

const folder = mkdtempSync(join(tmpdir(), "zelk-desktop-"));

beforeAll(() => {
  vi.stubEnv("PATH", `${folder}:${process.env.PATH}`);
  vi.stubEnv("WAYLAND_DISPLAY", "");
});
afterAll(() => {
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true });
});

const [program, dialog, other] = ["0x1a0000b", "0x1a00042", "0x2200003"];

test.each([
  ["goes on to another window", [program, dialog, other], true],
  ["chooses a file", [program, "0x0", dialog, "0x0", program, other], false],
  ["goes on, and the dialog was there before anybody looked", [dialog, "0x0", other], true],
  ["chooses a file, and the dialog was there before anybody looked", [dialog, program, other], false],
])("somebody %s", async (_, active, hasLeft) => {
  const lines = active.map((id) => `echo "_NET_ACTIVE_WINDOW(WINDOW): window id # ${id}"`);
  writeFileSync(
    join(folder, "xprop"),
    `#!/bin/sh
case "$*" in
  "-id ${dialog} WM_TRANSIENT_FOR") echo "WM_TRANSIENT_FOR(WINDOW): window id # ${program}" ;;
  -id*) echo "WM_TRANSIENT_FOR:  not found." ;;
  *) ${lines.join("; ")} ;;
esac
`,
    { mode: 0o700 },
  );
  expect(await leavesDialog()).toBe(hasLeft);
});
