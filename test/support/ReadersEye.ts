import type { Page } from "playwright-core";

/** Rows that moved although the reader did nothing. */
export interface Movement {
  /** When it began and ended, in milliseconds since the page did. */
  readonly at: number;
  readonly until: number;
  /** Of the row that moved farthest. */
  readonly words: string;
  /** In pixels, below 0 when it went up; `null` when all that was there is gone. */
  readonly by: number | null;
  /** No row stayed where it was. */
  readonly isWhole: boolean;
  /** The reader had the end of the conversation in view until something came there. */
  readonly sawEnd: boolean;
}

/** One message that was before the reader. */
export interface Seen {
  /** Milliseconds in sum. */
  readonly time: number;
  /** The longest time in which it was there to its end, and nothing but the reader's hand moved it. */
  readonly rest: number;
}

/** A row that is drawn; distances are pixels from the upper edge of the view. */
export interface SeenRow {
  readonly words: string;
  readonly top: number;
  readonly bottom: number;
}

/** The reader's own hand moved the list. */
export interface Stride {
  /** What was in view before and after: it passed all that lies between. */
  readonly words: readonly string[];
  /** Those of them that were there to their end. */
  readonly whole: readonly string[];
}

/** What the last frame showed. */
export interface Sight {
  readonly rows: readonly SeenRow[];
  readonly height: number;
  readonly showsEnd: boolean;
}

export interface EyeInPage {
  readonly movements: readonly Movement[];
  readonly seen: Readonly<Record<string, Seen>>;
  readonly strides: readonly Stride[];
  readonly inView: readonly string[];
  /** `null` while nobody looks at a conversation. */
  readonly sight: Sight | null;
  /** The last rows when the reader last had the end in view; `null` once they went elsewhere. */
  readonly lastEnd: string | null;
}

declare global {
  interface Window {
    readersEye?: EyeInPage;
  }
}

/** So long somebody has to have a message before them to have seen it, in milliseconds. */
const glance = 90;

/**
 * Knows what somebody who sits before the page really sees: which messages, and what moves under their eye. It looks at
 * what each frame shows, and knows nothing of the program but that messages are articles in a section that scrolls.
 */
export class ReadersEye {
  private constructor(private readonly page: Page) {}

  /** `word` finds what tells a message from all others in its text. A page that is loaded anew needs another eye. */
  static async open(page: Page, word: RegExp): Promise<ReadersEye> {
    await page.evaluate(watchRows, word);
    return new ReadersEye(page);
  }

  /** The words of the messages that were before the reader for so long, or that their own hand moved past. */
  async seen(atLeast = glance): Promise<string[]> {
    const { seen, strides } = await this.look();
    const passed = new Set(strides.flatMap(({ words }) => words));
    return Object.keys(seen).filter((word) => seen[word]!.time >= atLeast || passed.has(word));
  }

  /** The words of the messages that are before the reader now, from above. */
  async inView(): Promise<readonly string[]> {
    return (await this.look()).inView;
  }

  /** What moved under the reader's eye so far. */
  async movements(): Promise<readonly Movement[]> {
    return (await this.look()).movements;
  }

  /** All that it knows. */
  look(): Promise<EyeInPage> {
    return this.page.evaluate(() => ({ ...window.readersEye! }));
  }
}

