import { readdirSync, readFileSync } from "node:fs";
import { availableParallelism } from "node:os";
import { dirname, join } from "node:path";
import { defineConfig } from "vitest/config";
import { BaseSequencer, type TestSpecification } from "vitest/node";

const root = import.meta.dirname;
const tests = ["src", "host", "protocol", "simulator", "test"]
  .flatMap((folder) =>
    readdirSync(join(root, folder), { recursive: true, encoding: "utf8" }).map((name) => `${folder}/${name}`),
  )
  .filter((name) => /\.test\.tsx?$/.test(name));

/** Whether a file, or what it takes from others below `test`, opens a browser, or a screen for one. */
function opensBrowser(path: string, seen = new Set<string>()): boolean {
  if (/\/(openBrowser|RealScreen)\.ts$/.test(path)) return true;
  if (seen.has(path)) return false;
  seen.add(path);
  const imports = readFileSync(path, "utf8").matchAll(/ from "(\.[^"]+)"/g);
  return [...imports].some(([, name = ""]) => {
    const taken = join(dirname(path), name);
    return taken.startsWith(join(root, "test/")) && opensBrowser(taken, seen);
  });
}

const browserTests = tests.filter((name) => opensBrowser(join(root, name)));
const mockingTests = tests.filter((name) => readFileSync(join(root, name), "utf8").includes("vi.mock("));

/** The walker takes by far the longest, so everything else runs beside it. */
class WalkerFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const isWalker = ({ moduleId }: TestSpecification) => moduleId.includes("/test/walker/");
    return (await super.sort(files)).sort((a, b) => Number(isWalker(b)) - Number(isWalker(a)));
  }
}

export default defineConfig({
  test: {
    sequence: { sequencer: WalkerFirst },
    env: { TZ: "UTC" },
    // On a busy machine everything takes many times longer; only what hangs should fail.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 30_000 } },
    // Many tests wait for other processes, so some more of them can run than there are cores.
    maxWorkers: Math.max(4, availableParallelism()),
    // Loading the same modules for each file anew takes longer than the tests.
    isolate: false,
    setupFiles: "test/support/tidyUp.ts",
    projects: [
      {
        extends: true,
        test: {
          name: "modules",
          include: ["{src,host,protocol,simulator,test}/**/*.test.{ts,tsx}"],
          exclude: [...browserTests, ...mockingTests],
          sequence: { groupOrder: 0 },
        },
      },
      {
        extends: true,
        test: {
          name: "mocks",
          include: mockingTests,
          // The files after them would get the false modules too.
          isolate: true,
          sequence: { groupOrder: 0 },
        },
      },
      {
        extends: true,
        test: {
          name: "browser",
          include: browserTests,
          globalSetup: "test/support/globalSetup.ts",
          setupFiles: ["test/support/closePages.ts"],
          // Each browser keeps two cores busy.
          maxWorkers: Math.max(1, Math.min(4, Math.floor(availableParallelism() / 2))),
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
