import { expect, it, vi } from "vitest";
import { askDeleteOptions } from "../../src/chat/actions/delete/askDeleteOptions.tsx";
import { MessageActions } from "../../src/chat/actions/MessageActions.ts";
import { tellNotSent } from "../../src/chat/tellNotSent.ts";
import { appOverlay } from "../../src/components/overlay/Overlay.ts";
import { Navigator } from "../../src/navigation/Navigator.ts";
import type { ReadLaterStore } from "../../src/readLater/ReadLaterStore.ts";
import { SimulatedAccount, settled } from "./SimulatedAccount.ts";

vi.mock("../../src/chat/actions/delete/askDeleteOptions.tsx", () => ({ askDeleteOptions: vi.fn() }));

/** The user forwards to this chat. */
function choosing(account: SimulatedAccount, title: string, meanwhile = () => {}): Navigator {
  const chat = { chatId: account.chatId(title), title };
  const push = async () => {
    meanwhile();
    return { chat, options: { removeCaption: false, sendCopy: false } };
  };
  return Object.assign(new Navigator(), { push: push as never });
}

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

  const actions = new MessageActions(model, choosing(account, "Ben Okafor"), {} as ReadLaterStore);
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

it("what is said in a secret chat can be copied and answered, and doesn't leave it", async () => {
  const account = await SimulatedAccount.start();
  const { id: chatId } = await account.client.query({ "@type": "createSecretChat", secret_chat_id: 31 });
  const model = await account.open("Ben Okafor", { chatId });
  const actions = new MessageActions(model, new Navigator(), {} as ReadLaterStore, { selectText: () => {} });
  const offered = async (text: string) => {
    const message = model.messages.findLast((one) => one.text.includes(text))!;
    return (await actions.offered(message, "normal", false))?.join(" ");
  };
  expect(model.isProtected).toBe(false);
  expect(await offered("taxes")).toBe("copy selectText reply delete");
  expect(await offered("Look at it once")).toBe("reply delete");
  account.close();
});

const lastToast = () => appOverlay.toasts.at(-1)?.text;

it("who leaves the chat that they forward from hears all the same what became of it", async () => {
  const account = await SimulatedAccount.start();
  const forward = async () => {
    const model = await account.open("Oscar Nyström");
    const navigator = choosing(account, "Ben Okafor", () => model.dispose());
    await new MessageActions(model, navigator, {} as ReadLaterStore).perform(
      "forward",
      model.messages.at(-1)!,
    );
    return lastToast();
  };
  expect(await forward()).toBe("Forwarded to Ben Okafor");
  account.refuse("forwardMessages");
  expect(await forward()).toMatch(/^Forward failed/);
  account.allow("forwardMessages");
  // Once TDLib has taken it, it stays in the other chat.
  tellNotSent(account.account);
  account.answers.sendMessage = { refused: 1, error: "CHAT_WRITE_FORBIDDEN", isRefusedAtOnce: false };
  await forward();
  await expect.poll(lastToast).toBe("Not sent to Ben Okafor: You can’t send messages in this chat");
  account.close();
});

it.each([
  [3, 1, "Forwarded 2 messages"],
  [1, 1, "Forward failed: The message was deleted"],
])("of %i messages that are forwarded while %i of them is deleted: %s", async (count, deleted, told) => {
  const account = await SimulatedAccount.start();
  const model = await account.open("Oscar Nyström", { openAtLatest: true });
  const ids = model.messages.slice(-count).map(({ id }) => id);
  const navigator = choosing(account, "Ben Okafor", () => void model.deleteMessages(ids.slice(0, deleted)));
  await new MessageActions(model, navigator, {} as ReadLaterStore).forwardMany(ids);
  expect(lastToast()).toBe(told);
  const target = await account.open("Ben Okafor");
  await settled(target, () => target.messages.every(({ isSending }) => !isSending));
  expect(target.messages.filter(({ isFailed }) => isFailed)).toEqual([]);
  account.close();
});

it("who reports a sender and blocks them hears that the report was refused", async () => {
  const account = await SimulatedAccount.start();
  const model = await account.open("Slow Hikers", { openAtLatest: true });
  const message = model.messages.findLast(({ isOutgoing, isService }) => !isOutgoing && !isService)!;
  const isDone = new Promise((resolve) =>
    vi.mocked(askDeleteOptions).mockImplementation(async ({ perform }) =>
      resolve(
        await perform({
          deleteMessage: false,
          forEveryone: false,
          reportSpam: true,
          blockSender: true,
          deleteAllFromSender: false,
        }),
      ),
    ),
  );
  account.refuse("reportChat");
  await new MessageActions(model, new Navigator(), {} as ReadLaterStore).perform("delete", message);
  expect(await isDone).toBe(false);
  expect(appOverlay.toasts.at(-1)?.text).not.toMatch(/^Done/);
  account.close();
});

it.each([
  ["Oscar Nyström", { allowReport: false, allowBlock: true, allowDeleteAllFromSender: false }],
  ["Slow Hikers", { allowReport: true, allowBlock: true, allowDeleteAllFromSender: false }],
  ["Community Garden", { allowReport: true, allowBlock: true, allowDeleteAllFromSender: true }],
  ["Lindqvists", { allowReport: false, allowBlock: true, allowDeleteAllFromSender: false }],
  ["The Canal Courier", { allowReport: true, allowBlock: false, allowDeleteAllFromSender: false }],
])("who deletes in %s is offered what Telegram does there: %j", async (title, offered) => {
  vi.mocked(askDeleteOptions).mockResolvedValue();
  const account = await SimulatedAccount.start();
  const model = await account.open(title, { openAtLatest: true });
  const message = model.messages.findLast(({ isOutgoing, isService }) => !isOutgoing && !isService)!;
  await new MessageActions(model, new Navigator(), {} as ReadLaterStore).perform("delete", message);
  expect(askDeleteOptions).toHaveBeenLastCalledWith(expect.objectContaining(offered));
  account.close();
});
