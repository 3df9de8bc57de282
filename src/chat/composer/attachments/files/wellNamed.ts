import { nameByContent } from "./nameByContent.ts";

/** Files that the user chose, each under a name that tells what it is. */
export function wellNamed(files: readonly File[]): Promise<readonly File[]> {
  return Promise.all(
    files.map(async (file) => {
      const name = await nameByContent(
        file.name,
        async (length) => new Uint8Array(await file.slice(0, length).arrayBuffer()),
      );
      return name === file.name ? file : new File([file], name);
    }),
  );
}
