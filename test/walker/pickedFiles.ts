import type { Walker } from "./Walker.ts";

const photo = Buffer.from(
  "iVBORw0KGgoAAAANSUhEUgAAAAgAAAAICAIAAABLbSncAAAAEUlEQVR4nGM4ESCHFTEMLQkAcwpNgYcsJIMAAAAASUVORK5CYII=",
  "base64",
);

/** What somebody picks when the program asks for files: pictures, or one note. */
export function pickedFiles(walker: Walker, isMultiple: boolean) {
  const name = () => Math.floor(walker.random() * 1e9);
  const picture = () => ({ name: `${name()}.png`, mimeType: "image/png", buffer: photo });
  const note = () => ({ name: `${name()}.txt`, mimeType: "text/plain", buffer: Buffer.from("Milk, bread") });
  if (!isMultiple) return [picture()];
  return walker.pick([() => [picture()], () => [picture(), picture(), picture()], () => [note()]])();
}
