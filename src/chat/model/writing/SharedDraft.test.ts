import { expect, test } from "vitest";
import { chance } from "../../../../simulator/core/random.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import { SharedDraft } from "./SharedDraft.ts";

const plain = (text: string): ComposedText => ({ text, entities: [] });

/** A draft that this device and Telegram agree on. */
function agreed(text: string): SharedDraft {
  const draft = new SharedDraft();
  draft.hear(plain(text));
  return draft;
}

/** The user writes, and TDLib has it; Telegram may not. */
function write(draft: SharedDraft, text: string): void {
  draft.text = plain(text);
  const { untold } = draft;
  if (!untold) return;
  draft.tell(untold);
  draft.hear(untold);
  draft.answer();
}

test.each([
  { what: "another device went on", own: [], theirs: "Bread, milk", stands: "Bread, milk" },
  { what: "another device deleted it", own: [], theirs: "", stands: "" },
  { what: "Telegram hasn't got ours yet", own: ["Bread, eggs"], theirs: "Bread", stands: "Bread, eggs" },
  {
    what: "Telegram got one of several",
    own: ["Bread, e", "Bread, eggs", ""],
    theirs: "Bread, eggs",
    stands: "",
  },
  { what: "both went on", own: ["Bread\nEggs"], theirs: "Bread\nMilk", stands: "Bread\nMilk\nEggs" },
  { what: "both wrote the same", own: ["Bread, eggs"], theirs: "Bread, eggs!", stands: "Bread, eggs!" },
])("when $what, '$stands' stands", ({ own, theirs, stands }) => {
  const draft = agreed("Bread");
  for (const text of own) write(draft, text);
  draft.hear(plain(theirs));
  expect(draft.text.text).toBe(stands);
  // In the next run, too.
  const next = new SharedDraft(draft.kept);
  next.hear(plain(theirs));
  expect(next.text.text).toBe(stands);
});

/** Somebody writes, and Telegram gets it late. Once they write on another device, too. Gives what stands in the end. */
function writeOnTwo(seed: number): { readonly text: string; readonly words: readonly string[] } {
  let draws = 0;
  const random = () => chance(seed, ++draws);
  const draft = agreed("");
  const words: string[] = [];
  let atTelegram = "";
  const onItsWay: string[] = [];
  const newWord = () => {
    words.push(`w${words.length}.`);
    return ` ${words.at(-1)}`;
  };
  const tell = () => {
    const { untold } = draft;
    if (!untold) return;
    onItsWay.push(untold.text);
    draft.tell(untold);
    draft.hear(untold);
    draft.answer();
  };
  const hear = () => {
    draft.hear(plain(atTelegram));
    tell();
  };
  const arrive = () => {
    atTelegram = onItsWay.shift() ?? atTelegram;
  };
  const deeds = [
    () => {
      draft.text = plain(draft.text.text + newWord());
    },
    tell,
    arrive,
    () => {
      if (onItsWay.length === 0 && draft.latest) draft.confirm(draft.latest);
    },
    // The library loads the chat anew.
    hear,
  ];
  const live = () => {
    for (let step = random() * 20; step > 0; step--) deeds[Math.floor(random() * deeds.length)]!();
  };
  live();
  // Telegram tells at once what the other device writes.
  atTelegram += newWord();
  hear();
  live();
  tell();
  while (onItsWay.length > 0) arrive();
  hear();
  return { text: draft.text.text, words };
}

test("no word is lost or doubled when another device goes on with a text that isn't the latest", () => {
  for (let seed = 1; seed <= 500; seed++) {
    const { text, words } = writeOnTwo(seed);
    const there = text.split(/\s+/).filter(Boolean).sort();
    expect(there, `seed ${seed}`).toEqual([...words].sort());
  }
});
