/*
 * Times the page that adds a font, with 3000 invented families: first until a row is drawn, then
 * frame by frame while the list scrolls to its end. Names and network are replaced in the
 * installed platform, which must happen before `showPages` builds the models from it. Attempts to
 * reach the network are counted along the way.
 */
import { Navigator } from "../../../src/navigation/Navigator.ts";
import { registerPages } from "../../../src/navigation/pageViews.ts";
import { callChannels } from "../../../src/platform/callChannels.ts";
import { installPlatform, platform } from "../../../src/platform/Platform.ts";
import { WebServices } from "../../../src/platform/WebServices.ts";
import { FontAddView } from "../../../src/settings/fonts/picker/FontAddView.tsx";
import type { TdClient } from "../../../src/tdlib/TdClient.ts";
import { frames, painted } from "./frames.ts";
import { showPages } from "./showPages.tsx";

export interface Fonts {
  readonly rows: number;
  readonly firstRows: number;
  readonly longestFrame: number;
  readonly longFrames: number;
  readonly requests: number;
}

const installed = 3000;
/** Pixels a frame. */
const speed = 1500;

export async function measureFonts(client: TdClient): Promise<Fonts> {
  let requests = 0;
  const names = Array.from({ length: installed }, (_, index) => `Family ${index}`);
  installPlatform({
    ...platform(),
    channels: callChannels(async () => names),
    http: new WebServices(async () => {
      // Counted before it fails, so the number tells attempts, though none gets an answer.
      requests += 1;
      throw new Error("No network");
    }),
  });
  const navigator = new Navigator();
  registerPages({ addFont: async () => FontAddView });
  await showPages(client, navigator);
  // Start-up work gets a second to settle, outside the measured time.
  await new Promise((resolve) => setTimeout(resolve, 1000));

  const start = performance.now();
  void navigator.push("addFont", {});
  const row = () => document.querySelector('[role="option"]');
  // Looks once after each paint, so the time includes drawing the first row.
  while (!row()) await painted();
  const firstRows = performance.now() - start;
  await new Promise((resolve) => setTimeout(resolve, 500));

  const scroller = document.querySelector('[role="listbox"]')!.parentElement!.parentElement!;
  const times = await frames(() => {
    const before = scroller.scrollTop;
    scroller.scrollTop += speed;
    // The browser stops `scrollTop` at the end. With 4000 pixels to go the steps reach 1500, 3000
    // and 4000, and the next one changes nothing.
    return scroller.scrollTop > before;
  });
  // The previews of the last rows.
  await new Promise((resolve) => setTimeout(resolve, 500));
  // `aria-setsize` gives the length of the whole list, however few rows are drawn.
  return { rows: Number(row()!.getAttribute("aria-setsize")), firstRows, ...times, requests };
}
