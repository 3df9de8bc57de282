import { deleteTemporary } from "./deleteTemporary.ts";
import { isRemembered } from "./isRemembered.ts";
import type { Platform } from "./Platform.ts";

/** Deletes the temporary files that these texts name, unless a preference still does. */
export async function deleteForgotten(
  texts: readonly string[],
  { files, preferences }: Pick<Platform, "files" | "preferences">,
): Promise<void> {
  const folder = `${files.temporaryDirectory}/`;
  const entries = texts.flatMap((text) =>
    text
      .split(folder)
      .slice(1)
      .map((rest) => /^[^/"\\]*/.exec(rest)![0]),
  );
  for (const entry of new Set(entries)) {
    // Nothing that the program makes begins with a dot, and ".." is another folder.
    const isOwn = entry !== "" && !entry.startsWith(".");
    if (isOwn && !isRemembered(folder + entry, preferences, files))
      await deleteTemporary(folder + entry, files);
  }
}
