import { report } from "./report.ts";

await report(async (client) => {
  // Loaded in this way, the views bring their styles with them.
  const { measureConversation } = await import("./measureConversation.tsx");
  return measureConversation(client);
});
