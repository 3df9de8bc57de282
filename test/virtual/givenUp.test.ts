import { expect, test } from "vitest";
import { sayOwn } from "../../simulator/state/arrive.ts";
import { onMachine } from "./onMachine.ts";
import { ownMessages } from "./ownMessages.ts";

test("what the library gave up on stands as not sent only if Telegram lacks it", () =>
  onMachine(async (machine) => {
    const { answers, time, world } = machine;
    const chat = machine.chat("Oscar Nyström");
    const model = machine.run.open(chat.id, { openAtLatest: true });
    await time.pass(1000);
    const error = "429 Too Many Requests: retry after 32";
    answers.sendMessage = { takes: 60_000, refused: 1, error, isRefusedAtOnce: false };
    for (let count = 0; count < 3; count++) {
      void model.sendFormatted("ok", []);
      await time.pass(100);
    }
    // Telegram had taken two of them, and has said nothing but that since.
    for (let count = 0; count < 2; count++) sayOwn(world, chat, chat.messages.newest!.content);
    await time.pass(120_000);
    const states = ownMessages(chat).map(({ sending_state }) => sending_state?.["@type"]);
    expect(states.sort()).toEqual(["messageSendingStateFailed", undefined, undefined]);
  }));
