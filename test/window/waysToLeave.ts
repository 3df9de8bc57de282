import { delay } from "../../src/base/timing.ts";
import { type HostRun, libraryProcess } from "../support/runHost.ts";
import type { Person } from "./Person.ts";
import type { RealWindow } from "./RealWindow.ts";

export interface Desk {
  readonly me: Person;
  readonly host: HostRun;
  /** A window of another program. */
  readonly other: RealWindow;
}

/** What somebody can do on a desktop while the program's window is before them. */
export interface Way {
  readonly name: string;
  /** Before they look where everything stands. */
  readonly prepare?: (desk: Desk) => Promise<void> | void;
  readonly go: (desk: Desk) => Promise<unknown> | void;
  /** What has to be undone before the window can be called again. */
  readonly end?: (desk: Desk) => Promise<unknown> | void;
  /** Once they are back and have looked. */
  readonly tidyUp?: (desk: Desk) => Promise<void> | void;
  /** The page begins anew, so only its lock is judged. */
  readonly startsAnew?: boolean;
  /** It can't be done while the mouse's button is held. */
  readonly takesMouse?: boolean;
  /** The program recovers from it three times a minute. */
  readonly isRare?: boolean;
  /** The keyboard goes elsewhere in the window. */
  readonly movesKeyboard?: boolean;
}

const takeKeyboard = ({ me, other }: Desk) => me.do("windowactivate", other.id);
const clickOnDesktop = ({ me }: Desk, button: number) => me.do("mousemove", 1240, 360, "click", button);

async function fillScreen({ me }: Desk): Promise<void> {
  const before = await me.window.ask("innerWidth");
  me.press("F11");
  for (let waits = 0; waits < 100 && before === (await me.window.ask("innerWidth")); waits++) await delay(20);
  await delay(300);
}

export const waysToLeave: readonly Way[] = [
  {
    name: "click into another window",
    go: ({ me }) => me.do("mousemove", 1100, 200, "click", 1),
    takesMouse: true,
  },
  { name: "click on the desktop", go: (desk) => clickOnDesktop(desk, 1), takesMouse: true },
  { name: "choose another window from a list", go: takeKeyboard },
  { name: "press Alt+Tab", go: ({ me }) => me.press("alt+Tab") },
  { name: "put the window behind the others", go: ({ me }) => me.press("alt+Escape") },
  { name: "minimise", go: ({ me }) => me.do("windowminimize", me.window.id) },
  {
    name: "minimise with the window's menu",
    go: async ({ me }) => {
      me.press("alt+space");
      await delay(100);
      me.press("n");
    },
    takesMouse: true,
  },
  {
    name: "go to another desktop",
    go: ({ me }) => me.press("ctrl+alt+Right"),
    end: ({ me }) => me.press("ctrl+alt+Left"),
  },
  {
    name: "look at the desktop",
    go: ({ me }) => me.press("super+d"),
    end: ({ me }) => me.press("super+d"),
  },
  {
    name: "lose the keyboard to a window that opens by itself",
    go: ({ other }) =>
      other.ask(
        "void (window.opened = open('about:blank', '', 'popup,left=950,top=400,width=250,height=150'))",
        true,
      ),
    end: ({ other }) => other.ask("opened.close()"),
  },
  {
    name: "look away for a moment, and again",
    go: async (desk) => {
      takeKeyboard(desk);
      desk.me.do("windowactivate", desk.me.window.id);
      takeKeyboard(desk);
    },
  },
  {
    name: "leave a busy page",
    go: async (desk) => {
      await desk.me.window.ask(
        "void setTimeout(() => { for (const end = Date.now() + 800; Date.now() < end; ); })",
      );
      takeKeyboard(desk);
      await delay(800);
    },
  },
  {
    name: "press Alt+Tab in full screen",
    prepare: fillScreen,
    go: ({ me }) => me.press("alt+Tab"),
    tidyUp: fillScreen,
    takesMouse: true,
  },
  {
    name: "leave as the page loads anew",
    go: async (desk) => {
      // A slow page may hand the F5 key back to the browser only when the keyboard is elsewhere: it gets lost.
      await desk.me.window.ask("void setTimeout(() => location.reload())");
      takeKeyboard(desk);
    },
    startsAnew: true,
  },
  {
    name: "leave as the library crashes",
    go: async (desk) => {
      process.kill(libraryProcess(desk.host), "SIGSEGV");
      takeKeyboard(desk);
    },
    startsAnew: true,
    isRare: true,
  },
];

export const waysToStay: readonly Way[] = [
  {
    name: "go round with Tab",
    go: ({ me }) => me.press(...Array.from({ length: 40 }, () => "Tab")),
    movesKeyboard: true,
  },
  {
    name: "move the window and make it smaller for a while",
    go: async ({ me }) => {
      me.do("windowmove", me.window.id, 30, 60, "windowsize", me.window.id, 800, 700);
      await delay(300);
      me.do("windowsize", me.window.id, 900, 850, "windowmove", me.window.id, 10, 30);
    },
  },
  {
    name: "open the window's menu",
    go: async ({ me }) => {
      me.press("alt+space");
      await delay(500);
      me.press("Escape");
    },
    takesMouse: true,
  },
  {
    name: "open the desktop's menu",
    go: async (desk) => {
      clickOnDesktop(desk, 3);
      await delay(500);
      desk.me.press("Escape");
    },
    takesMouse: true,
  },
  {
    name: "think better of Alt+Tab",
    go: async ({ me }) => {
      me.do("keydown", "alt", "key", "Tab");
      await delay(500);
      me.do("key", "Escape", "keyup", "alt");
    },
    takesMouse: true,
  },
  {
    name: "have another window lie over this one",
    go: ({ me, other }) => me.do("windowmove", other.id, 300, 200, "windowraise", other.id),
    tidyUp: ({ me, other }) => me.do("windowmove", other.id, 950, 30),
  },
  {
    name: "get a notification",
    go: ({ me }) => me.window.ask("void new Notification('Hello')"),
  },
];
