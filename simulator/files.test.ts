/*
 * Tests how files live in a simulated account: generated photos, sent documents, partial downloads
 * and profile films. What lasts is in a `MemoryFileStore` made by the test, so a second client on
 * the same store plays the part of a later run. Each test opens and closes its own clients. The
 * film tests share `openFilm`, which sets how long downloads take and what share of them fails.
 */
import { expect, it } from "vitest";
import type * as td from "../protocol/generated/td.ts";
import { MemoryFileStore } from "./core/FileStore.ts";
import { SimulatorClient } from "./testing/SimulatorClient.ts";

/** Opens chats in turn, as a user would, and gives the newest photo of each. */
async function photosOf(titles: readonly string[], files: MemoryFileStore): Promise<Map<string, unknown>> {
  // The clock stands still at one moment, so that two runs can't differ because of the time.
  const client = await SimulatorClient.signedIn({ files, now: () => 1_750_000_000 });
  const { chat_ids } = await client.ask("getChats", { chat_list: { "@type": "chatListMain" }, limit: 100 });
  const photos = new Map<string, unknown>();
  // The titles form the outer loop, so chats are opened in the order given and not in that of the
  // chat list.
  for (const title of titles) {
    for (const chat_id of chat_ids) {
      if ((await client.ask("getChat", { chat_id })).title !== title) continue;
      const filter = { "@type": "searchMessagesFilterPhoto" } as const;
      const { messages } = await client.ask("searchChatMessages", { chat_id, filter, limit: 1 });
      const { photo } = messages[0]!.content as td.messagePhoto;
      const file_id = photo.sizes.at(-1)!.photo.id;
      const { local } = await client.ask("downloadFile", { file_id, priority: 1, synchronous: true });
      // Keeps the bytes instead of an id or path, so that the runs are compared by the pictures
      // themselves.
      photos.set(title, await files.read(local.path));
    }
  }
  client.close();
  expect(client.faults).toEqual([]);
  return photos;
}

it("finds the same pictures in a later run, whichever chat is opened first", async () => {
  const files = new MemoryFileStore();
  const first = await photosOf(["Slow Hikers", "Community Garden"], files);
  // The second run uses the same store but opens the chats the other way round. `toEqual` compares
  // maps by key, so the order of entries doesn't matter.
  expect(await photosOf(["Community Garden", "Slow Hikers"], files)).toEqual(first);
  // Without this, the test would also pass if all chats had the same picture.
  expect(first.get("Slow Hikers")).not.toEqual(first.get("Community Garden"));
});

it("has a sent file from the server once it is gone from the disk, and its message after a restart", async () => {
  const files = new MemoryFileStore();
  await files.write("/tmp/note.txt", new Uint8Array([1, 2]));
  const client = await SimulatorClient.signedIn({ files });
  const { chat_ids } = await client.ask("getChats", { chat_list: { "@type": "chatListMain" }, limit: 1 });
  const document = { "@type": "inputFileLocal", path: "/tmp/note.txt" } as const;
  const sent = await client.ask("sendMessage", {
    chat_id: chat_ids[0]!,
    input_message_content: {
      "@type": "inputMessageDocument",
      document: { "@type": "inputDocument", document },
    },
  });
  // The file's id comes from the first answer, the message's id from the update about success: a
  // message gets its final id only when it is sent.
  const file_id = (sent.content as td.messageDocument).document.document.id;
  const { message } = await client.until("updateMessageSendSucceeded");
  // With the original gone, the download below can't simply give back the path that was sent.
  await files.remove("/tmp/note.txt");
  const { local } = await client.ask("downloadFile", { file_id, priority: 1, synchronous: true });
  expect(await files.read(local.path)).toEqual(new Uint8Array([1, 2]));
  await client.ask("close", {});
  // Waits for the closed state, so that the next client doesn't start on the store while this one
  // still uses it.
  await client.until("updateAuthorizationState", ({ authorization_state: state }) => {
    return state["@type"] === "authorizationStateClosed";
  });
  client.close();
  // Now neither the original nor the downloaded copy is left, and the message has to be found all
  // the same.
  await files.remove(local.path);

  const later = await SimulatorClient.signedIn({ files });
  const { content } = await later.ask("getMessage", { chat_id: chat_ids[0]!, message_id: message.id });
  expect(content["@type"]).toBe("messageDocument");
  later.close();
});

