import { createRef } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { chance } from "../../simulator/core/random.ts";
import { useSelector } from "../../src/base/useSelector.ts";
import { ValueNotifier } from "../../src/base/ValueNotifier.ts";
import { TranscriptList } from "../../src/chat/transcript/TranscriptList.tsx";
import type { TranscriptRow } from "../../src/chat/transcript/TranscriptRow.ts";
import { inPicture } from "../support/inPicture.ts";

/** Rows are numbered; what a row shows, and how high it gets, follows from its number. */
type NumberRow = TranscriptRow<number>;

const rowsByNumber = new Map<number, NumberRow>();
/** Rows that grew by so many pixels. */
const growth = new ValueNotifier<ReadonlyMap<number, number>>(new Map());
const shown = new ValueNotifier<readonly NumberRow[]>([]);
const list = createRef<TranscriptList<number>>();
const root = document.getElementById("root")!;
root.style.cssText = "width: 900px; height: 780px; font: 15px/1.3 sans-serif; zoom: 1";

const words =
  "once upon a time there was somebody who wrote messages of every length about nothing at all".split(" ");

function textOf(number: number): string {
  const length = [1, 3, 5, 12, 2, 40, 7, 90, 4, 25, 300][Math.abs(number * 7919) % 11]!;
  return Array.from({ length }, (_, index) => words[Math.abs(number + index * 31) % words.length]).join(" ");
}

function rowOf(number: number): NumberRow {
  let row = rowsByNumber.get(number);
  if (!row) {
    // As wrong as estimates of messages are.
    row = {
      id: String(number),
      record: number,
      estimate: () => 40 + Math.min(textOf(number).length / 3, 120),
    };
    rowsByNumber.set(number, row);
  }
  return row;
}

function Message({ number }: { number: number }) {
  const grown = useSelector(growth, (model) => model.value.get(number) ?? 0);
  const isPicture = number % 9 === 0;
  return (
    <div style={{ padding: "4px 12px", display: "flex", gap: 8 }}>
      <button type="button" style={{ width: 38, height: 38, flex: "none", padding: 0, border: 0 }}>
        {/* Drawn anew when its row grows. */}
        <b key={grown} style={{ display: "block", height: 38, background: "#acf" }} />
      </button>
      <div style={{ maxWidth: "75%", padding: 8, background: "#eee", borderRadius: 12 }}>
        <small>Row {number}</small>
        <p style={{ margin: 0 }}>{textOf(number)}</p>
        {isPicture && (
          <div style={{ width: 240, height: 90 + (Math.abs(number) % 7) * 40, background: "#fca" }} />
        )}
        <div style={{ height: grown }} />
      </div>
    </div>
  );
}

const render = (number: number) => <Message number={number} />;

function Page() {
  return <TranscriptList ref={list} rows={useSelector(shown, (model) => model.value)} render={render} />;
}

/** Resolves right after the browser painted. */
function painted(): Promise<void> {
  return new Promise((resolve) => {
    requestAnimationFrame(() => {
      const channel = new MessageChannel();
      channel.port1.onmessage = () => resolve();
      channel.port2.postMessage(null);
    });
  });
}

/** Resolves once the view has come to rest. */
async function stood(): Promise<void> {
  let last = Number.NaN;
  for (let still = 0; still < 5; still = scroller().scrollTop === last ? still + 1 : 0) {
    last = scroller().scrollTop;
    await painted();
  }
}

const numberOf = (row: Element) => Number(row.querySelector("small")!.textContent!.slice(4));

const scroller = () => root.querySelector("section")!;

/** Where each drawn row is in the picture. */
function positions(): Map<string, { top: number; bottom: number }> {
  const origin = scroller().getBoundingClientRect().top;
  const found = new Map<string, { top: number; bottom: number }>();
  for (const row of scroller().firstElementChild!.children) {
    const box = row.getBoundingClientRect();
    found.set(row.querySelector("small")!.textContent!, {
      top: box.top - origin,
      bottom: box.bottom - origin,
    });
  }
  return found;
}

/** The text that the reader looks at: the first that begins in the picture, or one that fills most of it. */
function read(): string {
  const rows = [...positions()];
  const { height } = scroller().getBoundingClientRect();
  const found =
    rows.find(([, { top }]) => top >= 0 && top < 0.75 * height) ?? rows.find(([, { bottom }]) => bottom > 0)!;
  return found[0];
}

