import { expect, it } from "vitest";
import { MessageActions } from "../../src/chat/actions/MessageActions.ts";
import type { Navigator } from "../../src/navigation/Navigator.ts";
import type { ReadLaterStore } from "../../src/readLater/ReadLaterStore.ts";
import { SimulatedAccount, settled } from "./SimulatedAccount.ts";

it.each([
  ["pictures that were sent together leave together", false, 3],
  ["of files that were sent together each has its own menu", true, 1],
])("%s", async (_, sendAsFile, count) => {
  const account = await SimulatedAccount.start();
  const model = await account.open("Oscar Nyström");
  const items = [1, 2, 3].map((index) => ({ path: `/${index}.jpg`, kind: "photo" as const }));
  for (const { path } of items) await account.files.write(path, new Uint8Array([1]));
  await model.sendMediaBundle({ items, caption: "", sendAsFile, quality: "original" });
  const album = () => model.messages.slice(-3);
  await settled(model, () => album().every(({ mediaAlbumId, isSending }) => mediaAlbumId && !isSending));

  const chat = { chatId: account.chatId("Ben Okafor"), title: "Ben Okafor" };
  const options = { removeCaption: false, sendCopy: false };
  const navigator = { push: async () => ({ chat, options }) } as unknown as Navigator;
  const actions = new MessageActions(model, navigator, {} as ReadLaterStore);
  const ids = album().map(({ id }) => id);
  await actions.perform("forward", album()[0]!);
  await actions.perform("save", album()[0]!);
  await actions.react(album()[2]!, "👍");
  expect(account.sent("addMessageReaction").map(({ message_id }) => message_id)).toEqual([ids.at(-count)]);
  expect(account.sent("forwardMessages").map(({ message_ids }) => message_ids)).toEqual([
    ids.slice(0, count),
    ids.slice(0, count),
  ]);
  account.close();
});
