import { expect, it } from "vitest";
import type { PictureEdits } from "../../../../imageEditor/PictureEdits.ts";
import { MediaBatch } from "./MediaBatch.ts";

it("goes on with the picture that was drawn on", () => {
  const items = ["/a.png", "/b.png"].map((path) => ({ path, kind: "photo" as const, size: 1 }));
  const drawing = { index: 1, edits: {} as PictureEdits };
  const batch = MediaBatch.of({
    id: "",
    items,
    caption: "",
    sendAsFile: false,
    quality: "original",
    drawing,
  });
  expect(batch.items.indexOf(batch.current)).toBe(1);
});
