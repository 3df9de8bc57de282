/*
 * Plays through pages that end before the host's disk has caught up, and checks what the next page
 * would show. `SlowHost` records a state for each write and leaves the write unconfirmed until
 * `save`; `Browser` keeps what a page stores as it leaves. `shownAfter` then starts afresh from
 * any one of those states with the same browser.
 */
import { expect, test } from "vitest";
import type { PreferenceChanges, PreferenceValue } from "../../../protocol/HostServices.ts";
import { UnsavedChanges } from "./UnsavedChanges.ts";

type Stored = Readonly<Record<string, PreferenceValue>>;

/** A host whose disk confirms nothing until it is told to. */
class SlowHost {
  /** All that the file may come to hold: each write makes another state. */
  readonly states: Stored[];
  private confirm: (() => void)[] = [];
  /**
   * Makes page names unique, such as `window1` and `window2`, since recovery goes by who wrote
   * last.
   */
  private pages = 0;

  constructor(disk: Stored = { theme: "dark" }) {
    this.states = [disk];
  }

  /** The page sees what the host has in its memory. */
  open(browser: Browser): UnsavedChanges {
    this.pages += 1;
    return new UnsavedChanges(`${browser.name}${this.pages}`, this.states.at(-1)!, this.write, browser);
  }

  /**
   * An arrow, because it is handed over without its object. The memory changes at once, while the
   * promise stays open.
   */
  private readonly write = (changes: PreferenceChanges) => {
    this.states.push(withChanges(this.states.at(-1)!, changes));
    return new Promise<void>((resolve) => this.confirm.push(resolve));
  };

  async save(): Promise<void> {
    for (const confirm of this.confirm) confirm();
    // Gives the confirmed writes a turn to go on after their `await` before the test looks.
    await Promise.resolve();
  }
}

/**
 * Takes the place of `DirectoryStorage`. Values pass through JSON as there, so pages can't share
 * objects by accident.
 */
class Browser {
  readonly kept = new Map<string, string>();

  constructor(readonly name = "window") {}

  get<T>(key: string): T {
    return JSON.parse(this.kept.get(key) ?? "null");
  }

  set(key: string, value: unknown): void {
    if (value === null) this.kept.delete(key);
    else this.kept.set(key, JSON.stringify(value));
  }
}

/**
 * Null deletes: `{ theme: "dark", draft: "Hi" }` with `{ draft: null }` gives `{ theme: "dark" }`.
 */
function withChanges(stored: Stored, changes: PreferenceChanges): Stored {
  const values = Object.entries({ ...stored, ...changes });
  return Object.fromEntries(values.flatMap(([key, value]) => (value === null ? [] : [[key, value]])));
}

/** What the next page begins with, when the host ended with this on its disk. */
function shownAfter(disk: Stored, browser: Browser): Stored {
  const { recovered } = new SlowHost(disk).open(browser);
  // The writer's name differs from state to state and isn't part of what a user sees.
  const { lastWriter: _, ...shown } = withChanges(disk, recovered);
  return shown;
}

/** Written, sent, arrived, and written once more. */
const steps: readonly PreferenceChanges[] = [
  { draft: "Hi" },
  { draft: null, outbox: "Hi" },
  { outbox: null, theme: "light" },
  { draft: "Hi" },
];

test.each([1, 2, 4])("nothing is lost or comes back, wherever the disk stopped, after %i pages", (pages) => {
  const [host, browser] = [new SlowHost(), new Browser()];
  for (let page = 0; page < pages; page++) {
    const changes = host.open(browser);
    const { recovered } = changes;
    // A later page first hands over what the earlier ones left, as `recovered` asks for; its own
    // steps come after that.
    if (page > 0) void changes.write(recovered);
    // Shares out the four steps evenly: of two pages, the first takes steps 0 and 1, the second 2
    // and 3.
    const own = steps.slice((page * steps.length) / pages, ((page + 1) * steps.length) / pages);
    for (const step of own) void changes.write(step);
    changes.leave();
  }
  // With one page there are five states, the first disk and one per step. Laying draft "Hi", no
  // outbox and the light theme over any of them gives the same result.
  for (const disk of host.states) expect(shownAfter(disk, browser)).toEqual({ theme: "light", draft: "Hi" });
});

test("what somebody went on from elsewhere stands, also where it looks as before", () => {
  const [host, browser] = [new SlowHost(), new Browser()];
  const first = host.open(browser);
  void first.write({ outbox: "Hi" });
  first.leave();
  // Leaves the same values as at the start. Just the writer's name, which the first page doesn't
  // know, shows that its outbox is out of date.
  void host.open(new Browser("elsewhere")).write({ outbox: null });
  expect(shownAfter(host.states.at(-1)!, browser)).toEqual({ theme: "dark" });
});

test("a page keeps what the host can't take, and what others write in its last moment", async () => {
  const browser = new Browser();
  const gone = new UnsavedChanges("late", {}, () => Promise.reject(new Error("gone")), browser);
  await expect(gone.write({ draft: "Half" })).rejects.toThrow("gone");
  // Not awaited: after the first failure a write is kept in the browser before it is sent, so the
  // next line finds it already.
  gone.write({ draft: "Half a sentence" }).catch(() => {});
  expect(shownAfter({}, browser)).toEqual({ draft: "Half a sentence" });

  const host = new SlowHost();
  const ending = host.open(browser);
  // Nothing is unsaved yet, so this stores nothing, but it makes the following write keep its
  // changes at once.
  ending.leave();
  void ending.write({ theme: null });
  // The disk from before the write still has the theme, so its deletion must come from the
  // browser.
  expect(shownAfter(host.states[0]!, browser)).toEqual({});
  await host.save();
  expect(browser.kept.size).toBe(0);
});

test("a page that was replaced, and is closed last, leaves what the newer one keeps", () => {
  const [host, browser] = [new SlowHost(), new Browser()];
  const replaced = host.open(browser);
  void replaced.write({ draft: "Old" });
  // Begins with "Old" from the host's memory, though no write was confirmed.
  const newer = host.open(browser);
  void newer.write({ draft: "New" });
  newer.leave();
  // This page still holds "Old" as unconfirmed, and that mustn't come back on the next page.
  replaced.leave();
  expect(shownAfter(host.states.at(-1)!, browser)).toEqual({ theme: "dark", draft: "New" });
});
