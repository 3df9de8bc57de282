import { expect, it, vi } from "vitest";
import { keepOpen } from "./keepOpen.ts";
import { startTestClient } from "./testing/startTestClient.ts";

it("a chat is closed as often as TDLib has opened it, whoever showed it, and with or without a line", async () => {
  const { client, library } = await startTestClient();
  const td = client.activeAccount;
  const connect = async (hasLine: boolean) => {
    const state = { "@type": hasLine ? "connectionStateReady" : "connectionStateConnecting" };
    library.push({ "@type": "updateConnectionState", state });
    await vi.waitFor(() => expect(td.hasLine).toBe(hasLine));
  };
  let open = 0;
  library.answer("openChat", ({ chat_id }) => {
    if (chat_id === 2) return { "@type": "error", code: 400, message: "Chat not found" };
    open += 1;
    return { "@type": "ok" };
  });
  library.answer("closeChat", () => {
    open -= 1;
    return { "@type": "ok" };
  });
  const views = [keepOpen(td, 1), keepOpen(td, 1), keepOpen(td, 2)];
  await connect(false);
  keepOpen(td, 1).dispose();
  views.push(keepOpen(td, 1));
  await connect(true);
  await vi.waitFor(() => expect(open).toBe(3));
  for (const view of views) view.dispose();
  await vi.waitFor(() => expect(open).toBe(0));
});
