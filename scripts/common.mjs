import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";

export const root = join(dirname(fileURLToPath(import.meta.url)), "..");

/** Ends with one sentence for the user. */
export function fail(sentence) {
  console.error(sentence);
  process.exit(1);
}
