/*
 * Times a film's first picture and its pictures after jumps, once over a slow line and once with
 * the file already on the disk. Each `watch` opens a page of its own, so nothing loaded in one
 * case helps the other. The functions that measure run inside the page and use its clock, which
 * leaves out the time that the test's commands travel.
 */
import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { stretchFilm } from "../../simulator/media/stretchFilm.ts";
import { FilmPage } from "../video/FilmPage.ts";
import { format, median, type Result } from "./Result.ts";

const crossing = "The whole crossing";
/** In seconds, far from each other: none is loaded when its turn comes. */
const places = [60, 100, 20, 80, 40];

/** A film of 24 MB, its index at the end, over a line of 2 MB/s and from the disk. */
export default async function video(): Promise<Result[]> {
  // 500 ms for a megabyte make 2 MB/s, so the whole film would take 12 seconds.
  const streamed = await watch(500, false);
  const local = await watch(0, true);
  return [
    { what: "streamed, from the tap to the first picture", value: format(streamed.first, "ms") },
    { what: "streamed, from a jump to its picture, median", value: format(streamed.jump, "ms") },
    { what: "local, from the tap to the first picture", value: format(local.first, "ms") },
    { what: "local, from a jump to its picture, median", value: format(local.jump, "ms") },
  ];
}

async function watch(msPerMegabyte: number, isHere: boolean): Promise<{ first: number; jump: number }> {
  const film = await FilmPage.open({ answers: { downloadFile: { takes: msPerMegabyte } } });
  try {
    await film.find(crossing, "crossing");
    if (isHere) await bringHere(film);
    // Not awaited yet: it has to be listening before `play` taps, and it ends only after that tap.
    const first = film.page.evaluate(firstPicture);
    await film.play(crossing);
    const jumps: number[] = [];
    const result = { first: await first, jump: 0 };
    for (const place of places) jumps.push(await film.page.locator("section video").evaluate(jump, place));
    return { ...result, jump: median(jumps) };
  } finally {
    await film.close();
  }
}

/** The simulated library finds the file on the disk as soon as somebody asks for it. */
async function bringHere(film: FilmPage): Promise<void> {
  const folder = join(film.data, "support/tdlib/files/videos");
  mkdirSync(folder, { recursive: true });
  const short = readFileSync(join(import.meta.dirname, "../../simulator/media/samples/videos/crossing.mp4"));
  writeFileSync(join(folder, "large crossing.mp4"), stretchFilm(short, 24 * 1024 * 1024));
  await film.play(crossing);
  await film.reach(0.1);
  await film.page.keyboard.press("Escape");
  // `firstPicture` takes the first video it finds in a section. If this one were still there, it
  // could be timed in place of the one opened by the next tap.
  await film.page.locator("section video").waitFor({ state: "detached" });
}

/** Runs in the page, before the tap. */
async function firstPicture(): Promise<number> {
  // Capturing at the window notes the time before the page's own handlers for the tap run, so
  // their work is counted too.
  const tapped = await new Promise<number>((resolve) =>
    addEventListener("click", () => resolve(performance.now()), { capture: true, once: true }),
  );
  for (;;) {
    const video = document.querySelector<HTMLVideoElement>("section video");
    if (video)
      return new Promise((resolve) => video.requestVideoFrameCallback((now) => resolve(now - tapped)));
    // The video may not exist yet right after the tap, so each frame looks again.
    await new Promise(requestAnimationFrame);
  }
}

/** Runs in the page. */
function jump(video: HTMLVideoElement, place: number): Promise<number> {
  return new Promise((resolve) => {
    const start = performance.now();
    // Pictures of the old place can still arrive after the jump. On the way from 60 to 100 a
    // picture at 60.2 is almost 40 seconds off, so it is passed over, and one at 100.1 ends the
    // wait. Each request brings one callback, hence the new one.
    const look = (now: number, { mediaTime }: VideoFrameCallbackMetadata) => {
      if (Math.abs(mediaTime - place) < 1) resolve(now - start);
      else video.requestVideoFrameCallback(look);
    };
    // Asked for before the jump, so that its first picture can't slip by.
    video.requestVideoFrameCallback(look);
    video.currentTime = place;
  });
}
