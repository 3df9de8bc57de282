/** The files of a drop or of the clipboard, without folders. Has to be asked for in the event itself. */
export function filesOf(data: DataTransfer | null): readonly File[] {
  const files = [...(data?.items ?? [])].flatMap((item) => {
    const isFolder = item.kind === "file" && item.webkitGetAsEntry()?.isDirectory;
    return isFolder ? [] : (item.getAsFile() ?? []);
  });
  // Offices add a picture of what was copied to its text.
  const isPictureOfText =
    files.length === 1 && files[0]!.name === "image.png" && data?.getData("text/plain").trim() !== "";
  return isPictureOfText ? [] : files;
}
