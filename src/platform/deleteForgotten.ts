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
  // Nothing that the program makes begins with a dot, and ".." is another folder.
  const own = [...new Set(entries)].filter((entry) => entry !== "" && !entry.startsWith("."));
  const forgotten = own.filter((entry) => !isRemembered(folder + entry, preferences, files));
  // At once: the page may be about to end.
  await Promise.all(forgotten.map((entry) => deleteTemporary(folder + entry, files)));
}
