import { expect, test } from "vitest";
import { ChatOutbox } from "../../src/chat/model/outbox/ChatOutbox.ts";
import { onMachine } from "./onMachine.ts";
import { ownTexts } from "./ownTexts.ts";
import { sendAtEnd } from "./sendAtEnd.ts";
import { writeMeanwhile } from "./writeMeanwhile.ts";

test.each([
  ["it arrived", true],
  ["the library forgot it", false],
])(
  "as long as Telegram doesn't say what became of a message, it isn't called unsent, and then it is there once: %s",
  (_, arrives) =>
    onMachine(async (machine) => {
      const { answers, time } = machine;
      const chat = machine.chat("Slow Hikers");
      await sendAtEnd(machine, chat, "Last word", { arrives });
      if (!arrives) chat.messages.remove(chat.messages.newest!.id);
      writeMeanwhile(machine, chat, 300);
      const questions = ["getChatHistory", "searchChatMessages"];
      for (const name of questions) answers[name] = { refused: 1, error: "500 Internal Server Error" };
      await machine.start(20);
      await time.pass(60_000);
      const entries = () => ChatOutbox.of(machine.run.account, chat.id).entries;
      expect(entries().filter(({ state }) => state === "refused")).toEqual([]);

      for (const name of questions) delete answers[name];
      await time.pass(600_000);
      expect(ownTexts(chat)).toEqual(["Last word"]);
      expect(entries()).toEqual([]);
    }),
);
