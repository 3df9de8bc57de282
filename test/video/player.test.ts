/*
 * Drives the player through one long film: loading, jumping, moving between places, keys, resizing
 * and locking. Except for the last test, which opens its own page, all tests share the `film` from
 * `beforeAll` and run in order, each taking over the place, time and paused state that the one
 * before left. Running one alone or reordering them breaks these assumptions.
 */
import type { ElementHandle } from "playwright-core";
import { beforeAll, expect, test } from "vitest";
import { sha256Hex } from "../../src/base/sha256Hex.ts";
import { Pointer } from "../support/Pointer.ts";
import { FilmPage } from "./FilmPage.ts";

const crossing = "The whole crossing";
let film: FilmPage;

/**
 * Opens the chat at the film without playing it. The lock is switched on from the start because
 * later tests lock the program again, which is also why the PIN is typed here before anything can
 * be found.
 */
async function openCrossing(msForMegabyte: number): Promise<FilmPage> {
  const lock = { "zelk.appLock.enabled": true, "zelk.appLock.pinHash": sha256Hex("1234") };
  const opened = await FilmPage.open({ answers: { downloadFile: { takes: msForMegabyte } } }, lock);
  await opened.page.getByText("Enter PIN").waitFor();
  await opened.page.keyboard.type("1234");
  await opened.find(crossing, "crossing");
  return opened;
}

beforeAll(async () => {
  // 24 seconds for the whole file.
  film = await openCrossing(1000);
});

test("plays and jumps while the file loads, and moves from place to place without a break", async () => {
  const { page } = film;
  await film.play(crossing);
  await film.reach(0.3);
  await page.keyboard.press("ArrowRight");
  await film.reach(10);
  const slider = page.getByRole("region", { name: "Videos" }).getByRole("slider", { name: "Position" });
  const { width } = (await slider.boundingBox())!;
  // The film lasts two minutes, so three quarters of the slider is second 90. Waiting for 85
  // leaves room for an inexact click, yet is far beyond what has played so far.
  await slider.click({ position: { x: width * 0.75, y: 10 } });
  await film.reach(85);
  // The first number is what has been loaded, still in progress beside the total.
  expect(await page.getByText(/ \/ 24 MB · /).textContent()).toMatch(/^[\d.]+ (KB|MB) /);

  // Listening begins only now, since the jumps above cause seeking and waiting of their own.
  await film.watch();
  const before = await film.look((video) => video.currentTime);
  await film.move("Picture in Picture");
  await page.getByRole("dialog").waitFor({ state: "detached" });
  await page.keyboard.press("f");
  await film.move("Split Screen");
  await page.getByRole("separator", { name: "Split Screen" }).waitFor();
  await page.keyboard.press("f");
  await page.getByRole("dialog").waitFor();
  await page.keyboard.press("Escape");
  await page.getByRole("dialog").waitFor({ state: "detached" });
  // An empty list would also come from a film that stands still, so it first has to get a second
  // further.
  await film.reach(before + 1);
  expect(await film.events()).toEqual([]);
});

test("answers to its keys, and goes on next time where it was closed", async () => {
  const { page } = film;
  // Paused, the time stands still and the rounded values differ by exactly ten: 91.4 gives 91, and
  // 81.4 gives 81.
  await film.look((video) => video.pause());
  const at = () => film.look((video) => Math.round(video.currentTime));
  const start = await at();
  await page.keyboard.press("ArrowLeft");
  expect(await at()).toBe(start - 10);
  for (let step = 0; step < 3; step++) await page.keyboard.press("ArrowDown");
  // Three steps of 0.1 down from full volume; repeated subtraction isn't exact in floating point,
  // hence the close comparison.
  expect(await film.look((video) => video.volume)).toBeCloseTo(0.7);
  await page.keyboard.press("Space");
  expect(await film.look((video) => video.paused)).toBe(false);
  await page.keyboard.press("Space");
  // Read after the second Space has paused the film, so this is the time at which it gets closed.
  const left = await film.look((video) => video.currentTime);
  await page.keyboard.press("Escape");
  await page.locator("section video").waitFor({ state: "detached" });
  // The keyboard is where the film was opened.
  expect(await page.evaluate(() => document.activeElement?.closest("[aria-label='Scrapbook']"))).toBeTruthy();

  await film.play(crossing);
  await film.reach(left - 0.1);
  // Together with the line above this encloses the time: not from the start, and not far beyond
  // where it was left.
  expect(await film.look((video) => video.currentTime)).toBeLessThan(left + 5);
  // The second click of a double click, which lands on the film that the first one has opened.
  await page.mouse.down({ clickCount: 2 });
  // The mouse hasn't moved since `play` clicked, so this lands on whatever now lies at that spot.
  await page.mouse.up({ clickCount: 2 });
  // 390 is the width of the viewport that `FilmPage.open` sets, so the film still fills it.
  expect(await film.look((video) => video.closest("section")!.clientWidth)).toBe(390);
});

