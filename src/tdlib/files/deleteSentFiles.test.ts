import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { Platform } from "../../platform/Platform.ts";
import { SnapshotPreferences } from "../../platform/Preferences.ts";
import type { TdAccount } from "../TdAccount.ts";
import type { ScriptedBindings } from "../testing/ScriptedBindings.ts";
import { startTestClient } from "../testing/startTestClient.ts";
import { deleteSentFiles } from "./deleteSentFiles.ts";

let library: ScriptedBindings;
let account: TdAccount;
let deleted: string[];
let platform: Platform;

beforeEach(async () => {
  const started = await startTestClient();
  library = started.library;
  deleted = [];
  const files = {
    temporaryDirectory: "/data/temporary",
    delete: async (path: string) => void deleted.push(path),
  };
  const preferences = new SnapshotPreferences({ "account.0.outbox.1": JSON.stringify({ path: refused }) });
  account = started.client.activeAccount;
  platform = { files, preferences } as unknown as Platform;
  deleteSentFiles(account, platform);
  vi.useFakeTimers();
});
afterEach(() => void vi.useRealTimers());

const picked = "/data/temporary/upload-x1/trip.jpg";
const refused = "/data/temporary/upload-x2/boat.jpg";

function message(id: number, path: string, isPending = true) {
  const photo = { "@type": "file", id: 5, size: 3000, local: { path } };
  return {
    "@type": "message",
    id,
    chat_id: 1,
    ...(isPending && { sending_state: { "@type": "messageSendingStatePending" } }),
    content: { "@type": "messagePhoto", photo: { sizes: [{ photo }] } },
  };
}
const send = (id: number, path: string) =>
  library.push({ "@type": "updateNewMessage", message: message(id, path) });
const succeed = (id: number, path: string) =>
  library.push({
    "@type": "updateMessageSendSucceeded",
    old_message_id: id,
    message: message(id + 100, path, false),
  });
const remove = (id: number) =>
  library.push({ "@type": "updateDeleteMessages", chat_id: 1, message_ids: [id], is_permanent: true });
const later = () => vi.advanceTimersByTimeAsync(60_000);

it("deletes a prepared file once its message is sent or gone, and has TDLib notice it without loading anything", async () => {
  send(1, picked);
  send(2, "/data/temporary/edit.jpg");
  await later();
  expect(deleted).toEqual([]);
  succeed(1, picked);
  remove(2);
  await later();
  expect(deleted).toEqual(["/data/temporary/upload-x1", "/data/temporary/edit.jpg"]);
  expect(library.requests("downloadFile").map(({ offset }) => offset)).toEqual([3000, 3000]);
  expect(library.requests("cancelDownloadFile")).toHaveLength(2);
});

it("never touches the user's own files, what was received, nor what the program will send again", async () => {
  send(1, "/home/ana/trip.jpg");
  succeed(1, "/home/ana/trip.jpg");
  library.push({ "@type": "updateNewMessage", message: message(2, picked, false) });
  remove(2);
  send(3, refused);
  remove(3);
  await later();
  expect(deleted).toEqual([]);
});

it("keeps a file for the other message that sends it, and for a retry", async () => {
  send(1, picked);
  send(2, picked);
  succeed(1, picked);
  await later();
  library.push({ "@type": "updateMessageSendFailed", old_message_id: 2, message: message(3, picked, false) });
  await later();
  remove(3);
  send(4, picked);
  await later();
  expect(deleted).toEqual([]);
  succeed(4, picked);
  await later();
  expect(deleted).toEqual(["/data/temporary/upload-x1"]);
});

it("deletes what still waits when its account ends, but nothing that moved to another session of it", async () => {
  send(1, picked);
  send(2, refused);
  account.dispose();
  await later();
  expect(deleted).toEqual(["/data/temporary/upload-x1"]);
});

it("deletes in the next run what was sent just before the end, but nothing that another message still sends", async () => {
  send(1, picked);
  succeed(1, picked);
  send(2, "/data/temporary/edit.jpg");
  send(3, "/data/temporary/edit.jpg");
  succeed(2, "/data/temporary/edit.jpg");
  deleteSentFiles(account, platform);
  await vi.advanceTimersByTimeAsync(100);
  expect(deleted).toEqual(["/data/temporary/upload-x1"]);
});
