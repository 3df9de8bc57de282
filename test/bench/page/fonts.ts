/*
 * Measures the font page through `report`, loading its views after the platform is installed.
 */
import { report } from "./report.ts";

await report(async (client) => {
  const { measureFonts } = await import("./measureFonts.tsx");
  return measureFonts(client);
});
