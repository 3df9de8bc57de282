import { expect, test } from "vitest";
import type * as td from "../../protocol/generated/td.ts";
import { make } from "../../simulator/core/make.ts";
import { fromChat, fromUser } from "../../simulator/world/message.ts";
import { forwardAll } from "../../src/chat/model/actions/forwardMessages.ts";
import { ChatOutbox } from "../../src/chat/model/outbox/ChatOutbox.ts";
import { ownChannel, savedMessages } from "./deeds/places.ts";
import { onMachine } from "./onMachine.ts";
import { ownMessages } from "./ownMessages.ts";
import { ownTexts } from "./ownTexts.ts";
import { sendAtEnd } from "./sendAtEnd.ts";
import { writeMeanwhile } from "./writeMeanwhile.ts";

test("what the library forgot isn't taken for something older when what stood between them was deleted", () =>
  onMachine(async (machine) => {
    const { answers, time } = machine;
    const chat = machine.chat("Oscar Nyström");
    const model = machine.run.open(chat.id, { openAtLatest: true });
    await time.pass(1000);
    void model.sendFormatted("At fife", []);
    await time.pass(1000);
    void model.editMessageText(chat.messages.newest!.id, "At five", []);
    void model.sendFormatted("Wrong chat", []);
    await time.pass(1000);
    void model.deleteMessages([chat.messages.newest!.id]);
    await time.pass(1000);
    answers.sendMessage = { takes: 60_000 };
    void model.sendFormatted("ok", []);
    await time.pass(100);
    await machine.end("machine", 0);
    machine.forgetNewest();
    delete answers.sendMessage;
    await machine.start();
    await time.pass(60_000);
    expect(ownTexts(chat)).toEqual(["At five", "ok"]);
  }));

test("what waits for a line stands once in its chat and can be taken back, while something else is looked for", () =>
  onMachine(async (machine) => {
    const { time } = machine;
    const chat = machine.chat("Oscar Nyström");
    const source = machine.chat("Canal Street 14");
    const [, older] = source.messages.idsBelow(source.messages.newest!.id);
    machine.setOffline(true);
    void forwardAll(machine.run.account, source.id, [older!], chat.id);
    await time.pass(1000);
    const model = machine.run.open(chat.id, { openAtLatest: true });
    await time.pass(1000);
    void model.sendFormatted("Look", []);
    await time.pass(100);
    await machine.end("machine", 0);
    await machine.start();
    const next = machine.run.open(chat.id, { openAtLatest: true });
    await time.pass(5000);
    const shown = next.messages.filter(({ text }) => text === "Look");
    expect(shown).toHaveLength(1);

    void next.cancelSendingMessage(shown[0]!.id);
    await time.pass(100);
    await machine.end("machine", 0);
    machine.isOffline = false;
    await machine.start();
    await time.pass(60_000);
    expect(ownTexts(chat)).not.toContain("Look");
  }));

test("what is looked for once more isn't taken for the same words that were said since", () =>
  onMachine(async (machine) => {
    const { answers, time } = machine;
    const chat = machine.chat("Slow Hikers");
    await sendAtEnd(machine, chat, "ok", { arrives: false });
    chat.messages.remove(chat.messages.newest!.id);
    writeMeanwhile(machine, chat, 300);
    const questions = ["getChatHistory", "searchChatMessages"];
    for (const name of questions) answers[name] = { refused: 1 };
    await machine.start(20);
    await time.pass(60_000);
    const outbox = ChatOutbox.of(machine.run.account, chat.id);
    const [unknown] = outbox.entries;
    expect(unknown).toMatchObject({ state: "refused", mayHaveArrived: true });

    for (const name of questions) delete answers[name];
    answers.sendMessage = { takes: 20_000 };
    void machine.run.open(chat.id, { openAtLatest: true }).sendFormatted("ok", []);
    await time.pass(1000);
    void outbox.retry(unknown!, 0);
    await time.pass(60_000);
    expect(ownTexts(chat)).toEqual(["ok", "ok"]);
  }));

test("what was forwarded stands there once, though the library dies again while its source is loaded", () =>
  onMachine(async (machine) => {
    const { answers, time } = machine;
    const chat = machine.chat("Oscar Nyström");
    const source = machine.chat("Canal Street 14");
    const [, older] = source.messages.idsBelow(source.messages.newest!.id);
    answers.sendMessage = { takes: 60_000 };
    void forwardAll(machine.run.account, source.id, [older!], chat.id);
    await time.pass(100);
    await machine.end("machine", 0);
    delete answers.sendMessage;
    answers.getMessage = { takes: 5000 };
    await machine.start();
    await time.pass(1000);
    await machine.end("library", 30);
    await machine.start();
    await time.pass(60_000);
    expect(ownTexts(chat)).toHaveLength(1);
  }));

