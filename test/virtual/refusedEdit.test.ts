import { expect, test } from "vitest";
import { editMessage } from "../../simulator/requests/messageActions.ts";
import { onMachine } from "./onMachine.ts";

test("a refused text waits for the user, though they had opened the message once more and left it as it was", () =>
  onMachine(async (machine) => {
    const { time, world } = machine;
    const chat = machine.chat("Oscar Nyström");
    const open = async () => {
      const model = machine.run.open(chat.id, { openAtLatest: true });
      await time.pass(1000);
      return model;
    };
    const model = await open();
    void model.sendFormatted("Meet at six", []);
    await time.pass(1000);
    const { id, content } = chat.messages.newest!;
    machine.setOffline(true);
    model.editMessageText(id, "Meet at seven", []).catch(() => {});
    await time.pass(1000);
    model.setEdit(model.messages.at(-1)!);
    model.onDisappear();
    model.dispose();
    // On the phone the message is changed later: that counts.
    const text = { "@type": "formattedText", text: "Meet at eight", entities: [] } as const;
    world.account.hear(() => editMessage(world.account, chat.id, id, () => ({ ...content, text }) as never));
    machine.setOffline(false);
    await time.pass(5000);
    await machine.end("reload", 0);
    await machine.start();
    expect((await open()).draftText).toBe("Meet at seven");
  }));