test("a film that floats is resized by its corners, also where a button lies, which a tap still presses", async () => {
  const { page } = film;
  // So its controls stay.
  await film.look((video) => video.pause());
  await film.move("Picture in Picture");
  await page.getByRole("dialog").waitFor({ state: "detached" });
  const frame = async () => (await page.getByRole("region", { name: "Videos" }).boundingBox())!;
  const pull = async (from: { x: number; y: number }, by: { x: number; y: number }) => {
    const finger = await Pointer.press(page, "finger", from);
    await finger.move(by);
    await finger.release();
  };
  const first = await frame();
  // Starts just inside the upper left corner. Pulling 40 to the left widens the frame by 40 while
  // its right edge stays: from x 200 and width 180 to x 160 and width 220, both ending at 380.
  await pull({ x: first.x + 30, y: first.y + 30 }, { x: -40, y: -5 });
  const larger = await frame();
  expect(larger.width).toBeCloseTo(first.width + 40, 0);
  expect(larger.x + larger.width).toBeCloseTo(first.x + first.width, 0);

  const button = page.getByRole("button", { name: "Fullscreen" });
  const { x, y, width, height } = (await button.boundingBox())!;
  // Starts in the middle of the button. Going 20 to the left makes the frame narrower by 20, so
  // the pull resizes and doesn't press; the click afterwards does press.
  await pull({ x: x + width / 2, y: y + height / 2 }, { x: -20, y: 0 });
  expect((await frame()).width).toBeCloseTo(larger.width - 20, 0);
  await button.click();
  await page.getByRole("dialog").waitFor();
});

test("a locked program neither shows nor sounds its film, which waits where it was", async () => {
  const { page } = film;
  const before = await film.look((video) => video.currentTime);
  // Taken before the lock, because no selector finds the element once it has left the page, while
  // the handle still reaches it.
  const video = (await page.locator("section video").elementHandle()) as ElementHandle<HTMLVideoElement>;
  await page.evaluate(() => {
    document.hasFocus = () => false;
    window.dispatchEvent(new Event("blur"));
  });
  await page.getByText("Enter PIN").waitFor();
  expect(await page.locator("video").count()).toBe(0);
  expect(await video.evaluate(({ src, paused }) => [src, paused])).toEqual(["", true]);
  await page.keyboard.type("1234");
  await film.reach(before);
  // The film was paused before the lock, and unlocking must not start it; only Space does.
  expect(await film.look((video) => video.paused)).toBe(true);
  await page.keyboard.press("Space");
  await page.waitForFunction(() => !document.querySelector<HTMLVideoElement>("section video")?.paused);
});

test("a film whose file doesn't tell its length has the one that its message tells", async () => {
  const { page } = film;
  await page.keyboard.press("Escape");
  await page.locator("section video").waitFor({ state: "detached" });
  // Changes the prototype, so it holds for the element that the next `play` creates, and for later
  // ones in this page as well.
  await page.evaluate(() =>
    Object.defineProperty(HTMLMediaElement.prototype, "duration", { get: () => Number.POSITIVE_INFINITY }),
  );
  await film.play(crossing);
  await film.reach(0.1);
  const player = page.getByRole("region", { name: "Videos" });
  await player.getByText("02:00").waitFor();
  const slider = player.getByRole("slider", { name: "Position" });
  const { width } = (await slider.boundingBox())!;
  // Half of the 02:00 from the message is second 60, which an infinite duration could not give.
  await slider.click({ position: { x: width * 0.5, y: 10 } });
  await film.reach(55);
});

test("a film beside the program stays there when a page covers the whole program", async () => {
  const { page } = film;
  const tap = (name: string) => page.getByRole("button", { name, exact: true }).click();
  // So its controls stay.
  await film.look((video) => video.pause());
  await film.move("Split Screen");
  for (const name of ["Back", "Back", "Mara Lindqvist", "Settings"]) await tap(name);
  await page.getByRole("heading", { name: "Settings" }).waitFor();
  await tap("Forward");
  await page.getByRole("heading", { name: "Forward to" }).waitFor();
});

test("says after the lock as before how much of a film is here, also when nothing more comes", async () => {
  // Hides the shared `film` within this test, which therefore closes its own at the end. At 100 ms
  // for a megabyte the whole file would take about 2.4 seconds.
  const film = await openCrossing(100);
  const { page } = film;
  await film.play(crossing);
  await film.reach(0.3);
  await film.look((video) => video.pause());
  // Cuts off everything from the first dot on, so "5 MB / 24 MB · …" becomes "5 MB / 24 MB".
  const size = async () => (await page.getByText(/ \/ \d+ M?B · /).textContent())!.replace(/ · .*/, "");
  let before = "";
  // Ends when two readings a second apart agree, which means that loading has stopped. The empty
  // start makes for at least one wait.
  for (; before !== (await size()); await page.waitForTimeout(1000)) before = await size();
  await page.evaluate(() => {
    document.hasFocus = () => false;
    window.dispatchEvent(new Event("blur"));
  });
  await page.getByText("Enter PIN").waitFor();
  await page.keyboard.type("1234");
  await film.reach(0.3);
  // Nothing more is loading that could correct a wrong number, so it has to be right by itself
  // after unlocking.
  expect(await size()).toBe(before);
  await film.close();
});
