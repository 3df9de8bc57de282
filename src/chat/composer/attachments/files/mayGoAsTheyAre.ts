import { confirmDialog } from "../../../../components/overlay/confirmDialog.tsx";
import type { PickedFile } from "./PickedFile.ts";

/** Behind nobody's back: a compressed photo has lost where and with what it was taken. */
const question = {
  title: "mediaSendCannotCompress",
  message: "mediaSendCannotCompressNote",
  confirmText: "mediaSendAsFile",
} as const;

/** Asks before photos that nobody here can read, and so can't compress, go out as files. False when they may not. */
export async function mayGoAsTheyAre(files: readonly PickedFile[]): Promise<boolean> {
  await Promise.all(files.map((file) => file.whenKnown));
  const photos = files.filter(({ kind }) => kind === "photo");
  const sizes = await Promise.all(photos.map((file) => file.pixels));
  const unreadable = photos.filter((_, index) => sizes[index] === null);
  if (unreadable.length > 0 && !(await confirmDialog(question))) return false;
  for (const file of unreadable) file.sendAsItIs();
  return true;
}
