import { expect, test } from "vitest";
import { onMachine } from "./onMachine.ts";
import { ownTexts } from "./ownTexts.ts";

test.each([
  ["before Telegram has cleared it", 100],
  ["after that", 20_000],
])("what is written in a chat while it is being cleared stays there, when it arrives %s", (_, takes) =>
  onMachine(async (machine) => {
    const { answers, run, time } = machine;
    const chat = machine.chat("Oscar Nyström");
    const model = run.open(chat.id, { openAtLatest: true });
    await time.pass(1000);
    answers.deleteChatHistory = { takes: 10_000 };
    answers.sendMessage = { takes };
    void run.account.chats.partings.clearHistory(chat.id);
    await time.pass(1000);
    void model.sendFormatted("Fresh start", []);
    await time.pass(60_000);
    expect(ownTexts(chat)).toEqual(["Fresh start"]);
    expect(model.messages.map(({ text }) => text)).toEqual(["Fresh start"]);
  }),
);
