import { expect, test } from "vitest";
import { fromChat } from "../../simulator/world/message.ts";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { deliver } from "../../src/chat/model/outbox/deliver.ts";
import { contents } from "../../src/chat/model/sending/contents.ts";
import { senderId } from "../../src/records/senderId.ts";
import { ownChannel } from "./deeds/places.ts";
import type { Machine } from "./Machine.ts";
import { onMachine } from "./onMachine.ts";
import { ownMessages } from "./ownMessages.ts";
import { ownTexts } from "./ownTexts.ts";

const title = "Oscar Nyström";

/** Runs a test on a machine whose disk takes so long for a write, in an open chat. */
const onDisk = (writeMs: number, test: (machine: Machine, model: ChatViewModel) => Promise<void>) =>
  onMachine(async (machine) => {
    machine.writeMs = writeMs;
    await machine.end("window", 0);
    await test(machine, await begin(machine));
  });

async function begin(machine: Machine): Promise<ChatViewModel> {
  await machine.start();
  const model = machine.run.open(machine.chat(title).id, { openAtLatest: true });
  await machine.time.pass(60_000);
  return model;
}

test.each([0, 1, 2, 3, 4, 5, 6, 8, 12])(
  "a text is there once, sent or not, when the machine stops %i things after Enter",
  (things) =>
    onDisk(700, async (machine, model) => {
      model.setDraft("Once", []);
      await machine.time.pass(5000);
      machine.run.endAfter(things);
      void model.sendFormatted("Once", []);
      await machine.time.pass(3000);
      await machine.end("machine", 0);
      const { draftText } = await begin(machine);
      expect([...ownTexts(machine.chat(title)), draftText].filter(Boolean)).toEqual(["Once"]);
    }),
);

test("what is written right after Enter stays when the library ends before it was told", () =>
  onDisk(700, async (machine, model) => {
    model.setDraft("Sent", []);
    await machine.time.pass(5000);
    void model.sendFormatted("Sent", []);
    await machine.time.pass(10);
    model.setDraft("Next", []);
    model.onDisappear();
    await machine.time.pass(1200);
    await machine.end("library", 0);
    expect((await begin(machine)).draftText).toBe("Next");
  }));

const stops = [10, 300, 710, 1000, 1390, 1500];

test.each(stops)("what goes out from elsewhere is there once when the machine stops after %i ms", (ms) =>
  onDisk(700, async (machine) => {
    const { account } = machine.run;
    const chat = machine.chat(title);
    const text = contents.text({ text: "Once", entities: [] });
    void deliver(account, chat.id, [text], 0);
    await machine.time.pass(ms);
    await machine.end("machine", 0);
    await begin(machine);
    // Before anything is on the disk, whoever wrote it still has it.
    expect(ownTexts(chat)).toEqual(ms < 700 ? [] : ["Once"]);
  }),
);

test.each(stops)("what was deleted isn't sent again when the machine stops after %i ms", (ms) =>
  onDisk(700, async (machine, model) => {
    const { time } = machine;
    const chat = machine.chat(title);
    void model.sendFormatted("Deleted", []);
    await time.pass(800);
    expect(ownTexts(chat)).toEqual(["Deleted"]);
    void model.deleteMessage(model.messages.at(-1)!.id);
    await time.pass(ms);
    const left = ownTexts(chat);
    await machine.end("machine", 0);
    await begin(machine);
    expect(ownTexts(chat)).toEqual(left);
  }),
);

test("what is taken back before the disk has it never goes out", () =>
  onDisk(700, async (machine, model) => {
    void model.sendFormatted("Taken back", []);
    await machine.time.pass(100);
    void model.cancelSendingMessage(model.messages.at(-1)!.id);
    await machine.time.pass(3000);
    expect(machine.run.library.sent.filter((request) => request["@type"] === "sendMessage")).toEqual([]);
  }));

test.each([undefined, "Mara's Plants"])(
  "several messages wait for one write where there is a choice of names, and keep theirs: %s",
  (channel) =>
    onDisk(700, async (machine) => {
      const { time, run } = machine;
      const chat = machine.chat("Slow Hikers");
      const model = run.open(chat.id, { openAtLatest: true });
      await time.pass(60_000);
      const { identities } = model;
      const other = identities.all.find(({ title }) => title === channel);
      if (other) void identities.select(other);
      await time.pass(5000);
      const texts = ["One", "Two", "Three"];
      for (const text of texts) void model.sendFormatted(text, []);
      await time.pass(900);
      expect(ownTexts(chat)).toEqual(texts);
      const writers = new Set(ownMessages(chat).map(({ sender_id }) => senderId(sender_id)));
      expect([...writers]).toEqual([identities.selected!.id]);
    }),
);

test("messages keep their order and the name that was seen, though others are chosen elsewhere until they go out", () =>
  onDisk(700, async (machine) => {
    const { answers, run, time, world } = machine;
    const chat = machine.chat("Slow Hikers");
    const model = run.open(chat.id, { openAtLatest: true });
    await time.pass(60_000);
    answers.setChatMessageSender = { takes: 1000 };
    const texts = ["One", "Two"];
    for (const text of texts) void model.sendFormatted(text, []);
    const message_sender_id = fromChat(machine.chat(ownChannel).id);
    const update = { "@type": "updateChatMessageSender", chat_id: chat.id, message_sender_id } as const;
    // The disk writes, then the library is told who speaks.
    for (const ms of [500, 1000]) {
      await time.pass(ms);
      world.chats.change(chat, { message_sender_id }, update);
    }
    await time.pass(60_000);
    expect(ownTexts(chat)).toEqual(texts);
    expect(ownMessages(chat).map(({ sender_id }) => senderId(sender_id))).toEqual([world.me.id, world.me.id]);
  }));

test("a disk that hangs keeps no message for long, and the end of the page for no moment", () =>
  onDisk(1e9, async (machine, model) => {
    const chat = machine.chat(title);
    void model.sendFormatted("First", []);
    void model.sendFormatted("Second", []);
    await machine.time.pass(3000);
    expect(ownTexts(chat)).toEqual(["First", "Second"]);
    void model.sendFormatted("Third", []);
    await machine.end("reload", 0);
    expect(ownTexts(chat)).toEqual(["First", "Second", "Third"]);
  }));

test("what is sent again stands once in a chat that is opened meanwhile", () =>
  onDisk(700, async ({ answers, run, time }, model) => {
    answers.sendMessage = { refused: 1, isRefusedAtOnce: false };
    void model.sendFormatted("Once more", []);
    await time.pass(5000);
    delete answers.sendMessage;
    void model.retryMessage(model.messages.at(-1)!.id);
    await time.pass(10);
    const next = run.open(model.chatId, { openAtLatest: true });
    await time.pass(500);
    expect(next.messages.filter(({ text }) => text === "Once more")).toHaveLength(1);
  }));
