/*
 * Plays films that the browser can't manage alone, through a page and host of their own for each
 * test. The first test needs a real ffmpeg and is left out where there is none; the other two hide
 * ffmpeg from the host with a PATH that leads nowhere. `afterEach` closes whichever film the test
 * assigned.
 */
import { spawnSync } from "node:child_process";
import { afterEach, expect, test } from "vitest";
import { sha256Hex } from "../../src/base/sha256Hex.ts";
import { FilmPage } from "./FilmPage.ts";

/** HEVC, of which the browser would play the sound alone. */
const phoneFilm = "And from my new phone";
/**
 * A program that can't be started gives a null status instead of an exception, so this is simply
 * false without ffmpeg.
 */
const hasFfmpeg = spawnSync("ffmpeg", ["-version"]).status === 0;

let film: FilmPage;
afterEach(() => film.close());

test.runIf(hasFfmpeg)("converts a film that the browser can't show, from wherever one jumps", async () => {
  film = await FilmPage.open({});
  await film.find(phoneFilm, "phone");
  await film.play(phoneFilm);
  await film.reach(0.1);
  await film.look((video) => {
    video.currentTime = 4.5;
  });
  // Slightly past the jump's target, so the film must also play on from there.
  await film.reach(4.6);
  const { width, duration } = await film.look(({ videoWidth, duration }) => ({
    width: videoWidth,
    duration,
  }));
  expect([width, Math.round(duration)]).toEqual([480, 6]);
});

test("says what is missing on a machine without ffmpeg, and shows no black picture", async () => {
  film = await FilmPage.open({}, {}, { PATH: "/nowhere" });
  await film.find(phoneFilm, "phone");
  await film.play(phoneFilm);
  const player = film.page.getByRole("region", { name: "Videos" });
  await player.getByText("can only be played with ffmpeg").waitFor();
  expect(await player.locator("img").count()).toBe(1);
  await film.page.getByRole("button", { name: "Try again" }).waitFor();
});

test("looks for the sound that the browser leaves out, also after the program was locked", async () => {
  const lock = { "zelk.appLock.enabled": true, "zelk.appLock.pinHash": sha256Hex("1234") };
  film = await FilmPage.open({}, lock, { PATH: "/nowhere" });
  const { page } = film;
  let searches = 0;
  // Playwright reports only sockets opened after this call, so the listener has to be in place
  // before the reload below.
  page.on("websocket", (socket) =>
    socket.on("framesent", ({ payload }) => {
      if (String(payload).includes("films.convert")) searches += 1;
    }),
  );
  // Takes effect from the next navigation on, hence the reload. With no decoded sound bytes ever
  // reported, the film looks silent to the program.
  await page.addInitScript(() =>
    Object.defineProperty(HTMLMediaElement.prototype, "webkitAudioDecodedByteCount", { get: () => 0 }),
  );
  await page.reload();
  const unlock = async () => {
    await page.getByText("Enter PIN").waitFor();
    await page.keyboard.type("1234");
  };
  await unlock();
  await film.find("The whole crossing", "crossing");
  await film.play("The whole crossing");
  await expect.poll(() => searches).toBe(1);
  // A dispatched blur doesn't change what `hasFocus` answers, so both are faked to bring up the
  // lock.
  await page.evaluate(() => {
    document.hasFocus = () => false;
    window.dispatchEvent(new Event("blur"));
  });
  await unlock();
  await film.reach(1);
  await page.keyboard.press("Space");
  // The count runs on from before the lock, so 2 means exactly one more search.
  await expect.poll(() => searches).toBe(2);
});
