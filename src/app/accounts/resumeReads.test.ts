/*
 * Checks that resumeReads drops the reads of lost chats and keeps those of a chat that is still in
 * a list. Entries put straight into the preferences play the part of an earlier run, and the
 * pushed sign-in starts the work.
 */
import { expect, test } from "vitest";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import { resumeReads } from "./resumeReads.ts";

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
  // TDLib answers loadChats with 404 when there are no more chats to load.
  library.answer("loadChats", gone).answer("getDefaultMessageAutoDeleteTime", ok);
  // Being secret, these reads are never passed to reads.tell, so what remains was kept and not
  // sent.
  const read = { to: 5, from: 0, count: 1, ids: [], isSecret: true };
  const keep = (chatId: number, topicId?: number) => {
    // Without a topic the key is read.7, with topic 2 it is read.7/2.
    const key = `read.${[chatId, topicId].filter(Boolean).join("/")}`;
    void td.preferences.set(key, JSON.stringify({ chatId, topicId, ...read }));
    return key;
  };
  const kept = [keep(7), keep(7, 2)];
  for (const [chatId, topicId] of [[-8], [-8, 3], [9]]) keep(chatId!, topicId);
  // A current list that hasn't failed is neither loaded nor a reason to forget the read of topic
  // 2.
  resumeReads({ td, topics: { of: () => ({ isCurrent: true }) } as never });
  const authorization_state = { "@type": "authorizationStateReady" };
  library.push({ "@type": "updateAuthorizationState", authorization_state });
  await expect.poll(() => td.preferences.keys().filter((key) => key.startsWith("read."))).toEqual(kept);
});
