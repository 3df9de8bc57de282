import { showToast } from "../../../../components/overlay/showToast.ts";

/** The files of a drop or of the clipboard. Has to be called in the event itself. */
export function takeFiles(data: DataTransfer | null): readonly File[] {
  const items = [...(data?.items ?? [])].filter(({ kind }) => kind === "file");
  const files = items.flatMap((item) =>
    item.webkitGetAsEntry()?.isDirectory ? [] : (item.getAsFile() ?? []),
  );
  if (files.length < items.length) showToast("composerNoFolders");
  return data && files.length === 1 && files[0]!.name === "image.png" && isOfText(data) ? [] : files;
}

/** Offices add a picture of what was copied to its text. Browsers and file managers say where a picture is from. */
function isOfText(data: DataTransfer): boolean {
  const html = data.getData("text/html");
  if (html !== "") return new DOMParser().parseFromString(html, "text/html").body.textContent.trim() !== "";
  return !/^(|(https?|file|data|blob):\S+|\/.*\.png)$/i.test(data.getData("text/plain").trim());
}