/** The large film of the demo, in an account whose downloads take a while. */
async function openFilm(takes: number, refused = 0) {
  const files = new MemoryFileStore();
  // The rule covers `downloadFile` alone, so the search below is not slowed. `refused` is a share
  // from 0 to 1, where 1 means all.
  const client = await SimulatorClient.signedIn({ files, answers: { downloadFile: { takes, refused } } });
  const filter = { "@type": "searchMessagesFilterVideo" } as const;
  const { messages } = await client.ask("searchMessages", { query: "crossing", filter, limit: 1 });
  const { video } = (messages[0]!.content as td.messageVideo).video;
  // `synchronous` holds back the answer until the wanted part is there or the download has failed.
  // A limit of 0 means up to the end.
  const load = (offset: number, limit: number) =>
    client.ask("downloadFile", { file_id: video.id, priority: 32, offset, limit, synchronous: true });
  const readable = async (offset: number) =>
    (await client.ask("getFileDownloadedPrefixSize", { file_id: video.id, offset })).size;
  return { client, files, video, load, readable };
}

const mebi = 1024 * 1024;

it("loads the part that is asked for, and leaves holes", async () => {
  const { client, files, load, readable } = await openFilm(0);
  const { local } = await load(20 * mebi, mebi);
  expect(local).toMatchObject({ download_offset: 20 * mebi, downloaded_prefix_size: mebi });
  // Five bytes into the loaded mebibyte, 1,048,576 - 5 = 1,048,571 bytes can still be read in a
  // row. At 0 there is only a hole.
  expect([await readable(0), await readable(20 * mebi + 5)]).toEqual([0, mebi - 5]);
  // Read before the full load, to be compared with the whole film afterwards. The hole before the
  // part reads as zeros.
  const partial = Buffer.from((await files.read(local.path))!);
  expect(partial.subarray(0, 20 * mebi).every((byte) => byte === 0)).toBe(true);

  const whole = await load(0, 0);
  expect(whole.local.is_downloading_completed).toBe(true);
  const bytes = await files.read(whole.local.path);
  // The numbers are the start and end in `bytes`, then the start in `partial`, which is compared
  // up to its end. The result 0 thus also shows that the partial file stops at 21 MiB.
  expect(partial.compare(bytes!, 20 * mebi, 21 * mebi, 20 * mebi)).toBe(0);
  client.close();
});

it("gives a file's download to the latest request, and can refuse it on the way", async () => {
  const { client, load } = await openFilm(40);
  // Not awaited, so that this download is still running when the second request for the same file
  // takes it over.
  const first = load(0, 0);
  const second = load(10 * mebi, mebi);
  await expect(first).rejects.toThrow("another downloadFile request");
  // Only the mebibyte of the second request counts as loaded, although the first had asked for the
  // whole film.
  expect((await second).local).toMatchObject({ is_downloading_active: false, downloaded_size: mebi });
  client.close();

  const unlucky = await openFilm(1, 1);
  await expect(unlucky.load(0, 0)).rejects.toThrow("failed");
  // The refusal comes after some bytes have arrived, and these stay readable.
  expect(await unlucky.readable(0)).toBeGreaterThan(0);
  unlucky.client.close();
});

it("makes profile photos of films, but only of MP4 files", async () => {
  const files = new MemoryFileStore();
  // An MP4 file has "ftyp" after its first four bytes. The forty zeros of the other file lack it,
  // so content and name both differ.
  await files.write("/tmp/film.mp4", new TextEncoder().encode("\0\0\0\u0018ftypisom"));
  await files.write("/tmp/film.mkv", new Uint8Array(40));
  const client = await SimulatorClient.signedIn({ files });
  const photoOf = (path: string) =>
    ({ "@type": "inputChatPhotoAnimation", animation: { "@type": "inputFileLocal", path } }) as const;
  await client.ask("setProfilePhoto", { photo: photoOf("/tmp/film.mp4") });
  const me = await client.ask("getMe", {});
  const { photos } = await client.ask("getUserProfilePhotos", { user_id: me.id, offset: 0, limit: 1 });
  // The photo in the profile and the first in the list must be the same one, hence the comparison
  // by id.
  expect(me.profile_photo).toMatchObject({ id: photos[0]!.id, has_animation: true });
  expect(photos[0]!.animation?.file.local.path).toBe("/tmp/film.mp4");
  await expect(client.ask("setProfilePhoto", { photo: photoOf("/tmp/film.mkv") })).rejects.toThrow(
    "VIDEO_FILE_INVALID",
  );
  client.close();
  expect(client.faults).toEqual([]);
});
