import { afterAll, afterEach, beforeAll, expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { afterReading } from "../support/afterReading.ts";
import { Phone } from "./Phone.ts";
import { WeakNetwork } from "./WeakNetwork.ts";

declare const program: Program;
/** Every microphone and camera that was opened. */
declare const devices: MediaStreamTrack[];
declare const plugIn: () => void;

const network = new WeakNetwork();
let caller: Phone;
let callee: Phone;

beforeAll(async () => {
  [caller, callee] = await Phone.pair(await openProgram(), network);
});
afterEach(() => {
  network.isAway = false;
  return Promise.all([caller.reset(), callee.reset()]);
});
afterAll(() => network.close());

const bothAreFree = () => Promise.all([caller.isFree(), callee.isFree()]);

async function talk(isVideo = false): Promise<void> {
  await caller.call(isVideo);
  await callee.tap("Accept");
  await Promise.all([caller.hears(), callee.hears()]);
}

it("two people see and hear each other, as far as they want to", async () => {
  await talk(true);
  await Promise.all([caller.seesFrames(), callee.seesFrames()]);

  await caller.tap("Mute");
  await callee.hearsNothing();
  await caller.tap("Mute");
  await callee.hears();

  // A last picture that stands still would look like a bad connection.
  await caller.tap("Camera");
  await expect.poll(() => callee.page.locator("video").count()).toBe(1);
  await caller.tap("Camera");
  await caller.tap("Front camera");
  await expect.poll(() => callee.page.locator("video").count()).toBe(2);
  await callee.seesFrames();

  await callee.page.keyboard.press("Escape");
  await caller.hears();
  await callee.tap("Hang up");
  await bothAreFree();
  expect(await caller.openDevices()).toBe(0);
});

it("says at once that the network is away, and goes on when it is back", async () => {
  await talk();
  await Promise.all([caller.isTalking(), callee.isTalking()]);
  network.isAway = true;
  expect(await Promise.all([caller.noticesFirst(), callee.noticesFirst()])).toEqual([true, true]);
  await callee.page.waitForTimeout(2500);
  network.isAway = false;
  await Promise.all([caller.hears(), callee.hears()]);
  await Promise.all([caller.isTalking(), callee.isTalking()]);
  await caller.tap("Hang up");
  await bothAreFree();
});

it("the caller learns that the call was declined, the other side that it was given up", async () => {
  await caller.call();
  await callee.tap("Decline");
  await caller.sees("Declined by the other person");
  await caller.tap("Close");
  await caller.call();
  await callee.sees("invited you to a voice call");
  await caller.tap("Hang up");
  await bothAreFree();
});

it("rings above the app lock, and shows no chats when the call is over", async () => {
  const lock = async (pin: string) => {
    const { appLock } = program.models!;
    await appLock.setPin(pin);
    appLock.lock();
  };
  await callee.page.evaluate(lock, "1234");
  await caller.call();
  await callee.sees("invited you to a voice call");
  // Only who has seen that it rings can answer.
  await afterReading(callee.page);
  for (const key of ["Enter", "Escape", "Tab", "Tab", "Enter"]) await callee.page.keyboard.press(key);
  await callee.hears();
  await caller.tap("Hang up");
  await callee.isFree();
  await callee.page.getByRole("heading", { name: "Enter PIN" }).waitFor();
  expect(await callee.page.getByRole("listbox").count()).toBe(0);
  await callee.page.keyboard.type("1234");
});

it("joins two people who call each other at the same moment", async () => {
  await Promise.all([caller.call(true), callee.call()]);
  await Promise.all([caller.isTalking(), callee.isTalking()]);
  await Promise.all([caller.hears(), callee.hears()]);
  await caller.tap("Hang up");
  await bothAreFree();
});

it("takes another microphone and camera when one dies, or says that there is none", async () => {
  await talk(true);
  // Whatever dies at once isn't opened again.
  await caller.page.waitForTimeout(3500);
  const unplug = (kind: string) =>
    caller.page.evaluate((lost) => {
      const track = devices.findLast((one) => one.kind === lost && one.readyState === "live")!;
      track.stop();
      track.dispatchEvent(new Event("ended"));
    }, kind);
  await unplug("audio");
  await unplug("video");
  await Promise.all([callee.hears(), callee.seesFrames()]);

  await caller.page.waitForTimeout(3500);
  await caller.page.evaluate(() => {
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia;
    mediaDevices.getUserMedia = async () => {
      throw new DOMException("Requested device not found", "NotFoundError");
    };
    Object.assign(window, {
      plugIn() {
        mediaDevices.getUserMedia = open;
        mediaDevices.dispatchEvent(new Event("devicechange"));
      },
    });
  });
  await unplug("video");
  await caller.sees("The camera can’t be used");
  await expect.poll(() => callee.page.locator("video").count()).toBe(1);
  await unplug("audio");
  await caller.sees("nobody can hear you");
  await callee.hearsNothing();
  await caller.page.evaluate(() => plugIn());
  await callee.hears();
  expect(await caller.page.getByText("nobody can hear you").count()).toBe(0);
  await caller.tap("Hang up");
  await bothAreFree();
  expect(await caller.openDevices()).toBe(0);
});

it("lets the other side hear that there is no microphone by saying so to the user, who can still listen", async () => {
  await callee.page.evaluate(() => {
    const open = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
    navigator.mediaDevices.getUserMedia = async (wish) => {
      if (wish?.audio) throw new DOMException("Permission denied", "NotAllowedError");
      return open(wish);
    };
  });
  await caller.call();
  await callee.tap("Accept");
  await callee.sees("Zelk isn’t allowed to use the microphone");
  await callee.hears();
  await caller.tap("Hang up");
  await bothAreFree();
});

it("ends when one of the windows is loaded anew", async () => {
  await caller.call();
  await callee.tap("Accept");
  await callee.hears();
  await callee.page.evaluate(() => void program.leave());
  await caller.isFree();
});

it("says at once when the other app can't talk to Zelk", async () => {
  await callee.page.close();
  await caller.call();
  await caller.sees("doesn’t support calls with Zelk");
  expect(await caller.openDevices()).toBe(0);
});
