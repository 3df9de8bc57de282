import type { PictureEdits } from "../../../../imageEditor/PictureEdits.ts";
import { AppStrings } from "../../../../l10n/AppStrings.ts";
import { ExplainedError } from "../../../../l10n/ExplainedError.ts";
import type { Navigator } from "../../../../navigation/Navigator.ts";
import { deleteTemporary } from "../../../../platform/deleteTemporary.ts";
import { fileAddress } from "../../../../platform/fileAddress.ts";
import { platform } from "../../../../platform/Platform.ts";
import { PhotoWorker } from "../photos/PhotoWorker.ts";
import type { MediaBatch } from "./MediaBatch.ts";

/** Opens the photo in view in the editor; a further edit goes on from there. */
export async function editPhoto(batch: MediaBatch, navigator: Navigator): Promise<void> {
  const item = batch.current;
  const path = item.editedPath ?? (await item.file.path());
  // The editor shows what the browser can.
  const { isTooLong: isFile } = item.file;
  const order = { source: fileAddress(path), quality: 0.95, keepsOriginal: true, isFile };
  const { drawn } = await PhotoWorker.shared.draw(order).catch(() => {
    throw new ExplainedError(AppStrings.t("momentsPickPhotoFailed"));
  });
  const readable = drawn ? await platform().files.takeIn(drawn, "photo.jpg") : path;
  const input = {
    path: readable,
    edits: batch.edits,
    onEdit: (edits?: PictureEdits) => batch.setEdits(edits),
  };
  const edited = await navigator.push("imageEditor", input, "dialog");
  if (readable !== path) void deleteTemporary(readable);
  if (edited) batch.setEdited(item, edited);
}
