/*
 * Measures the shared media page through `report`, loading its views after the platform is
 * installed.
 */
import { report } from "./report.ts";

await report(async (client) => {
  const { measureMedia } = await import("./measureMedia.tsx");
  return measureMedia(client);
});
