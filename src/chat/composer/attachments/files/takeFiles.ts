import { showToast } from "../../../../components/overlay/showToast.ts";

/** The files of a drop or of the clipboard. Has to be called in the event itself. */
export function takeFiles(data: DataTransfer | null): readonly File[] {
  const items = [...(data?.items ?? [])].filter(({ kind }) => kind === "file");
  const files = items.flatMap((item) =>
    item.webkitGetAsEntry()?.isDirectory ? [] : (item.getAsFile() ?? []),
  );
  if (files.length < items.length) showToast("composerNoFolders");
  // Offices add a picture of what was copied to its text.
  const isPictureOfText =
    files.length === 1 && files[0]!.name === "image.png" && data?.getData("text/plain").trim() !== "";
  return isPictureOfText ? [] : files;
}
