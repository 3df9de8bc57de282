import { expect, test } from "vitest";
import { onMachine } from "./onMachine.ts";

test("a new text for a message that can't be changed any more goes on as one of its own", () =>
  onMachine(async (machine) => {
    const { time } = machine;
    const { id } = machine.chat("Oscar Nyström");
    const open = async () => {
      const model = machine.run.open(id, { openAtLatest: true });
      await time.pass(1000);
      return model;
    };
    const model = await open();
    void model.sendFormatted("At the station", []);
    await time.pass(1000);
    model.setEdit(model.messages.at(-1)!);
    model.setDraft("At the station, platform 2", []);
    await time.pass(1000);
    await machine.end("window", 0);
    time.now += 3 * 24 * 3_600_000;
    await machine.start();
    const { draftText, editing } = await open();
    expect([draftText, editing]).toEqual(["At the station, platform 2", undefined]);
  }));