/** How far the text being read is away from its place in the worst picture while `change` takes effect. */
async function shiftDuring(change: () => void, text = read()): Promise<number> {
  const before = positions().get(text)!.top;
  change();
  let worst = 0;
  for (let picture = 0; picture < 4; picture++) {
    await painted();
    const now = positions().get(text);
    if (!now) return Number.POSITIVE_INFINITY;
    worst = Math.max(worst, Math.abs(now.top - before));
  }
  return worst;
}

/**
 * Scrolls in steps, one a picture, while older rows come and others grow above the view. Gives how far a row that stays drawn
 * was at most from where the hand alone would have taken it.
 */
async function shiftWhileScrolling(seed: number, longestStep: number): Promise<number> {
  const view = scroller();
  const drawn = () => view.firstElementChild!.children;
  let worst = 0;
  let first = -200;
  let before = await inPicture(drawn);
  for (let picture = 1; picture <= 60; picture++) {
    const draw = (which: number) => chance(seed, picture * 10 + which);
    // Down again now and then.
    const step = Math.round(longestStep * (0.1 + 0.9 * draw(0))) * (draw(1) < 0.3 ? 1 : -1);
    const { scrollTop, scrollHeight, clientHeight } = view;
    const target = scrollTop + step;
    const isFree = target > longestStep && target < scrollHeight - clientHeight - longestStep;
    const moved = isFree ? step : 0;
    const edge = Math.min(0, moved);
    view.scrollTop += moved;
    if (draw(2) < 0.2) {
      first -= 40;
      handles.show(first, 80);
    }
    const above = [...before].find(([, { bottom }]) => bottom < edge)?.[0];
    if (above && draw(3) < 0.3) handles.grow(numberOf(above), 100 * draw(4));
    const now = await inPicture(drawn);
    for (const [row, { top }] of now) {
      const last = before.get(row);
      // What lies above one that grows gives way.
      if (last && last.bottom >= edge) worst = Math.max(worst, Math.abs(top - last.top + moved));
    }
    before = now;
  }
  return worst;
}

const range = (first: number, end: number) =>
  Array.from({ length: end - first }, (_, index) => rowOf(first + index));

const handles = {
  painted,
  stood,
  shiftDuring,
  shiftWhileScrolling,
  positions,
  read,
  list,
  scroller,
  /** Shows the rows from one number up to another. */
  show(first: number, end: number): void {
    shown.value = range(first, end);
  },
  grow(number: number, pixels: number): void {
    growth.value = new Map(growth.value).set(number, pixels);
  },
  resize(width: number, height = 780): void {
    root.style.width = `${width}px`;
    root.style.height = `${height}px`;
  },
  zoom(scale: number): void {
    root.style.zoom = String(scale);
  },
  /** Everything as when the page was new. */
  async reset(): Promise<void> {
    growth.value = new Map();
    handles.resize(900);
    handles.zoom(1);
    await handles.open(0, 80);
  },
  /** Milliseconds until the list stands there anew. */
  async open(first: number, end: number): Promise<number> {
    reactRoot.render(null);
    await painted();
    const start = performance.now();
    shown.value = range(first, end);
    flushSync(() => reactRoot.render(<Page />));
    await painted();
    return performance.now() - start;
  },
  /** Scrolls through everything at this many pixels a frame. */
  async run(speed: number): Promise<{ gaps: number; longest: number; blank: number; mostRows: number }> {
    const result = { gaps: 0, longest: 0, blank: 0, mostRows: 0 };
    const view = scroller();
    let last = performance.now();
    while (view.scrollTop + view.clientHeight < view.scrollHeight - 1) {
      view.scrollTop += speed;
      await painted();
      const now = performance.now();
      if (now - last > 50) result.gaps++;
      result.longest = Math.max(result.longest, now - last);
      last = now;
      const rows = [...positions().values()];
      if (rows[0]!.top > 8.5 || rows.at(-1)!.bottom < view.clientHeight - 8.5) result.blank++;
      result.mostRows = Math.max(result.mostRows, rows.length);
    }
    return result;
  },
};
export type Handles = typeof handles;
Object.assign(window, { handles });

const reactRoot = createRoot(root);
handles.show(0, 80);
flushSync(() => reactRoot.render(<Page />));
