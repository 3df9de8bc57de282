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

test("that Telegram knew of an empty field before says nothing of what was written and sent since", () => {
  const draft = agreed("Bread");
  write(draft, "");
  const checked = draft.latest!;
  for (const text of ["Milk", ""]) {
    draft.text = plain(text);
    draft.tell(draft.untold!);
  }
  draft.confirm(checked);
  draft.hear(plain("Milk"));
  expect(draft.text.text).toBe("");
});

/** Telegram, to which everything comes late, and from which others hear late. */
class SlowTelegram {
  text = "";
  readonly words: string[] = [];
  private draws = 0;

  constructor(private readonly seed: number) {}

  random(): number {
    return chance(this.seed, ++this.draws);
  }

  newWord(): string {
    this.words.push(`w${this.words.length}.`);
    return ` ${this.words.at(-1)}`;
  }
}

class Device {
  readonly draft = agreed("");
  readonly news: string[] = [];
  private readonly onItsWay: string[] = [];

  constructor(private readonly telegram: SlowTelegram) {}

  write(): void {
    this.draft.text = plain(this.draft.text.text + this.telegram.newWord());
  }

  tell(): void {
    const { untold } = this.draft;
    if (!untold) return;
    this.onItsWay.push(untold.text);
    this.draft.tell(untold);
    this.draft.hear(untold);
    this.draft.answer();
  }

  arrive(others: readonly Device[] = []): void {
    const text = this.onItsWay.shift();
    if (text === undefined) return;
    this.telegram.text = text;
    for (const other of others) other.news.push(text);
  }

  confirm(): void {
    if (this.onItsWay.length === 0 && this.draft.latest) this.draft.confirm(this.draft.latest);
  }

  hear(text = this.news.shift()): void {
    if (text === undefined) return;
    this.draft.hear(plain(text));
    this.tell();
  }

  get there(): readonly string[] {
    return this.draft.text.text.split(/\s+/).filter(Boolean);
  }
}

test("no word is lost or doubled when another device goes on with a text that isn't the latest", () => {
  for (let seed = 1; seed <= 500; seed++) {
    const telegram = new SlowTelegram(seed);
    const device = new Device(telegram);
    const reload = () => device.hear(telegram.text);
    const deeds = [
      () => device.write(),
      () => device.tell(),
      () => device.arrive(),
      () => device.confirm(),
      reload,
    ];
    const live = () => {
      for (let step = telegram.random() * 20; step > 0; step--)
        deeds[Math.floor(telegram.random() * deeds.length)]!();
    };
    live();
    telegram.text += telegram.newWord();
    reload();
    live();
    for (let step = 0; step < 20; step++) {
      device.tell();
      device.arrive();
    }
    reload();
    expect([...device.there].sort(), `seed ${seed}`).toEqual([...telegram.words].sort());
  }
});

test("a text at which two people write at once doesn't grow by itself", () => {
  for (let seed = 1; seed <= 100; seed++) {
    const telegram = new SlowTelegram(seed);
    const devices = [new Device(telegram), new Device(telegram)] as const;
    for (let step = 0; step < 100; step++) {
      const [one, other] = telegram.random() < 0.5 ? devices : devices.toReversed();
      const deeds = [() => one!.write(), () => one!.tell(), () => one!.arrive([other!]), () => one!.hear()];
      deeds[Math.floor(telegram.random() * deeds.length)]!();
      one!.confirm();
    }
    for (const { there } of devices) expect(there.length).toBeLessThan(2 * telegram.words.length);
  }
});
