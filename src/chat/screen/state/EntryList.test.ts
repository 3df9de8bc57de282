import { expect, it } from "vitest";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import { MessageWindow } from "../../model/state/MessageWindow.ts";
import { EntryList } from "./EntryList.ts";

/** The same choices each time. */
function chooser(seed: number) {
  let state = seed;
  return (below: number) => {
    state = (state * 48271) % 2147483647;
    return state % below;
  };
}

const made = (id: number) => {
  const isPhoto = id % 5 > 1;
  return ChatMessage.create({
    id,
    date: id * 100 + (id % 7 === 0 ? 5000 : 0),
    text: id % 3 ? "yes" : "no",
    contentType: isPhoto ? "messagePhoto" : "messageText",
    image: isPhoto ? { id } : undefined,
    mediaAlbumId: isPhoto ? 7n : 0n,
  });
};

it("has the same rows after every change as if they were all made anew, and keeps those that stay", () => {
  const choose = chooser(5);
  const model = {
    messages: Array.from({ length: 40 }, (_, index) => made(500 + index)),
    message: () => undefined,
    rowKey: (id: number) => id,
    isGroup: false,
  };
  const list = new EntryList(model);
  let dividerId: number | undefined;
  for (let turn = 0; turn < 400; turn++) {
    const { messages } = model;
    const first = messages[0]?.id ?? 500;
    const last = messages.at(-1)?.id ?? 500;
    const at = choose(messages.length + 1);
    const changes = [
      () => [...Array.from({ length: choose(9) }, (_, index) => made(first - 9 + index)), ...messages],
      () => [...messages, made(last + 1 + choose(3))],
      () => messages.toSpliced(at, choose(4)),
      () => messages.with(Math.min(at, messages.length - 1), { ...made(last), id: last + 0.5 }),
      () => [],
    ];
    const change = changes[turn % 90 === 89 ? 4 : choose(messages.length > 1 ? 4 : 2)]!;
    model.messages = change().sort((a, b) => a.id - b.id);
    if (choose(20) === 0) dividerId = model.messages[at]?.id;
    const before = new Map(list.rows.map((row) => [row.id, row]));
    list.update(dividerId);

    const anew = new EntryList(model);
    anew.update(dividerId);
    const records = anew.rows.map(({ record }) => record);
    expect(list.rows.map(({ record }) => record)).toEqual(records);
    for (const row of list.rows) {
      const old = before.get(row.id);
      if (old && JSON.stringify(old.record) === JSON.stringify(row.record)) expect(row).toBe(old);
      const { record } = row;
      if ("messageIds" in record) expect(list.keyOf(record.messageIds[0]!)).toBe(row.id);
    }
  }
});

/** The messages of each row, as often as one asks. */
function rowsOf(window: MessageWindow) {
  const list = new EntryList({
    get messages() {
      return window.visible;
    },
    message: (id) => window.get(id),
    rowKey: (id) => id,
    isGroup: false,
  });
  return () => {
    list.update(undefined);
    return list.rows.flatMap(({ record }) => ("messageIds" in record ? [record.messageIds] : []));
  };
}

it("takes a picture out of its album when it is none any more", () => {
  const window = new MessageWindow();
  for (const id of [507, 508, 509]) window.put(made(id));
  const rows = rowsOf(window);
  expect(rows()).toEqual([[507, 508, 509]]);
  const expired = { contentType: "messageExpiredPhoto", image: undefined, isService: true };
  window.change(508, (message) => ({ ...message, ...expired }));
  expect(rows()).toEqual([[507], [508], [509]]);
});

it("shows each picture once while their album gets another name, one after the other", () => {
  const window = new MessageWindow();
  for (const id of [507, 508, 509, 510]) window.put(made(id));
  const rows = rowsOf(window);
  expect(rows()).toEqual([[507, 508, 509], [510]]);
  const rename = (id: number) => window.change(id, (message) => ({ ...message, mediaAlbumId: 8n }));
  rename(507);
  expect(rows()).toEqual([[507], [508, 509], [510]]);
  rename(508);
  rename(509);
  window.put(made(505));
  expect(rows()).toEqual([[505], [507, 508, 509], [510]]);
});
