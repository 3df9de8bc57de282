import { expect, it } from "vitest";
import type { MediaContent } from "../../../model/forms/FormContents.ts";
import { MediaBatch } from "./MediaBatch.ts";

it.each(["index", "place"])("goes on with the picture that was drawn on, told by its %s", (name) => {
  const items = ["/a.png", "/b.png"].map((path) => ({ path, kind: "photo" as const, size: 1 }));
  const drawing = { [name]: 1, edits: {} } as unknown as MediaContent["drawing"];
  const batch = MediaBatch.of({ items, caption: "", sendAsFile: false, quality: "original", drawing });
  expect(batch.items.indexOf(batch.current)).toBe(1);
});
