import { measureInPage } from "./measureInPage.ts";
import type { Photos } from "./page/photos.ts";
import { format, type Result } from "./Result.ts";

/** Photos of 12 megapixels on their way into a chat, made smaller one after the other. */
export default async function photosAreSent(): Promise<Result[]> {
  const { count, milliseconds, longestBlock } = await measureInPage<Photos>("photos.ts", {});
  return [
    { what: `${count} photos prepared`, value: format(milliseconds, "ms") },
    { what: "longest block of the page", value: format(longestBlock, "ms"), target: "under 50 ms" },
  ];
}