test("what was forwarded from one's own notes isn't taken for the same words that Telegram refused", () =>
  onMachine(async (machine) => {
    const { answers, time } = machine;
    const notes = machine.chat(savedMessages);
    const chat = machine.chat("Oscar Nyström");
    void machine.run.open(notes.id, { openAtLatest: true }).sendFormatted("ok", []);
    await time.pass(1000);
    answers.sendMessage = { takes: 60_000 };
    void forwardAll(machine.run.account, notes.id, [notes.messages.newest!.id], chat.id);
    await time.pass(100);
    void machine.run.open(chat.id, { openAtLatest: true }).sendFormatted("ok", []);
    await time.pass(100);
    await machine.end("machine", 0);
    // The next library hears of both answers before anybody looks.
    const [said, forwarded] = ownMessages(chat);
    for (const { id } of [said!, forwarded!]) chat.messages.remove(id);
    const error = { "@type": "error", code: 400, message: "REFUSED" } as const;
    const sending_state = make<td.messageSendingStateFailed>({ "@type": "messageSendingStateFailed", error });
    chat.messages.put({ ...said!, id: said!.id + 1, sending_state });
    chat.messages.put({ ...forwarded!, id: chat.nextServerMessageId(), sending_state: undefined });
    delete answers.sendMessage;
    await machine.start();
    await time.pass(60_000);
    expect(ownTexts(chat)).toEqual(["ok", "ok"]);
  }));

test("what was saved from another chat as the program ended isn't saved again, though the library calls it incoming", () =>
  onMachine(async (machine) => {
    const { answers, time } = machine;
    const notes = machine.chat(savedMessages);
    const source = machine.chat("Canal Street 14");
    const [, older] = source.messages.idsBelow(source.messages.newest!.id);
    answers.sendMessage = { takes: 60_000 };
    void forwardAll(machine.run.account, source.id, [older!], notes.id);
    await time.pass(100);
    await machine.end("machine", 0);
    const saved = notes.messages.newest!;
    notes.messages.remove(saved.id);
    const topic_id = { "@type": "messageTopicSavedMessages", saved_messages_topic_id: source.id } as const;
    const arrived = {
      id: notes.nextServerMessageId(),
      sending_state: undefined,
      is_outgoing: false,
      topic_id,
    };
    notes.messages.put({ ...saved, ...arrived });
    delete answers.sendMessage;
    await machine.start();
    await time.pass(60_000);
    expect(notes.messages.newest!.id).toBe(arrived.id);
  }));

test("what arrived as the library died, and it goes on sending in vain, stands there once in the end", () =>
  onMachine(async (machine) => {
    const { answers, time } = machine;
    const notes = machine.chat(savedMessages);
    answers.sendMessage = { takes: 60_000 };
    void machine.run.open(notes.id, { openAtLatest: true }).sendFormatted("Kept", []);
    await time.pass(100);
    await machine.end("library", 0);
    const { sending_state: _, ...message } = notes.messages.newest!;
    notes.messages.put({ ...message, id: notes.nextServerMessageId() });
    const error = "429 Too Many Requests: retry after 32";
    answers.sendMessage = { takes: 60_000, refused: 1, error, isRefusedAtOnce: false };
    await machine.start();
    await time.pass(120_000);
    expect(ownMessages(notes).map(({ sending_state }) => sending_state)).toEqual([undefined]);
  }));

test("what was sent in a channel's name as everything ended isn't sent again by whoever speaks as themselves since", () =>
  onMachine(async (machine) => {
    const { chats, users } = machine.world;
    const chat = machine.chat("Slow Hikers");
    const speakAs = (message_sender_id: td.MessageSender) =>
      chats.change(
        chat,
        { message_sender_id },
        { "@type": "updateChatMessageSender", chat_id: chat.id, message_sender_id },
      );
    speakAs(fromChat(machine.chat(ownChannel).id));
    await sendAtEnd(machine, chat, "ok", { arrives: true });
    writeMeanwhile(machine, chat, 300);
    speakAs(fromUser(users.me));
    await machine.start(20);
    await machine.time.pass(60_000);
    expect(ownTexts(chat)).toEqual(["ok"]);
  }));
