import { TdClient } from "../../../src/tdlib/TdClient.ts";
import { report } from "./report.ts";

await report(async (client) => {
  TdClient.install(client);
  await client.start();
  while ((await client.query({ "@type": "getAuthorizationState" }))["@type"] !== "authorizationStateReady") {
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
  // Loaded in this way, the views bring their styles with them.
  const { measureConversation } = await import("./measureConversation.tsx");
  return measureConversation(client);
});
