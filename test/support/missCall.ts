import type { Page } from "playwright-core";
import type { Program } from "../chats/programPage.tsx";

declare const program: Program;

let calls = 0;

/** Somebody calls, and gives up before the user has answered. */
export async function missCall(page: Page): Promise<void> {
  calls += 1;
  const id = String(calls);
  const tell = (what: string, more: object) =>
    page.evaluate((news) => new BroadcastChannel("calls").postMessage(news), { id, what, ...more });
  const userId = await page.evaluate(async () => {
    const { user_ids } = await program.models!.client.query({ "@type": "getContacts" });
    return user_ids[0];
  });
  const key = Buffer.alloc(256).toString("base64");
  const decline = page.getByRole("button", { name: "Decline" });
  await tell("rings", { userId, isVideo: false, versions: [], key });
  await decline.waitFor();
  await tell("over", { reason: { "@type": "callDiscardReasonMissed" }, duration: 0 });
  await decline.waitFor({ state: "detached" });
}
