/*
 * Checks the sweep of forgetLostReads with three chats: one in a chat list, one in none and one
 * that the library doesn't know. The entries are written first, then the sign-in is announced,
 * which starts the sweep.
 */
import { expect, test } from "vitest";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import { forgetLostReads } from "./forgetLostReads.ts";

const ok = { "@type": "ok" };
const gone = { "@type": "error", code: 404, message: "Not Found" };
const chat = (...chat_lists: readonly object[]) => ({ "@type": "chat", chat_lists });

test("what was read in secret is forgotten with its chat, and only then", async () => {
  const { client, library } = await startTestClient();
  const td = client.activeAccount;
  const chats: Readonly<Record<number, object>> = {
    7: chat({ "@type": "chatListMain" }),
    [-8]: chat(),
    9: gone,
  };
  library.answer("getChat", ({ chat_id }) => ({ ...chats[chat_id!]!, id: chat_id }) as never);
  library.answer("loadChats", gone).answer("getDefaultMessageAutoDeleteTime", ok);
  // The last one names a lost chat but is no read entry, so it must stay.
  const kept = ["silentRead.7", "secretRead.7/2", "other.-8"];
  for (const key of [...kept, "silentRead.-8", "secretRead.-8/3", "silentRead.9"])
    await td.preferences.set(key, "[]");
  forgetLostReads({ td });
  const authorization_state = { "@type": "authorizationStateReady" };
  library.push({ "@type": "updateAuthorizationState", authorization_state });
  // The sweep runs on after the push without being awaited, hence the polling. Chat -8 has an
  // empty chat_lists and 9 answers 404, so their three entries go.
  await expect.poll(() => td.preferences.keys().filter((key) => /[rR]ead|other/.test(key))).toEqual(kept);
});
