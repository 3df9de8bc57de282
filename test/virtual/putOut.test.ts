import { expect, test } from "vitest";
import type { Chat } from "../../simulator/state/Chat.ts";
import { leaveGroup } from "../../simulator/state/leaveGroup.ts";
import { bannedStatus, ordinaryMember, setStatus } from "../../simulator/state/members.ts";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import type { Machine } from "./Machine.ts";
import { onMachine } from "./onMachine.ts";
import { ownTexts } from "./ownTexts.ts";
import { writeMeanwhile } from "./writeMeanwhile.ts";

const group = "Transit app";

async function open(machine: Machine, chat: Chat): Promise<ChatViewModel> {
  const model = machine.run.open(chat.id, { openAtLatest: true });
  await machine.time.pass(1000);
  return model;
}

async function sendRefused(machine: Machine, model: ChatViewModel, text: string): Promise<void> {
  machine.answers.sendMessage = { refused: 1, isRefusedAtOnce: false };
  void model.sendFormatted(text, []);
  await machine.time.pass(5000);
  delete machine.answers.sendMessage;
}

async function takeIn({ time, world }: Machine, chat: Chat): Promise<void> {
  setStatus(world, chat, world.users.me, ordinaryMember);
  world.chats.move(chat, "main");
  await time.pass(1000);
}

const unsent = (text: string) => ({ text, isFailed: true, failureReason: expect.stringMatching(/./) });

test.each(["before its writer's eyes", "while they are elsewhere"])(
  "what a group puts out with its writer stands there as not sent, and goes out once they are back: %s",
  (where) =>
    onMachine(async (machine) => {
      const { answers, time, world } = machine;
      const chat = machine.chat(group);
      let model = await open(machine, chat);
      await sendRefused(machine, model, "Refused before");
      answers.sendMessage = { takes: 10_000 };
      void model.sendFormatted("On its way", []);
      await time.pass(1000);
      const both = [unsent("Refused before"), unsent("On its way")];

      const isThere = where === "before its writer's eyes";
      if (!isThere) model.dispose();
      leaveGroup(world, chat, bannedStatus);
      await time.pass(20_000);
      if (isThere) expect(model.messages).toMatchObject(both);

      delete answers.sendMessage;
      await takeIn(machine, chat);
      if (!isThere) model = await open(machine, chat);
      expect(model.messages.slice(-2)).toMatchObject(both);
      for (const { id } of model.messages.slice(-2)) await model.retryMessage(id);
      await time.pass(5000);
      expect(ownTexts(chat)).toEqual(["Refused before", "On its way"]);
      expect(model.messages.some(({ isFailed, isSending }) => isFailed || isSending)).toBe(false);
    }),
);

test("what was refused in an earlier run outlives it, too, though the library tells nothing of that", () =>
  onMachine(async (machine) => {
    const { time, world } = machine;
    const chat = machine.chat(group);
    await sendRefused(machine, await open(machine, chat), "Refused long ago");
    // In memory the library has only what came last before it began.
    for (let runs = 0; runs < 2; runs++) {
      await machine.end("reload", 0);
      writeMeanwhile(machine, chat, 1);
      await machine.start();
      await time.pass(5000);
    }
    leaveGroup(world, chat, bannedStatus);
    await time.pass(5000);
    await takeIn(machine, chat);
    const { messages } = await open(machine, chat);
    expect(messages.filter(({ isFailed }) => isFailed)).toMatchObject([unsent("Refused long ago")]);
  }));

test.each(["before its writer's eyes", "while they are elsewhere"])(
  "the new text of a message waits until its writer is back in the group: %s",
  (where) =>
    onMachine(async (machine) => {
      const { time, world } = machine;
      const chat = machine.chat(group);
      const model = await open(machine, chat);
      void model.sendFormatted("The train leaves at five", []);
      await time.pass(1000);
      const message = model.messages.at(-1)!;
      model.setEdit(message);
      model.setDraft("The train leaves at six", []);
      await time.pass(1000);
      if (where !== "before its writer's eyes") model.dispose();
      leaveGroup(world, chat, bannedStatus);
      await time.pass(1000);
      const { editing, draftText } = await open(machine, chat);
      expect([editing, draftText]).toEqual([undefined, ""]);
      await takeIn(machine, chat);
      const next = await open(machine, chat);
      expect([next.editing?.id, next.draftText]).toEqual([message.id, "The train leaves at six"]);
      await next.editMessageText(message.id, next.draftText, []);
      expect(ownTexts(chat)).toEqual(["The train leaves at six"]);
    }),
);
