import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { defineConfig } from "vitest/config";

const browserTests = readdirSync(join(import.meta.dirname, "test"), { recursive: true, encoding: "utf8" })
  .filter((name) => /\.test\.tsx?$/.test(name))
  .map((name) => `test/${name}`)
  .filter((name) => readFileSync(join(import.meta.dirname, name), "utf8").includes("openBrowser"));

export default defineConfig({
  test: {
    env: { TZ: "UTC" },
    // On a busy machine everything takes many times longer; only what hangs should fail.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 30_000 } },
    projects: [
      {
        extends: true,
        test: {
          name: "modules",
          include: ["{src,host,protocol,simulator,test}/**/*.test.{ts,tsx}"],
          exclude: browserTests,
          sequence: { groupOrder: 0 },
        },
      },
      {
        extends: true,
        test: {
          name: "browser",
          include: browserTests,
          globalSetup: "test/support/globalSetup.ts",
          // Each browser keeps more than one core busy.
          maxWorkers: 4,
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