/** Runs in the page, on its own. */
function watchRows(word: RegExp): void {
  /** So long what moves may be the reader's doing, in milliseconds. */
  const after = { hand: 400, button: 700, lastMovement: 100 };
  const longestFrame = 20;
  const glance = 90;
  /** Who stands so long before the end no longer goes along with it, in milliseconds. */
  const standing = 500;
  /** So much of a row's end may be hidden, in pixels. */
  const mostHidden = 80;
  /** A row is a little higher than its message. */
  const margin = 12;

  let lastLook = performance.now();
  /** How much longer the reader's hand may be at work. */
  let handTime = after.button;
  const eye = {
    movements: [] as Movement[],
    seen: {} as Record<string, Seen>,
    strides: [] as Stride[],
    inView: [] as string[],
    sight: null as Sight | null,
    lastEnd: null as string | null,
  };
  window.readersEye = eye;

  const act = (milliseconds = after.hand) => {
    handTime = Math.max(handTime, milliseconds);
  };
  const listen = (events: string, hear: (event: Event) => void) => {
    for (const event of events.split(" ")) addEventListener(event, hear, { capture: true, passive: true });
  };
  /** How much longer it may be their hand itself that moves the list. */
  let strideTime = 0;
  const stride = () => {
    strideTime = after.hand;
    act();
  };
  let holdsScrollbar = false;
  listen("wheel touchmove touchend", stride);
  listen("touchstart resize", () => act());
  listen("keydown click", () => act(after.button));
  // Other keys and buttons have the program move it.
  listen("keydown", (event) => /^(Arrow|Page|Home)/.test((event as KeyboardEvent).key) && stride());
  listen("click", () => {
    strideTime = 0;
  });
  listen("pointermove", (event) => (event as PointerEvent).buttons > 0 && act());
  listen("pointerdown pointerup", (event) => {
    const { target, offsetX, type } = event as PointerEvent;
    holdsScrollbar = type === "pointerdown" && offsetX > (target as Element).clientWidth;
    act();
  });

  let scroller: Element | undefined;
  /** Those that were in view, by their words or else by their element: a row may be drawn anew. */
  let before = new Map<unknown, SeenRow>();
  let wasWhole: ReadonlySet<string> = new Set();
  const restingSince = new Map<string, number>();
  let followsEnd = false;
  let stoodSince = 0;

  const turnAway = () => {
    eye.inView = [];
    eye.sight = null;
    restingSince.clear();
    stoodSince = performance.now();
  };
  // Nothing is drawn in a hidden window. Rows and fields lose the keyboard to one another, too.
  listen("blur visibilitychange", ({ target }) => (target === window || target === document) && turnAway());

  const look = () => {
    const now = performance.now();
    const passed = now - lastLook;
    lastLook = now;
    const isWatched = document.visibilityState === "visible" && document.hasFocus();
    const articles = [...(isWatched ? document.querySelectorAll("article") : [])].filter((article) =>
      article.checkVisibility({ visibilityProperty: true }),
    );
    const shown = articles.at(-1)?.closest("section");
    const wasInView = new Set(eye.inView);
    eye.inView = [];
    if (!shown) {
      turnAway();
      return;
    }
    // A busy page is late with what the hand did, and a list that was pushed runs on while it is being covered.
    handTime -= Math.min(passed, longestFrame);
    strideTime -= Math.min(passed, longestFrame);
    if (holdsScrollbar) stride();
    const edges = shown.getBoundingClientRect();
    const all = new Map<unknown, SeenRow>();
    const whole = new Set<string>();
    for (const article of articles) {
      if (!shown.contains(article)) continue;
      const box = article.getBoundingClientRect();
      const top = box.top - edges.top;
      const bottom = box.bottom - edges.top;
      const found = article.textContent.match(new RegExp(word, "g")) ?? [];
      const words = found.join(" ") || article.textContent.slice(0, 60);
      all.set(found.join() || article, { words, top, bottom });
      if (bottom <= -margin || bottom - Math.min(mostHidden, box.height / 2) > edges.height + margin)
        continue;
      eye.inView.push(...found);
      if (bottom <= edges.height) for (const one of found) whole.add(one);
    }
    if (scroller !== shown) {
      before.clear();
      eye.lastEnd = null;
      followsEnd = false;
    }
    const isMoved = noteMovement(all, now);
    // What has only just come may not have been seen before the hand went on, which it did since the last look.
    const left = [...wasWhole].filter(
      (one) =>
        now - passed - (restingSince.get(one) ?? now) > glance || eye.strides.at(-1)?.whole.includes(one),
    );
    const isStride = strideTime > 0 && scroller === shown && eye.inView.join() !== [...wasInView].join();
    for (const one of restingSince.keys()) if (isMoved || !whole.has(one)) restingSince.delete(one);
    for (const one of eye.inView) {
      const { time, rest } = eye.seen[one] ?? { time: 0, rest: 0 };
      if (whole.has(one) && !restingSince.has(one)) restingSince.set(one, now);
      const resting = now - (restingSince.get(one) ?? now);
      eye.seen[one] = { time: time + (wasInView.has(one) ? passed : 0), rest: Math.max(rest, resting) };
    }
    const rows = [...all.values()];
    const { scrollHeight, scrollTop, clientHeight } = shown;
    const showsEnd = scrollHeight - scrollTop - clientHeight <= mostHidden;
    eye.sight = { rows, height: edges.height, showsEnd };
    if (showsEnd) eye.lastEnd = rows.map(({ words }) => words).join(" ");
    const touched = new Map([...all].filter(([, { top, bottom }]) => bottom > 0 && top < edges.height));
    if (isStride) {
      // A list that was pushed runs on.
      strideTime = Math.max(strideTime, after.lastMovement);
      // Of a message that fills the view the end may be missing, before and after.
      const words = [...before.values(), ...touched.values()].flatMap((row) => row.words.split(" "));
      eye.strides.push({ words, whole: [...left, ...whole] });
    }
    if (showsEnd || isMoved) stoodSince = now;
    followsEnd = showsEnd || (followsEnd && now - stoodSince < standing);
    scroller = shown;
    wasWhole = whole;
    before = touched;
  };

  /** Whether something else than the reader moved all rows. */
  const noteMovement = (all: ReadonlyMap<unknown, SeenRow>, now: number): boolean => {
    const ways = [...before].flatMap(([key, { words, top, bottom }]) => {
      const row = all.get(key);
      if (!row) return [];
      const by = row.top - top;
      // A row that takes another height may grow at either end.
      return { words, by: Math.abs(by) < Math.abs(row.bottom - bottom) ? by : row.bottom - bottom };
    });
    const moved = ways.filter(({ by }) => Math.abs(by) > 1);
    if (before.size === 0 || (ways.length > 0 && moved.length === 0)) return false;
    if (handTime > 0) {
      // A list that was pushed runs on.
      act(after.lastMovement);
      eye.lastEnd = null;
      followsEnd = false;
      // What slides by after a button or another key doesn't rest before the reader.
      return strideTime <= 0;
    }
    const [farthest] = moved.sort((a, b) => Math.abs(b.by) - Math.abs(a.by));
    const gone = { words: [...before.values()].map(({ words }) => words).join(" "), by: null };
    const isWhole = moved.length === ways.length;
    const { words, by } = farthest ?? gone;
    const last = eye.movements.at(-1);
    if (last && now - last.until < after.lastMovement && last.by !== null && by !== null) {
      eye.movements.pop();
      eye.movements.push({ ...last, until: now, by: last.by + by, isWhole: last.isWhole && isWhole });
    } else eye.movements.push({ at: now, until: now, words, by, isWhole, sawEnd: followsEnd });
    return isWhole;
  };

  // What was painted can be read only after the frame, and before anything else changes it.
  const { scheduler } = window as unknown as {
    scheduler: { postTask: (run: () => void, options: { priority: "user-blocking" }) => void };
  };
  const next = () => {
    scheduler.postTask(look, { priority: "user-blocking" });
    requestAnimationFrame(next);
  };
  requestAnimationFrame(next);
}
