import { measureInPage } from "./measureInPage.ts";
import type { Fonts } from "./page/measureFonts.tsx";
import { format, type Result } from "./Result.ts";

/** The list of all fonts, opened on a machine that has thousands, and flung through without a rest. */
export default async function fonts(): Promise<Result[]> {
  const found = await measureInPage<Fonts>("fonts.ts", {});
  return [
    {
      what: `${format(found.rows, "fonts")}, tap to first rows`,
      value: format(found.firstRows, "ms"),
      target: "under 200 ms",
    },
    {
      what: "longest frame from top to end",
      value: `${format(found.longestFrame, "ms")}, ${found.longFrames} over 50 ms`,
      target: "under 50 ms",
    },
    { what: "requests to the web", value: String(found.requests), target: "0" },
  ];
}
