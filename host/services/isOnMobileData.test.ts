import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, test } from "vitest";
import { isOnMobileData } from "./isOnMobileData.ts";

const folder = mkdtempSync(join(tmpdir(), "zelk-routes-"));
const table = join(folder, "route");
afterAll(() => rmSync(folder, { recursive: true }));
const head = "Iface\tDestination\tGateway \tFlags\tRefCnt\tUse\tMetric\tMask\t\tMTU\tWindow\tIRTT\n";
const wayOut = (device: string, metric: number) =>
  `${device}\t00000000\t0101A8C0\t0003\t0\t0\t${metric}\t00000000\t0\t0\t0\n`;
const neighbours = "docker0\t000011AC\t00000000\t0001\t0\t0\t0\t0000FFFF\t0\t0\t0\n";

test.each([
  ["a cable", neighbours + wayOut("enp3s0", 100), false],
  ["a modem", neighbours + wayOut("wwan0", 700), true],
  ["a modem beside a Wi-Fi", wayOut("wwp0s20f0u6", 700) + wayOut("wlp2s0", 600), false],
  ["no way out", neighbours, false],
])("%s", async (_name, lines, isMobile) => {
  writeFileSync(table, head + lines);
  expect(await isOnMobileData(table)).toBe(isMobile);
});

test("a machine without that table counts as one at home", async () => {
  expect(await isOnMobileData("/nowhere")).toBe(false);
});
