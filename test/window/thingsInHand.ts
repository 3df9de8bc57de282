/*
 * Builds a table of states that a person can be in the middle of, each with a take function that
 * brings the real window there by mouse and keyboard. Most entries go through open, which shows a
 * chat and makes sure its voice panel is closed, and then through write or choosePicture. Nothing
 * is returned: the state lives in the page, and for some entries in a mouse button still held.
 */
import { delay } from "../../src/base/timing.ts";
import { pastePicture } from "../support/pastePicture.ts";
import type { Person } from "./Person.ts";

/** What somebody is in the middle of as they leave. */
export interface ThingInHand {
  readonly name: string;
  /** From the program as it begins. */
  readonly take: (me: Person) => Promise<void>;
  /** The mouse's button is down, and let go anywhere. */
  readonly holdsMouse?: boolean;
  /** It opens by itself when the page begins anew, or the browser asks before it lets it go. */
  readonly isKept?: boolean;
  /** The lock ends it, and this is there then: a selector. */
  readonly becomes?: string;
}

const field = "[contenteditable=true]";
/**
 * Leaves out contents with a picture or a button inside, so that a click lands on plain text.
 */
const message = "[data-bubble-row] [class*=content]:not(:has(img, button))";

async function open(me: Person, chat: string): Promise<void> {
  await me.click("[role=option]", chat);
  // The chat has to be there before its panel is looked for. "Voice message" opens and closes the
  // panel by turns, so it is clicked only if the panel is open.
  await me.find(field);
  // Its panel may still be open since the last time.
  if (await me.look("button", "Hold to talk")) await me.click("button", "Voice message");
}

/** Whatever was left in it before is gone. */
async function write(me: Person, selector: string, name: string, text: string): Promise<void> {
  await me.click(selector, name);
  me.press("ctrl+a");
  me.type(text);
}

async function sendSomethingElse(me: Person, chat: string, what: string): Promise<void> {
  await open(me, chat);
  await me.click("[aria-label=More]");
  await me.click("button", what);
}

/** As from the clipboard, which needs another program to hold a picture. */
async function choosePicture(me: Person): Promise<void> {
  await open(me, "Karin");
  await me.click(field);
  // The function goes over as its source text and runs in the page, so it can use nothing from its
  // own module.
  await me.window.ask(`(${pastePicture})()`);
  await me.find("[data-modal] button", "Edit");
  await delay(300);
}

async function openPicture(me: Person): Promise<void> {
  await open(me, "Karin");
  await me.click("[data-bubble-row] button", "Image");
  await me.find("[data-modal] button", "Close");
}

/**
 * Whoever adds an entry sets holdsMouse if its take presses the button without letting go, as the
 * selecting and the voice message do. The brush lets go itself.
 */
export const thingsInHand: readonly ThingInHand[] = [
  {
    name: "half a message, with a word in it selected",
    take: async (me) => {
      await open(me, "Karin");
      await write(me, field, "", "I may come later");
      // From the end, at 16, the caret goes to 11 and 6, before "come"; the last key then selects
      // back to 2, which is "may ".
      me.press("ctrl+Left", "ctrl+Left", "ctrl+shift+Left");
    },
  },
  {
    name: "a poll",
    isKept: true,
    take: async (me) => {
      await sendSomethingElse(me, "Lindqvists", "Poll");
      await write(me, "input, textarea", "", "Tuesday");
      // The caret goes from 7 to 5, and the "d" before it is selected.
      me.press("Left", "Left", "shift+Left");
    },
  },
  {
    name: "a checklist",
    isKept: true,
    take: async (me) => {
      await sendSomethingElse(me, "Karin", "Checklist");
      await write(me, "input, textarea", "", "Bread and jam");
      me.press("Home");
    },
  },
  {
    name: "the menu of a message",
    take: async (me) => {
      await open(me, "Karin");
      await me.click(message, "", 3);
      await me.find("[role=menu] button");
    },
  },
  {
    name: "the menu of a chat",
    take: async (me) => {
      await me.click("[role=option]", "Lindqvists", 3);
      await me.find("[role=menuitem]");
    },
  },
  {
    name: "a message that the mouse selects",
    take: async (me) => {
      await open(me, "Karin");
      const { x, y } = await me.find(message);
      // The button goes down 20 pixels left of the point and stays down while the mouse crosses to
      // 20 pixels right of it.
      me.do("mousemove", x - 20, y, "mousedown", 1, "mousemove", x + 20, y);
    },
    holdsMouse: true,
  },
  {
    name: "a voice message",
    isKept: true,
    take: async (me) => {
      await open(me, "Karin");
      await me.click("button", "Voice message");
      // The press below names no place, so the mouse must already be over the button.
      await me.point("button", "Hold to talk");
      me.do("mousedown", 1);
      // The time below counts from when the button shows as pressed, not from the press itself.
      await me.find("button[aria-pressed=true]");
      // Less isn't kept.
      await delay(1500);
    },
    holdsMouse: true,
    becomes: '[aria-label="Unsent voice message"]',
  },
  { name: "an open picture", take: openPicture },
  {
    name: "the description of a picture",
    isKept: true,
    take: async (me) => {
      await choosePicture(me);
      me.type("The sea");
      me.press("Left", "Left", "shift+Left");
    },
  },
  {
    name: "a mini app",
    take: async (me) => {
      await me.click("button", "Open");
      await me.find("iframe");
      await delay(1000);
      // The keyboard goes into the frame; for the page around it, the iframe is then the active
      // element.
      await me.click("iframe");
    },
  },
  {
    name: "a film",
    take: async (me) => {
      await me.click("button", "Search");
      await write(me, "input[type=search]", "", "whole crossing");
      await me.click("[role=tab]", "Message");
      await me.click("button, [role=option]", "The whole crossing");
      await me.click("[data-bubble-row] button", "Play");
      await delay(1000);
    },
    becomes: "section[aria-label=Videos] button[aria-label=Play]",
  },
  {
    name: "a picture with a line on it",
    isKept: true,
    take: async (me) => {
      await choosePicture(me);
      await me.click("[data-modal] button", "Edit");
      await me.click("button", "Brush");
      const { x, y } = await me.find("[role=application]");
      me.do("mousemove", x, y, "mousedown", 1, "mousemove", x + 60, y + 40, "mouseup", 1);
      // Undo can be used only once the line counts as drawn.
      await me.find("[aria-label=Undo]:enabled");
    },
  },
  {
    name: "a search",
    take: async (me) => {
      await me.click("button", "Search");
      await write(me, "input[type=search]", "", "jam");
      await me.find("[role=option]");
      me.press("Left");
    },
  },
  {
    name: "some messages chosen",
    take: async (me) => {
      await open(me, "Karin");
      await me.click(message, "", 3);
      await me.click("[role=menu] button", "Select multiple");
      await me.find("button", "Cancel");
      // It fades away.
      while (await me.window.ask("!!document.querySelector('[role=menu]')")) await delay(50);
    },
  },
  {
    name: "a chat read further up",
    take: async (me) => {
      await open(me, "Canal Street 14");
      await me.point(message);
      // Button 4 is the wheel turned upwards, here nine notches; it scrolls what lies under the
      // mouse.
      me.do("click", "--repeat", 9, "--delay", 10, 4);
    },
  },
];
