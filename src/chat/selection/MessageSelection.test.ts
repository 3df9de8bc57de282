import { expect, it } from "vitest";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { backDispatcher } from "../../navigation/BackDispatcher.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import type { ChatViewModel } from "../model/ChatViewModel.ts";
import { MessageSelection } from "./MessageSelection.ts";

function conversation() {
  let messages = [1, 2, 3, 4, 5].map((id) => ChatMessage.create({ id, isService: id === 3 }));
  const notifier = new ChangeNotifier();
  const model = Object.assign(notifier, {
    isMember: true,
    message: (id: number) => messages.find((message) => message.id === id),
    wasDeleted: (id: number) => !messages.some((message) => message.id === id),
    remove(...ids: number[]) {
      messages = messages.filter(({ id }) => !ids.includes(id));
      notifier.notifyListeners();
    },
  });
  Object.defineProperty(model, "messages", { get: () => messages });
  return { model, selection: new MessageSelection(model as unknown as ChatViewModel) };
}

it("takes whole albums in and out, and ends with the last message", () => {
  const { selection } = conversation();
  selection.begin(4);
  selection.toggle([4, 5]);
  expect(selection.ids).toEqual([4, 5]);
  selection.toggle([4, 5]);
  expect(selection.isActive).toBe(false);
});

it("extends in both directions past service messages, and keeps what was chosen", () => {
  const { selection } = conversation();
  selection.begin(4);
  selection.toggle([5]);
  selection.extendTo(2);
  expect(selection.ids).toEqual([2, 4, 5]);
  selection.dispose();
});

it("drops what is deleted meanwhile, and Back ends it", () => {
  const { model, selection } = conversation();
  selection.begin(1);
  selection.toggle([2]);
  model.remove(1);
  expect([selection.count, selection.ids]).toEqual([1, [2]]);
  expect(backDispatcher.back()).toBe(true);
  expect(selection.isActive).toBe(false);
});

it("ends with somebody's membership, when the messages aren't deleted but out of their reach", () => {
  const { model, selection } = conversation();
  selection.begin(1);
  Object.assign(model, { isMember: false, wasDeleted: () => false });
  model.remove(1, 2, 3, 4, 5);
  expect(selection.isActive).toBe(false);
});
