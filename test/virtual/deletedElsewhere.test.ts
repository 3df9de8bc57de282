import { expect, test } from "vitest";
import { deleteFrom } from "../../simulator/requests/messageActions.ts";
import { noteArrival } from "../../simulator/state/sending.ts";
import { onMachine } from "./onMachine.ts";
import { ownTexts } from "./ownTexts.ts";
import { sendAtEnd } from "./sendAtEnd.ts";

test.each([
  ["the library knew of it", true],
  ["nobody here knew of it", false],
])("what arrived as the program ended, and was deleted on the phone, isn't sent again: %s", (_, arrives) =>
  onMachine(async (machine) => {
    const { time, world } = machine;
    const chat = machine.chat("Oscar Nyström");
    await sendAtEnd(machine, chat, "Regretted", { arrives });
    world.missed.push(() => {
      const { account } = world;
      if (!arrives) noteArrival(account, chat, chat.messages.newest!);
      deleteFrom(account, chat, [chat.messages.newest!.id]);
    });
    await machine.start(20);
    await time.pass(60_000);
    expect(ownTexts(chat)).toEqual([]);
  }),
);
