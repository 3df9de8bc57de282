import { expect, test } from "vitest";
import { onMachine } from "./onMachine.ts";

test("who types without a pause loses no more than a second when everything stops", () =>
  onMachine(async (machine) => {
    const { time } = machine;
    const { id } = machine.chat("Oscar Nyström");
    const model = machine.run.open(id, { openAtLatest: true });
    await time.pass(1000);
    let text = "";
    for (let key = 0; key < 200; key++) {
      text += key % 5 === 4 ? " " : "x";
      model.setDraft(text, []);
      await time.pass(100);
    }
    await machine.end("machine", 0);
    await machine.start();
    const { draftText } = machine.run.open(id, { openAtLatest: true });
    expect(text.startsWith(draftText)).toBe(true);
    expect(text.length - draftText.length).toBeLessThanOrEqual(10);
  }));
