/*
 * Runs the real library with a prepared account, first on what it keeps by itself and then against
 * a simulated Telegram. The first group reads the seeded people and groups, changes things,
 * restarts the library and looks for the changes again. The second group sends and receives texts,
 * changes networks and ends the session. Tests mostly take a request's direct answer first and
 * then wait for the update that tells of its outcome.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it } from "vitest";
import { Broadcast } from "../../src/base/Broadcast.ts";
import { followNetwork } from "../../src/tdlib/connection/followNetwork.ts";
import { TdJson } from "../../src/tdlib/TdJson.ts";
import type { TdUpdate } from "../../src/tdlib/TdUpdate.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { Others } from "../telegram/Others.ts";
import { seeded } from "./seededAccount.ts";
import { withConnectedLibrary, withSignedInLibrary } from "./withLibrary.ts";

const mainList = { "@type": "chatListMain" } as const;
const archive = { "@type": "chatListArchive" } as const;
const { anna, boris, group, supergroup, channel } = seeded;
const text = (value: string) => ({ "@type": "formattedText", text: value }) as const;

describeLibrary("the real library, signed in", () => {
  it("knows the people and groups that it was given", () =>
    withSignedInLibrary(async (td) => {
      expect(await td.query({ "@type": "getMe" })).toMatchObject({ id: seeded.me.id, first_name: "Mara" });
      expect(await td.query({ "@type": "getUser", user_id: anna.id })).toMatchObject({
        is_contact: true,
        usernames: { editable_username: anna.username },
      });
      expect(await td.query({ "@type": "getUser", user_id: seeded.bot.id })).toMatchObject({
        type: { "@type": "userTypeBot" },
      });
      // TDLib derives chat ids from the kind of chat: a user's id as it is, a basic group's
      // negated, and a supergroup's or channel's subtracted from minus 10^12. So group 2001 is
      // chat -2001, and supergroup 3001 is chat -1000000003001.
      for (const [id, title] of [
        [anna.id, "Anna Berg"],
        [-group.id, group.title],
        [-1_000_000_000_000 - supergroup.id, supergroup.title],
        [-1_000_000_000_000 - channel.id, channel.title],
      ] as const) {
        expect(await td.query({ "@type": "getChat", chat_id: id })).toMatchObject({ title });
      }
    }));

  it("keeps what the user did over a restart", () =>
    withSignedInLibrary(async (td) => {
      const sent = await td.query({
        "@type": "sendMessage",
        chat_id: anna.id,
        input_message_content: { "@type": "inputMessageText", text: text("Are you there?") },
      });
      // The request is answered before anything is delivered, with a message that is still pending
      // under a temporary id.
      expect(sent).toMatchObject({ sending_state: { "@type": "messageSendingStatePending" } });
      // Matching the message's id skips updates about Anna's earlier last message.
      const update = await td.nextUpdate(
        (one) =>
          one["@type"] === "updateChatLastMessage" &&
          one.chat_id === anna.id &&
          TdJson.obj(one, "last_message")?.id === sent.id,
      );
      expect(update).toMatchObject({ positions: [{ list: mainList }] });
      const folder = await td.query({
        "@type": "createChatFolder",
        folder: {
          "@type": "chatFolder",
          name: { "@type": "chatFolderName", text: text("Outside") },
          included_chat_ids: [-group.id],
        },
      });
      // Anna's chat has the newest message, so the group can come first after the restart only if
      // the pin was kept.
      await td.query({
        "@type": "toggleChatIsPinned",
        chat_list: mainList,
        chat_id: -group.id,
        is_pinned: true,
      });
      // A chat is in either the main list or the archive, so this also takes Boris out of the main
      // list, which is checked below.
      await td.query({ "@type": "addChatToList", chat_id: boris.id, chat_list: archive });
      await td.query({
        "@type": "setChatDraftMessage",
        chat_id: -group.id,
        draft_message: {
          "@type": "draftMessage",
          content: { "@type": "draftMessageContentText", text: text("On Sunday") },
        },
      });

      await td.restart();
      await td.query({ "@type": "loadChats", chat_list: mainList, limit: 100 });
      const { chat_ids } = await td.query({ "@type": "getChats", chat_list: mainList, limit: 100 });
      expect((chat_ids as number[])[0]).toBe(-group.id);
      expect(chat_ids).not.toContain(boris.id);
      expect(await td.query({ "@type": "getChat", chat_id: -group.id })).toMatchObject({
        draft_message: { content: { text: { text: "On Sunday" } } },
      });
      // With only_local the history has to come from the library's database. Messages are listed
      // from the newest, so the pending one stands before the one that Anna's chat already had.
      const found = await td.query({
        "@type": "getChatHistory",
        chat_id: anna.id,
        limit: 10,
        only_local: true,
      });
      expect(found).toMatchObject({
        messages: [{ id: sent.id }, { content: { text: { text: "Hello from Anna" } } }],
      });
      // The folder's id was given before the restart and must still be valid.
      expect(await td.query({ "@type": "getChatFolder", chat_folder_id: folder.id as number })).toMatchObject(
        { included_chat_ids: [-group.id] },
      );
    }));

  it("goes on sending a file after a restart, and notices that it is gone when asked for it", () =>
    withSignedInLibrary(async (td) => {
      const folder = mkdtempSync(join(tmpdir(), "zelk-sent-"));
      const path = join(folder, "note.txt");
      writeFileSync(path, "text");
      const document = { "@type": "inputFileLocal", path } as const;
      await td.query({
        "@type": "sendMessage",
        chat_id: anna.id,
        input_message_content: {
          "@type": "inputMessageDocument",
          document: { "@type": "inputDocument", document },
        },
      });
      // The file is still there at this point, so the library can take up the pending message
      // again and announce it as new, with the same path.
      await td.restart();
      const pending = await td.nextUpdate((one) => one["@type"] === "updateNewMessage");
      expect(pending).toMatchObject({
        message: {
          sending_state: { "@type": "messageSendingStatePending" },
          content: { document: { document: { local: { path } } } },
        },
      });
      // Only now does the file go, after the restarted library has shown that it still knows it.
      rmSync(folder, { recursive: true });
      // The test counts on the document being file 1 in the restarted library, and doesn't take
      // the number from the pending message. If another file were registered earlier, this would
      // ask about the wrong one.
      const file = { file_id: 1, priority: 1, offset: 0, limit: 0, synchronous: false };
      // Whether the download fails doesn't matter here. The request is made so that the library
      // looks at the file, and the emptied path afterwards is the result that counts.
      await td.query({ "@type": "downloadFile", ...file }).catch(() => {});
      expect(await td.query({ "@type": "getFile", file_id: 1 })).toMatchObject({ local: { path: "" } });
    }));
});

describeLibrary("the real library, connected", () => {
  it("sends a text under a new id and receives one", () =>
    withConnectedLibrary(async (td, telegram) => {
      const { id } = await td.query({
        "@type": "sendMessage",
        chat_id: anna.id,
        input_message_content: {
          "@type": "inputMessageText",
          text: { "@type": "formattedText", text: "Hi" },
        },
      });
      const sent = await td.nextUpdate((update) => update["@type"] === "updateMessageSendSucceeded");
      // The message gets another id once it is sent, and old_message_id is the link to the
      // temporary one. A message without a sending state counts as sent.
      expect(sent).toMatchObject({ old_message_id: id, message: { content: { text: { text: "Hi" } } } });
      expect(TdJson.obj(sent, "message")).not.toHaveProperty("sending_state");

      new Others(telegram).say(telegram.openChat("user", anna.id), anna.id, "Hello back");
      // The account's own "Hi" is announced by an updateNewMessage too, so the direction has to be
      // checked.
      const received = await td.nextUpdate(
        (update) =>
          update["@type"] === "updateNewMessage" && TdJson.obj(update, "message")?.is_outgoing === false,
      );
      expect(received).toMatchObject({
        message: { chat_id: anna.id, content: { text: { text: "Hello back" } } },
      });
    }));

  it("sends on at once in another network, where the old connections are dead", () =>
    withConnectedLibrary(async (td, telegram) => {
      const networkChanges = new Broadcast<void>();
      // A stand-alone substitute for an account, with just the two members given here. The query
      // method is bound because it would lose its object when called as ask. Neither its updates
      // nor accountOpened ever fire, so only the network change can cause a reaction.
      const account = { ask: td.query.bind(td), updates: new Broadcast<TdUpdate>() };
      followNetwork(networkChanges, { openAccounts: [account], accountOpened: new Broadcast() });
      // The connections have to be dead before the change is announced, as on a real move, and the
      // text is sent after both.
      telegram.line.goSilent();
      networkChanges.add();
      await td.query({
        "@type": "sendMessage",
        chat_id: anna.id,
        input_message_content: { "@type": "inputMessageText", text: text("From the train") },
      });
      await td.nextUpdate((update) => update["@type"] === "updateMessageSendSucceeded", 20_000);
    }));

  it.each(["the user signs out", "the session is ended from another device"])("closes when %s", (cause) =>
    withConnectedLibrary(async (td, telegram) => {
      if (cause === "the user signs out") await td.query({ "@type": "logOut" });
      else telegram.endSessions();
      // The states are awaited one after the other, so Closed counts only once LoggingOut has been
      // seen. Both causes must lead through the same two states.
      for (const state of ["LoggingOut", "Closed"]) {
        await td.nextUpdate(
          (update) => TdJson.obj(update, "authorization_state")?.["@type"] === `authorizationState${state}`,
        );
      }
    }),
  );
});
