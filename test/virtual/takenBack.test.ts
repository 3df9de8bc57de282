import { expect, test } from "vitest";
import { callOff } from "../../src/chat/scheduled/callOff.ts";
import { onMachine } from "./onMachine.ts";
import { ownTexts } from "./ownTexts.ts";

test.each([
  ["Telegram was just getting it", true, 0],
  ["the machine's clock had been set to yesterday", true, -24],
  ["the library hadn't written that down", false, 0],
])("what was taken back as everything ended doesn't stay at Telegram: %s", (_, isOnline, hours) =>
  onMachine(async (machine) => {
    const { answers, time } = machine;
    const chat = machine.chat("Oscar Nyström");
    const model = machine.run.open(chat.id, { openAtLatest: true });
    await time.pass(1000);
    time.lead = hours * 3_600_000;
    answers.sendMessage = { takes: 60_000 };
    if (!isOnline) machine.setOffline(true);
    void model.sendFormatted("Taken back", []);
    await time.pass(100);
    const onItsWay = chat.messages.newest!;
    void model.cancelSendingMessage(onItsWay.id);
    await time.pass(100);
    expect(ownTexts(chat)).toEqual([]);
    await machine.end("machine", 0);
    // Without a line Telegram has nothing, but on the disk it still waits.
    if (!isOnline) chat.messages.put(onItsWay);
    machine.isOffline = false;
    delete answers.sendMessage;
    await machine.start(20);
    await time.pass(60_000);
    expect(ownTexts(chat)).toEqual([]);
  }),
);

test("what was taken back before the line was cut doesn't stay at Telegram when the library ends without one", () =>
  onMachine(async (machine) => {
    const { answers, time } = machine;
    const chat = machine.chat("Oscar Nyström");
    const model = machine.run.open(chat.id, { openAtLatest: true });
    await time.pass(1000);
    answers.sendMessage = { takes: 3000 };
    void model.sendFormatted("Taken back", []);
    await time.pass(100);
    void model.cancelSendingMessage(chat.messages.newest!.id);
    await time.pass(100);
    machine.setOffline(true);
    await time.pass(60_000);
    await machine.end("library", 0);
    await machine.start(20);
    machine.setOffline(false);
    await time.pass(60_000);
    expect(ownTexts(chat)).toEqual([]);
  }));

test("what was taken back as it arrived is deleted by the next run, when the program ends in that moment", () =>
  onMachine(async (machine) => {
    const { answers, time } = machine;
    const chat = machine.chat("Oscar Nyström");
    const model = machine.run.open(chat.id, { openAtLatest: true });
    await time.pass(1000);
    answers.sendMessage = { takes: 1000 };
    void model.sendFormatted("Taken back", []);
    await time.pass(500);
    // From here on nothing leaves the page in time.
    const { library } = machine.run;
    const send = library.send.bind(library);
    library.send = (client, request) => void (request.includes("deleteMessages") || send(client, request));
    void model.cancelSendingMessage(model.messages.at(-1)!.id);
    await time.pass(1000);
    await machine.end("machine", 0);
    expect(ownTexts(chat)).toEqual(["Taken back"]);
    await machine.start();
    await time.pass(60_000);
    expect(ownTexts(chat)).toEqual([]);
  }));

test("what was called off as everything ended isn't sent on its day", () =>
  onMachine(async (machine) => {
    const { answers, time, world } = machine;
    const chat = machine.chat("Oscar Nyström");
    const model = machine.run.open(chat.id, { openAtLatest: true });
    await time.pass(1000);
    answers.sendMessage = { takes: 60_000 };
    void model.sendFormatted("Called off", [], new Date((world.now() + 3600) * 1000));
    await time.pass(100);
    const [onItsWay] = chat.scheduled.values();
    void callOff(machine.run.account, chat.id, onItsWay!.id);
    await time.pass(100);
    await machine.end("machine", 0);
    // The library hadn't written that down.
    chat.scheduled.set(onItsWay!.id, onItsWay!);
    delete answers.sendMessage;
    await machine.start(20);
    await time.pass(60_000);
    expect(chat.scheduled.size).toBe(0);
  }));

test("what was taken back as it arrived is deleted, however long Telegram gives no answer", () =>
  onMachine(async (machine) => {
    const { answers, time } = machine;
    const chat = machine.chat("Oscar Nyström");
    const model = machine.run.open(chat.id, { openAtLatest: true });
    await time.pass(1000);
    answers.sendMessage = { takes: 1000 };
    answers.deleteMessages = { refused: 1, error: "500 INTERNAL_SERVER_ERROR" };
    void model.sendFormatted("Taken back", []);
    await time.pass(500);
    // The message passes the user's request on its way.
    const { library } = machine.run;
    const send = library.send.bind(library);
    library.send = (client, request) => {
      if (request.includes("deleteMessages")) library.send = send;
      else send(client, request);
    };
    void model.cancelSendingMessage(model.messages.at(-1)!.id);
    await time.pass(60_000);
    expect(ownTexts(chat)).toEqual(["Taken back"]);
    delete answers.deleteMessages;
    await time.pass(120_000);
    expect(ownTexts(chat)).toEqual([]);
  }));
