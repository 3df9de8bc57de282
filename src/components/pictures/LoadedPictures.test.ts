import { afterEach, expect, it, vi } from "vitest";
import { LoadedPictures } from "./LoadedPictures.ts";

afterEach(() => void vi.unstubAllGlobals());

it("leaves out a picture that would stop the window, and keeps the others", async () => {
  class Picture {
    naturalWidth = 0;
    naturalHeight = 0;
    onload = () => {};
    set src(size: string) {
      [this.naturalWidth, this.naturalHeight] = size.split("x").map(Number) as [number, number];
      queueMicrotask(() => this.onload());
    }
  }
  vi.stubGlobal("Image", Picture);
  const pictures = new LoadedPictures();
  expect([await pictures.load("512x512"), await pictures.load("16383x16383")]).toEqual([true, false]);
  expect([pictures.has("512x512"), pictures.has("16383x16383")]).toEqual([true, false]);
});
