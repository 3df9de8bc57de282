import { expect, test } from "vitest";
import type { Chat } from "../../simulator/state/Chat.ts";
import { forwardMessagesWithOptions } from "../../src/chat/model/actions/forwardMessages.ts";
import { deliver } from "../../src/chat/model/outbox/deliver.ts";
import { contents } from "../../src/chat/model/sending/contents.ts";
import { tellNotSent } from "../../src/chat/tellNotSent.ts";
import { appOverlay } from "../../src/components/overlay/Overlay.ts";
import type { Machine } from "./Machine.ts";
import { onMachine } from "./onMachine.ts";
import { ownMessages } from "./ownMessages.ts";

/** After a minute of errors the library gives up on what Telegram may have. */
const givingUp = (done: number) => ({
  takes: 60_000,
  refused: 1,
  error: "429 Too Many Requests: retry after 32",
  isRefusedAtOnce: false,
  done,
});

/** With this, nobody can look yet whether Telegram has something. */
const unanswered = { refused: 1, error: "500 Internal Server Error" };

const elsewhere = ({ run }: Machine, { id }: Chat, ...texts: readonly string[]) =>
  deliver(
    run.account,
    id,
    texts.map((text) => contents.text({ text, entities: [] })),
    0,
  );

/** Each gives what its sender is told. */
const ways: Readonly<Record<string, (machine: Machine, chat: Chat) => Promise<unknown>>> = {
  "from its chat": async ({ run }, { id }) => run.open(id).sendFormatted("ok", []),
  "from elsewhere": (machine, chat) => elsewhere(machine, chat, "ok").then(({ arrived }) => arrived),
  "to be sent later": async ({ run, world }, { id }) =>
    run.open(id).sendFormatted("ok", [], new Date((world.now() + 3600) * 1000)),
  forwarded: async (machine, { id }) => {
    const source = machine.chat("Canal Street 14");
    const [, older] = source.messages.idsBelow(source.messages.newest!.id);
    const way = { sendCopy: false, removeCaption: false };
    const { account } = machine.run;
    const sent = await forwardMessagesWithOptions(account, source.id, [older!], way, id, async () => true);
    return sent!.arrived;
  },
};

test.each(Object.keys(ways))("what the library gave up on is there once if Telegram has it: %s", (way) =>
  onMachine(async (machine) => {
    const { answers, time } = machine;
    const chat = machine.chat("Oscar Nyström");
    tellNotSent(machine.run.account);
    answers.sendMessage = givingUp(1);
    const outcome = Promise.allSettled([ways[way]!(machine, chat)]);
    await time.pass(50_000);
    answers.getChat = unanswered;
    await time.pass(30_000);
    delete answers.getChat;
    await time.pass(120_000);
    expect(await outcome).toMatchObject([{ status: "fulfilled" }]);
    const all = [...ownMessages(chat), ...chat.scheduled.values()];
    expect(all.map(({ sending_state }) => sending_state)).toEqual([undefined]);
    expect(appOverlay.toasts).toEqual([]);
  }),
);

test("what the library gave up on stands as not sent only if Telegram lacks it", () =>
  onMachine(async (machine) => {
    const { answers, time } = machine;
    const chat = machine.chat("Oscar Nyström");
    const model = machine.run.open(chat.id, { openAtLatest: true });
    await time.pass(1000);
    for (const done of [1, 0, 1]) {
      answers.sendMessage = givingUp(done);
      void model.sendFormatted("ok", []);
      await time.pass(100);
    }
    await time.pass(120_000);
    const states = ownMessages(chat).map(({ sending_state }) => sending_state?.["@type"]);
    expect(states.sort()).toEqual(["messageSendingStateFailed", undefined, undefined]);
  }));

test("whoever sends from elsewhere has it back when Telegram lacks it, and nothing stays in the chat", () =>
  onMachine(async (machine) => {
    const chat = machine.chat("Oscar Nyström");
    machine.answers.sendMessage = givingUp(0);
    const outcome = Promise.allSettled([ways["from elsewhere"]!(machine, chat)]);
    await machine.time.pass(120_000);
    expect(await outcome).toMatchObject([{ status: "rejected" }]);
    expect(ownMessages(chat)).toEqual([]);
  }));

test("who tries again before it is known whether Telegram has it sends it once", () =>
  onMachine(async (machine) => {
    const { answers, time } = machine;
    const chat = machine.chat("Oscar Nyström");
    const model = machine.run.open(chat.id, { openAtLatest: true });
    await time.pass(1000);
    answers.sendMessage = givingUp(1);
    void model.sendFormatted("ok", []);
    await time.pass(50_000);
    answers.getChat = unanswered;
    await time.pass(12_000);
    answers.sendMessage = {};
    void model.retryMessage(model.messages.find(({ isFailed }) => isFailed)!.id);
    await time.pass(5000);
    delete answers.getChat;
    await time.pass(120_000);
    expect(ownMessages(chat).map(({ sending_state }) => sending_state)).toEqual([undefined]);
  }));

test("new words that Telegram has aren't refused because the library gave up on them", () =>
  onMachine(async (machine) => {
    const { answers, time } = machine;
    const chat = machine.chat("Oscar Nyström");
    const model = machine.run.open(chat.id, { openAtLatest: true });
    await time.pass(1000);
    void model.sendFormatted("At seven", []);
    await time.pass(5000);
    answers.editMessageText = givingUp(1);
    const outcome = Promise.allSettled([model.editMessageText(chat.messages.newest!.id, "At eight", [])]);
    await time.pass(600_000);
    expect(await outcome).toMatchObject([{ status: "fulfilled" }]);
  }));
