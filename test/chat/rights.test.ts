import { afterEach, beforeEach, expect, it } from "vitest";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { SimulatedAccount, settled } from "./SimulatedAccount.ts";

let account: SimulatedAccount;

beforeEach(async () => {
  account = await SimulatedAccount.start();
});
afterEach(() => account.close());

const works = (sending: Promise<void>) =>
  sending.then(
    () => true,
    () => false,
  );

/** What TDLib does; the library's own tests see to it that the simulator refuses the same. */
const taken = async (model: ChatViewModel) => ({
  poll: await works(model.sendPoll("When?", ["Now", "Then"])),
  checklist: await works(model.sendChecklist("Shopping", ["Bread"])),
});

it.each(["Ben Okafor", "Canal Street 14", "Slow Kitchen", "Mara's Plants", "Mara Lindqvist"])(
  "offers in %s what the chat takes",
  async (title) => {
    const model = await account.open(title);
    const allowed = { poll: model.allows("poll"), checklist: model.allows("checklist") };
    expect(allowed).toEqual(await taken(model));
  },
);

it("a refused poll keeps the message that it was to answer", async () => {
  const model = await account.open("Canal Street 14");
  const answered = model.messages.at(-1)!;
  model.setReply(answered);
  account.refuse("sendMessage");
  await expect(model.sendPoll("When?", ["Now", "Then"])).rejects.toThrow("REFUSED");
  expect(model.replyTo?.id).toBe(answered.id);
});

it("who comes back to a private group has its messages again, in the chat that stayed open", async () => {
  const model = await account.open("Transit app");
  const read = model.messages.map(({ id }) => id);
  await account.client.query({ "@type": "leaveChat", chat_id: model.chatId });
  await settled(model, () => model.messages.length === 0);
  await account.client.query({ "@type": "joinChat", chat_id: model.chatId });
  await settled(model, () => model.messages.length >= 30);
  const shown = model.messages.map(({ id }) => id);
  expect(shown.slice(-30)).toEqual(read.slice(-30));
});
