import { delay } from "../../../src/base/timing.ts";
import type { TelegramProgram } from "../program/TelegramProgram.ts";

/** How the program can end under its user's hands. */
export interface ProgramEnd {
  readonly name: string;
  readonly act: (program: TelegramProgram) => Promise<unknown>;
  /** The next page is there already. */
  readonly goesOn?: boolean;
  /** So many milliseconds before it nobody could know what was typed. */
  readonly forgetsMs?: (program: TelegramProgram) => number;
}

/** What is typed reaches the disk a moment later, and a page that is killed can't hand it over. */
const lastMs = 1000;

export const programEnds: readonly ProgramEnd[] = [
  { name: "its window is closed", act: (program) => program.end() },
  { name: "the page is loaded anew", goesOn: true, act: ({ user }) => user.page.reload() },
  { name: "the library is killed", goesOn: true, act: (program) => program.killLibrary() },
  {
    name: "the browser is killed",
    forgetsMs: () => lastMs,
    act: async (program) => {
      await program.browser!.kill();
      await program.end();
    },
  },
  {
    name: "the hidden page is frozen, then killed",
    act: async (program) => {
      const { page } = program.user;
      const browser = await page.context().newCDPSession(page);
      await browser.send("Debugger.enable");
      await page.evaluate(() => {
        Object.defineProperty(document, "visibilityState", { get: () => "hidden" });
        document.dispatchEvent(new Event("visibilitychange"));
      });
      // Nothing runs there any more.
      await browser.send("Debugger.pause");
      await delay(500);
      await program.browser!.kill();
      await program.end();
    },
  },
  {
    name: "the host is told to end",
    act: async (program) => {
      await program.endHost("SIGTERM");
      await program.end();
    },
  },
  {
    name: "the host is killed",
    act: async (program) => {
      await program.endHost("SIGKILL");
      await program.end();
    },
  },
  {
    name: "the machine stops",
    // One write may be on its way to the disk, and the next one waits for it.
    forgetsMs: ({ diskMs }) => lastMs + 2 * diskMs,
    act: (program) => program.end("abruptly"),
  },
];
