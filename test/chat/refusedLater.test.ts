import { afterEach, beforeEach, expect, test } from "vitest";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { notSent } from "../../src/chat/model/outbox/notSent.ts";
import type { PreparedMedia } from "../../src/chat/model/records/PreparedMedia.ts";
import { tellNotSent } from "../../src/chat/tellNotSent.ts";
import { appOverlay } from "../../src/components/overlay/Overlay.ts";
import { TdLostError } from "../../src/tdlib/TdLostError.ts";
import { quiet, SimulatedAccount, settled } from "./SimulatedAccount.ts";

let account: SimulatedAccount;
let model: ChatViewModel;

beforeEach(async () => {
  account = await SimulatedAccount.start();
  account.answers.sendMessage = { refused: 1, error: "MEDIA_INVALID", isRefusedAtOnce: false };
  model = await account.open("Oscar Nyström");
  for (const name of ["a.jpg", "b.jpg", "film.mp4", "still.jpg", "paper.pdf", "song.mp3", "voice.ogg"])
    await account.files.write(`/${name}`, new Uint8Array([1]));
});

afterEach(() => account.close());

/** Sends files with a caption, as an answer. */
function sendFiles(...files: readonly PreparedMedia[]): void {
  account.prepare = async ({ path }) => files.find((file) => file.path === path)!;
  model.setReply(model.messages.at(-1));
  const items = files.map(({ path, kind }) => ({ path, kind }));
  void model.sendMediaBundle({ items, caption: "Look", sendAsFile: false, quality: "original" });
}

async function retry(): Promise<void> {
  await settled(model, () => model.messages.at(-1)!.isFailed);
  await quiet();
  account.answers.sendMessage = {};
  const { id } = model.messages.at(-1)!;
  // Two fast taps.
  await Promise.all([model.retryMessage(id), model.retryMessage(id)]);
  await settled(model, () => model.messages.every(({ isSending }) => !isSending));
  await quiet();
}

const film = { kind: "video", path: "/film.mp4", width: 40, height: 30, duration: 5 } as const;
const kinds: Readonly<Record<string, () => unknown>> = {
  text: () => model.sendFormatted("Hello", []),
  picture: () => sendFiles({ kind: "photo", path: "/a.jpg", width: 40, height: 30 }),
  album: () => sendFiles({ kind: "photo", path: "/a.jpg" }, { kind: "photo", path: "/b.jpg" }),
  film: () => sendFiles({ ...film, thumbnail: { path: "/still.jpg", width: 4, height: 3 } }),
  animation: () => sendFiles({ ...film, kind: "animation" }),
  file: () => sendFiles({ kind: "document", path: "/paper.pdf", isPlainFile: true }),
  music: () => model.sendAudio("/song.mp3"),
  "voice note": () => model.sendVoice("/voice.ogg", 3, "AAAA"),
  dice: () => model.sendFormatted("🎲", []),
  place: () => model.sendLocation(52, 13),
};

test.each(Object.keys(kinds))("a %s that Telegram refused goes out once more, as it was", async (kind) => {
  const { length } = model.messages;
  kinds[kind]!();
  await retry();
  const album = kind === "album";
  expect(model.messages.slice(length)).toMatchObject(Array(album ? 2 : 1).fill({ isFailed: false }));
  const requests = account.sent(album ? "sendMessageAlbum" : "sendMessage");
  expect(requests).toHaveLength(2);
  const { "@extra": _, options: __, ...first } = requests[0]!;
  expect(requests[1]).toMatchObject(first);
});

test.each(["deleteMessages", "sendMessage"])(
  "a refused message is sent once though the library dies at %s",
  async (moment) => {
    sendFiles({ kind: "photo", path: "/a.jpg" });
    await settled(model, () => model.messages.at(-1)!.isFailed);
    await quiet();
    const { client } = account;
    const ask = client.queryTo.bind(client);
    let isDead = false;
    client.queryTo = (request, clientId) => {
      isDead ||= request["@type"] === moment;
      return isDead ? Promise.reject(new TdLostError("gone")) : ask(request, clientId);
    };
    await model.retryMessage(model.messages.at(-1)!.id);
    expect(isDead).toBe(true);
    account.close();
    account = await SimulatedAccount.start({}, account);
    await quiet();
    model = await account.open("Oscar Nyström");
    await settled(model, () => model.messages.every(({ isSending }) => !isSending));
    expect(model.messages.filter(({ text }) => text === "Look")).toMatchObject([{ isFailed: false }]);
  },
);

test("a picture whose file is gone stays with its caption, and says why", async () => {
  sendFiles({ kind: "photo", path: "/a.jpg" });
  await account.files.remove("/a.jpg");
  await retry();
  const failed = { isFailed: true, text: "Look", failureReason: "Can't find real file path" };
  expect(model.messages.filter(({ isFailed }) => isFailed)).toMatchObject([failed]);
});

test("a picture for which the disk has no room fails in words that people know", async () => {
  account.prepare = () => Promise.reject(new Error("ENOSPC: no space left on device, write"));
  const items = [{ path: "/a.jpg", kind: "photo" } as const];
  void model.sendMediaBundle({ items, caption: "", sendAsFile: false, quality: "original" });
  await settled(model, () => model.messages.at(-1)!.isFailed);
  expect(model.messages.at(-1)!.failureReason).toBe("The disk is full");
});

test("what is refused in chats that nobody looks at is told together, without what was taken back", async () => {
  const toasts = () => appOverlay.toasts.map(({ text }) => text);
  tellNotSent(account.account);
  const others = [await account.open("Ana Ferreira"), await account.open("Lindqvists")];
  for (const chat of [model, ...others]) void chat.sendFormatted("Hello", []);
  for (const chat of [model, ...others]) await settled(chat, () => chat.messages.at(-1)!.isFailed);
  await model.deleteMessage(model.messages.at(-1)!.id);
  await expect.poll(toasts).toEqual(["Not sent to Ana Ferreira, Lindqvists: Telegram refused it"]);
});

test("the disk's refusal isn't told as Telegram's when both come together", async () => {
  tellNotSent(account.account);
  for (const [title, error] of [
    ["Ana Ferreira", "ENOSPC: no space left on device, write"],
    ["Lindqvists", "PEER_FLOOD"],
  ])
    notSent(account.account.td).add({ chatId: account.chatId(title!), error });
  const reasons = "The disk is full · Telegram has limited your account. Ask @SpamBot why";
  await expect
    .poll(() => appOverlay.toasts.at(-1)?.text)
    .toBe(`Not sent to Ana Ferreira, Lindqvists: ${reasons}`);
});
