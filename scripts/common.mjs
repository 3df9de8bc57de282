import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";

export const root = join(dirname(fileURLToPath(import.meta.url)), "..");

/** The clone of another user, or one that was once started as root. */
export const notYours = `You may not write everywhere in ${root}: make all of it yours, or clone it anew.`;

/** Ends with one sentence for the user. */
export function fail(sentence) {
  console.error(sentence);
  process.exit(1);
}
