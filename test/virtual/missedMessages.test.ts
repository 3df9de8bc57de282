import { expect, test } from "vitest";
import { onMachine } from "./onMachine.ts";
import { ownTexts } from "./ownTexts.ts";
import { writeMeanwhile } from "./writeMeanwhile.ts";

// Of many missed messages the library loads a large group anew, with the draft that Telegram has.

test.each([
  { when: "under its writer's hands", isRestarted: false },
  { when: "in the next run", isRestarted: true },
])("half a text stays in a large group whose messages were missed, $when", ({ isRestarted }) =>
  onMachine(async (machine) => {
    const { time } = machine;
    const chat = machine.chat("Slow Hikers");
    let model = machine.run.open(chat.id, { openAtLatest: true });
    await time.pass(1000);
    machine.setOffline(true);
    model.setDraft("Half a thought", []);
    await time.pass(2000);
    if (isRestarted) {
      await machine.end("reload", 0);
      await machine.start();
      model = machine.run.open(chat.id, { openAtLatest: true });
    }
    writeMeanwhile(machine, chat, 300);
    machine.setOffline(false);
    await time.pass(10_000);
    expect(model.draftText).toBe("Half a thought");
    expect(chat.record.draft_message).toMatchObject({ content: { text: { text: "Half a thought" } } });
  }),
);

test("what was sent from there doesn't come back into the field", () =>
  onMachine(async (machine) => {
    const { time } = machine;
    const chat = machine.chat("Slow Hikers");
    const model = machine.run.open(chat.id, { openAtLatest: true });
    await time.pass(1000);
    model.setDraft("See you", []);
    await time.pass(2000);
    machine.setOffline(true);
    void model.sendFormatted("See you", []);
    await time.pass(2000);
    writeMeanwhile(machine, chat, 300);
    machine.setOffline(false);
    await time.pass(10_000);
    expect([model.draftText, ownTexts(chat)]).toEqual(["", ["See you"]]);
  }));
