/*
 * Ana and Ben call each other, and each step is checked on both sides: what the dialog and the
 * chat's last message say, which sounds play, and which video pictures move. The tests share one
 * pair of pages and run in order. The first one opens the two chats and sets up the listening; the
 * later ones rely on that, and the second even needs the first one's message. Each test leaves no
 * call behind, so that the next can begin with a new dialog.
 */
import { expect, it } from "vitest";
import type { End } from "../telegram/program/TwoEnds.ts";
import { describeOutcomes } from "./describeOutcomes.ts";
import { Ears } from "./Ears.ts";

/** Of the beeps that a microphone here makes. */
const loud = 0.1;
/** Three steps of 16 bits: what is sent as silence may arrive rounded. */
const silent = 0.0001;

describeOutcomes("calls", ({ ana, ben }) => {
  const dialog = ({ user }: End) => user.page.getByRole("dialog").first();
  // Playwright takes a plain name as a part of the button's name and ignores case; `exact` keeps
  // "Mute" or "Close" from matching a longer name.
  const tap = (end: End, name: string) => dialog(end).getByRole("button", { name, exact: true }).click();
  const card = ({ user }: End) => user.bubbles.last();
  // This resolves at once when there is no dialog, so it proves an end only after the dialog was
  // seen on that side.
  const isOver = ({ user }: End) => user.page.getByRole("dialog").waitFor({ state: "detached" });

  let ears: Record<"ana" | "ben", Ears>;
  const open = async () => {
    // The programs start in a `beforeAll`, so their pages are asked for within a test and not
    // while the tests are being declared.
    ears ??= { ana: await Ears.at(ana.user.page), ben: await Ears.at(ben.user.page) };
    await ana.user.open("Ben Bauer");
    await ben.user.open("Ana Lima");
  };
  const call = async ({ user: { page } }: End, kind: "Voice call" | "Video call") => {
    await page.getByRole("button", { name: "More" }).click();
    await page.getByRole("button", { name: kind }).click();
  };
  const connected = () => Promise.all([ana, ben].map((end) => dialog(end).getByRole("timer").waitFor()));

  it("each hears the other until they mute themselves, and the chat tells how long it was", async () => {
    await open();
    await call(ana, "Voice call");
    await dialog(ben).getByText("invited you to a voice call").waitFor();
    // The whole list is compared: one incoming tone must play, and a second sound beside it would
    // fail.
    await expect
      .poll(async () => (await ears.ben.playing()).map(({ name }) => name))
      .toEqual([expect.stringContaining("incoming")]);
    await tap(ben, "Accept");
    await connected();
    // The ring tones are over.
    for (const side of [ears.ben, ears.ana])
      await expect.poll(async () => (await side.playing()).map(({ name }) => name)).toEqual([""]);
    await expect.poll(() => ears.ben.voice()).toBeGreaterThan(loud);
    await tap(ana, "Mute");
    // One step of 16 bits is 1/32768, about 0.00003, so three make about 0.00009, just below the
    // limit. Ana must still hear Ben afterwards, as muting works in one direction.
    await expect.poll(() => ears.ben.voice()).toBeLessThan(silent);
    await expect.poll(() => ears.ana.voice()).toBeGreaterThan(loud);
    await tap(ana, "Speakerphone");
    await expect.poll(async () => (await ears.ana.playing())[0]!.output).not.toBe("");
    await tap(ben, "Hang up");
    await Promise.all([isOver(ana), isOver(ben)]);
    await expect.poll(() => ears.ana.playing()).toEqual([]);
    // The pattern takes a call of less than a minute: 00:07 matches, 01:02 does not.
    for (const end of [ana, ben])
      await card(end)
        .getByText(/^Call duration 00:\d\d$/)
        .waitFor();
  });

  it("who calls back from the chat begins anew: heard, and over the usual loudspeaker", async () => {
    // Ben's last message is still the card of the call before, and a click on it calls Ana.
    await card(ben)
      .getByRole("button", { name: /^Call duration/ })
      .click();
    await tap(ana, "Accept");
    await connected();
    await expect.poll(() => ears.ben.voice()).toBeGreaterThan(loud);
    // Ana turned on the speakerphone in the call before; that choice must have ended with it.
    await expect.poll(async () => (await ears.ana.playing()).map(({ output }) => output)).toEqual([""]);
    await tap(ana, "Hang up");
    await Promise.all([isOver(ana), isOver(ben)]);
  });

  it("both read what became of a call that nobody took", async () => {
    await call(ana, "Voice call");
    await tap(ben, "Decline");
    await dialog(ana).getByText("Declined by the other person").waitFor();
    await tap(ana, "Close");
    await card(ana).getByText("Declined by the other person").waitFor();
    // Without `exact`, Ana's longer wording would pass on Ben's side as well.
    await card(ben).getByText("Declined", { exact: true }).waitFor();

    await call(ana, "Voice call");
    // Ana may hang up only once Ben's dialog is there; otherwise `isOver(ben)` would succeed
    // before the call had reached him.
    await dialog(ben).getByText("invited you to a voice call").waitFor();
    await tap(ana, "Hang up");
    await isOver(ben);
    await card(ben).getByText("Missed").waitFor();
    await card(ana).getByText("No answer").waitFor();
    await expect.poll(() => ears.ben.playing()).toEqual([]);
  });

  it("each sees the other, and in the corner themselves as in a mirror, while the cameras are on", async () => {
    /** The pictures that move, the largest first. */
    const pictures = ({ user }: End) =>
      user.page.evaluate(async () => {
        // The other person's picture is the larger one, so sorting by width puts it before the one
        // in the corner.
        const videos = [...document.querySelectorAll("video")].sort((a, b) => b.clientWidth - a.clientWidth);
        const frames = () => videos.map((video) => video.getVideoPlaybackQuality().totalVideoFrames);
        const before = frames();
        // A picture counts as moving if it got new frames within this half second. A frozen one
        // keeps its count, say 40 and 40, and is dropped.
        await new Promise((resolve) => setTimeout(resolve, 500));
        const after = frames();
        return videos
          .filter((_, index) => after[index]! > before[index]!)
          .map((video) => (getComputedStyle(video).scale.startsWith("-") ? "mirrored" : "as it is"));
      });
    const both = ["as it is", "mirrored"];
    await call(ana, "Video call");
    await tap(ben, "Accept");
    await connected();
    for (const end of [ana, ben]) await expect.poll(() => pictures(end)).toEqual(both);
    await tap(ana, "Camera");
    // With Ana's camera off, one moving picture remains on each side, and both show Ben: mirrored
    // for himself, as it is for Ana.
    await expect.poll(() => pictures(ben)).toEqual(["mirrored"]);
    await expect.poll(() => pictures(ana)).toEqual(["as it is"]);
    await tap(ana, "Camera");
    await ana.user.page.getByRole("button", { name: "Front camera" }).click();
    await expect.poll(() => pictures(ben)).toEqual(both);
    await tap(ana, "Hang up");
    await Promise.all([isOver(ana), isOver(ben)]);
  });
});
