/*
 * Checks that pictures from secret chats vanish from the disk when the chat is closed by the other
 * side or deleted here, while a chat that goes on keeps its picture. A simulated partner is driven
 * by the library's own updates until its photo has been downloaded.
 */
import { existsSync } from "node:fs";
import { expect, it } from "vitest";
import type { file } from "../../protocol/generated/td.ts";
import { sample } from "../../simulator/media/sample.ts";
import { deleteSecretFiles } from "../../src/tdlib/files/deleteSecretFiles.ts";
import type { TdAccount } from "../../src/tdlib/TdAccount.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { SecretChat } from "../telegram/world/SecretChat.ts";
import { openLibraryAccount } from "./openLibraryAccount.ts";
import { withTown } from "./withLibrary.ts";

/** Somebody begins a secret chat and shows a picture there, which is on the disk then. */
async function showPicture(td: TdAccount, begin: () => SecretChat) {
  // The listener is in place before the chat begins, so no early update is missed. It uses chat
  // only after the sample has been read, when begin() has long returned.
  const found = new Promise<{ chat_id: number; photo: file }>((resolve) => {
    const following = td.updates.listen((update) => {
      if (update["@type"] === "updateNewChat" && update.chat.type["@type"] === "chatTypeSecret")
        void td.ask({ "@type": "openChat", chat_id: update.chat.id });
      if (
        update["@type"] === "updateSecretChat" &&
        update.secret_chat.state["@type"] === "secretChatStateReady"
      )
        void sample("photos/cake-0.jpg")
          .read()
          .then((picture) => chat.showPhoto(Buffer.from(picture)));
      if (update["@type"] !== "updateNewMessage" || update.message.content["@type"] !== "messagePhoto")
        return;
      // Without this, the listener would also react to the next secret chat and show a second
      // picture in this one.
      following.dispose();
      resolve({ chat_id: update.message.chat_id, photo: update.message.content.photo.sizes.at(-1)!.photo });
    });
  });
  const chat = begin();
  const { chat_id, photo } = await found;
  // Synchronous makes the answer wait for the whole download, so the path in it is final.
  const whole = { priority: 32, offset: 0, limit: 0, synchronous: true };
  const { local } = await td.query({ "@type": "downloadFile", file_id: photo.id, ...whole });
  return { chat, chat_id, isOnDisk: () => existsSync(local.path) };
}

describeLibrary("the pictures of a secret chat", () => {
  it("leave the disk with it, whoever ends it, and no others do", () =>
    withTown(async (client, { account, ana, bob }) => {
      const { td } = openLibraryAccount(client);
      deleteSecretFiles(td);
      // The awaits run one after another, which matters because the listener doesn't check whose
      // photo arrives. Ana has two chats, so deletion must go by chat, not by person.
      const [ended, deleted, other] = [
        await showPicture(td, () => SecretChat.from(account, ana)),
        await showPicture(td, () => SecretChat.from(account, bob)),
        await showPicture(td, () => SecretChat.from(account, ana)),
      ];
      const areOnDisk = () => [ended, deleted, other].map(({ isOnDisk }) => isOnDisk());
      expect(areOnDisk()).toEqual([true, true, true]);
      ended.chat.close(true);
      await td.query({ "@type": "deleteChat", chat_id: deleted.chat_id });
      // Deletion happens some time after the updates, hence the polling.
      await expect.poll(areOnDisk).toEqual([false, false, true]);
    }));
});
