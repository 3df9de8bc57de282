import { expect, test } from "vitest";
import { onMachine } from "./onMachine.ts";
import { ownTexts } from "./ownTexts.ts";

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
