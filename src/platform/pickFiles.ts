import { browserDialog } from "./browserDialog.ts";

interface PickOptions {
  /** Types or extensions, separated by commas; any file without it. */
  readonly accept?: string;
  readonly isMultiple?: boolean;
}

/** Some systems don't know that the last ones are pictures … */
export const pictures = "image/*,.heic,.heif";
/** … and that the last one is a video. */
export const picturesAndVideos = `${pictures},video/*,.mkv`;

/** Lets the user choose files. Empty when they choose none. The browser allows it only right after a tap. */
export function pickFiles({ accept = "", isMultiple = false }: PickOptions = {}): Promise<File[]> {
  const input = document.createElement("input");
  input.type = "file";
  input.accept = accept;
  input.multiple = isMultiple;
  return new Promise((resolve) => {
    const finish = () => {
      browserDialog.close();
      resolve([...(input.files ?? [])]);
    };
    input.addEventListener("change", finish);
    input.addEventListener("cancel", finish);
    browserDialog.open();
    input.click();
  });
}
