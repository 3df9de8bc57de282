import type { Chat } from "../../simulator/state/Chat.ts";
import type { Machine } from "./Machine.ts";

/** Somebody sends a text, and everything ends before the page hears what became of it. */
export async function sendAtEnd(
  machine: Machine,
  chat: Chat,
  text: string,
  { arrives }: { readonly arrives: boolean },
): Promise<void> {
  const { answers, disk, time } = machine;
  const model = machine.run.open(chat.id, { openAtLatest: true });
  await time.pass(1000);
  answers.sendMessage = { takes: arrives ? 500 : 60_000 };
  void model.sendFormatted(text, []);
  await time.pass(100);
  const heard = [...disk];
  await time.pass(1000);
  await machine.end("machine", 0);
  for (const [key, value] of heard) disk.set(key, value);
  delete answers.sendMessage;
}
