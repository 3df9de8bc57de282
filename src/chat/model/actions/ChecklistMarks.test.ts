import { expect, it } from "vitest";
import { Deferred } from "../../../base/Deferred.ts";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import { MessageWindow } from "../state/MessageWindow.ts";
import { ChecklistMarks } from "./ChecklistMarks.ts";

/** A list with one open task, and the answers that Telegram still owes. */
function checklist() {
  const window = new MessageWindow();
  const task = { id: 5, text: "Soil", isCompleted: false };
  const list = { title: "Balcony", tasks: [task], canMarkTasksAsDone: true };
  window.put(ChatMessage.create({ id: 1, checklist: list }));
  const asked: Deferred<never>[] = [];
  const query = () => {
    const answer = new Deferred<never>();
    asked.push(answer);
    return answer.promise;
  };
  const state = { window, chatId: 9, notifyListeners: () => {} };
  const marks = new ChecklistMarks(state as never, { query } as never);
  return { marks, asked, isDone: () => window.get(1)?.checklist?.tasks[0]?.isCompleted };
}

it("flips back when Telegram refuses, however often it was tapped meanwhile", async () => {
  for (const taps of [1, 2, 3]) {
    const { marks, asked, isDone } = checklist();
    const marked = marks.mark(1, 5, true);
    expect(isDone()).toBe(true);
    for (let tap = 1; tap < taps; tap++) void marks.mark(1, 5, tap % 2 === 0);
    asked[0]!.reject(new Error("PREMIUM_ACCOUNT_REQUIRED"));
    await expect(marked).rejects.toThrow("PREMIUM");
    expect(isDone()).toBe(false);
  }
});

it("ends at the last of two quick taps, which waits for the first", async () => {
  const { marks, asked, isDone } = checklist();
  const marked = marks.mark(1, 5, true);
  void marks.mark(1, 5, false);
  expect(asked).toHaveLength(1);
  asked[0]!.resolve(undefined as never);
  await expect.poll(() => asked.length).toBe(2);
  asked[1]!.resolve(undefined as never);
  await marked;
  expect(isDone()).toBe(false);
});
