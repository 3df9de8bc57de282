import { expect, test } from "vitest";
import type * as td from "../../protocol/generated/td.ts";
import { make } from "../../simulator/core/make.ts";
import { plainText } from "../../simulator/text/plainText.ts";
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

test("what the phone writes for the next message is heard, though an older one is being changed here", () =>
  onMachine(async (machine) => {
    const { time, world } = machine;
    const chat = machine.chat("Oscar Nyström");
    const model = machine.run.open(chat.id, { openAtLatest: true });
    await time.pass(1000);
    void model.sendFormatted("At five", []);
    await time.pass(1000);
    model.setEdit(model.messages.at(-1)!);
    model.setDraft("At six", []);
    const content = { "@type": "draftMessageContentText", text: plainText("Bring cake") } as const;
    const draft = make<td.draftMessage>({ "@type": "draftMessage", date: world.now(), content });
    world.untoldDrafts.changeElsewhere(chat, draft);
    await time.pass(5000);
    expect(model.draftText).toBe("At six");
    expect(model.writing.message.text).toBe("Bring cake");
  }));
