import { Component, createRef, memo, type ReactNode, useCallback } from "react";
import { flushSync } from "react-dom";
import type { Disposable } from "../../base/Disposable.ts";
import { scaleOf } from "../../base/logicalPixels.ts";
import { Aim } from "../../components/pressable/Aim.ts";
import { ShownBefore } from "../../components/pressable/ShownBefore.ts";
import { watchOnScreen } from "../../components/watchOnScreen.ts";
import { Glide } from "./Glide.ts";
import { ReadersHand } from "./ReadersHand.ts";
import { type RowBox, RowElements } from "./RowElements.ts";
import { RowFocus } from "./RowFocus.ts";
import { RowKeys } from "./RowKeys.ts";
import { RowLayout, type RowRange } from "./RowLayout.ts";
import type { RowAnchor, RowInView, ScrollAnchor } from "./ScrollAnchor.ts";
import styles from "./TranscriptList.module.css";
import type { TranscriptRow } from "./TranscriptRow.ts";

/** Above the first row and below the last one. */
const inset = 8;
/** Rows are drawn this far beyond the view on each side … */
const overscan = 600;
/** … and more of them once less than this is left. */
const reserve = 300;
/** So many rows are drawn at once, if that is enough for the view: the others follow after the next picture. */
const portion = 10;
/** The arrow keys go on from the view to these. */
const fewest = 2;
/** A held row begins within this share of the view. */
const lowestTop = 0.9;
/** A row's end is in view as long as no more than this of it is hidden, and no more than half of the row. */
const mostHidden = 80;
/** For the way back to the end, from which a hand has kept the view. */
const backMs = 160;
const movingKeys = ["PageUp", "PageDown", " ", "ArrowUp", "ArrowDown", "Home", "End"];
/** Rows that hold a selection stay drawn, for as long as that doesn't take too many of them. */
const mostSelectedRows = 150;

interface TranscriptListProps<T> {
  rows: readonly TranscriptRow<T>[];
  /** Give the same function for as long as possible: another one draws every row again. */
  render: (record: T) => ReactNode;
  /** So much of the view's upper part is covered, and the first row begins below that. */
  headroom?: number;
  /** Rows that don't fill the view stand at its lower edge. */
  isAtFoot?: boolean;
  label?: string;
  /** The view moved over the rows, or the rows under the view. */
  onMove?: (byUser: boolean) => void;
  /** The reader wants to be at the end, by key or by the scrollbar. Without it, that is where the rows end. */
  onEnd?: () => void;
  /** In layout pixels; called before the first row is drawn. */
  onWidth?: (width: number) => void;
}

/** Whether it was in a row before other rows came, and who gets it if that one is gone. */
interface Keyboard {
  readonly wasHere: boolean;
  readonly heir: string | undefined;
}

/**
 * A long list of rows whose heights are known only once they are drawn. It draws those near the view and keeps
 * what the reader looks at where it is, whatever happens around it: rows that come or go, grow or shrink,
 * another width. For that, nobody else may move the scroller: others say which anchor to show.
 *
 * With each drawing the same steps follow, before the browser paints. Each goes by what those before it have found out:
 *
 * 1. `takeIn`: how far the reader has scrolled since the last picture, and what is before them now. Only the old rows tell.
 * 2. `surviving`: what of that is among the new rows, and holds.
 * 3. `measureNew`: how high the new rows are. Until then every place is a guess.
 * 4. `begin`: what was ordered holds instead, once it is there. `keepPart`: of a high row, the same part of it.
 * 5. `holdAnchor`: it comes to its place. Nothing scrolls after that.
 * 6. Rows that the view still lacks, the keyboard, and last `onMove`, whose listeners may order the next thing.
 *
 * Where no other rows come, `settle` takes the short way: 1, 5 and the rows that the view lacks.
 */
export class TranscriptList<T> extends Component<TranscriptListProps<T>, unknown, Keyboard> {
  private readonly scroller = createRef<HTMLElement>();
  private readonly content = createRef<HTMLDivElement>();
  private readonly layout = new RowLayout();
  /** Made before the rows' observer: observers are called in that order, and rows change with the width. */
  private readonly viewSize = new ResizeObserver(() => flushSync(() => this.resize()));
  private cover: Disposable | undefined;
  private readonly drawn = new RowElements(this.scroller, this.content, this.layout, () => this.settle());
  private view = { width: 0, height: 0 };
  private range: RowRange = { first: 0, end: 0 };
  /** The view lacks rows: no others come or go before the next picture. */
  private isUrgent = false;
  /** Some rows beyond the view are still to be drawn. */
  private isPartial = false;
  private nextPortion = 0;
  /** What stays where it is. */
  private held: ScrollAnchor = "end";
  /** Where the held row really was in the last picture. */
  private heldTop = 0;
  /** What was ordered and not yet shown: rows may be on their way. */
  private ordered: { anchor: ScrollAnchor; duration: number } | null = null;
  /** Nothing was drawn in view: `held` is a row beside it, or comes from the table. */
  private isGuessed = false;
  private glide: { readonly way: number; readonly course: Glide } | null = null;
  private frame = 0;
  /** Its height at the width that the view has just left, when the held row begins above the view. */
  private heightBefore = 0;
  /** `scrollTop` as this list left it: another value means that the reader scrolled. */
  private knownTop = 0;
  /** What lay below the view then. */
  private knownRest = 0;
  private readonly focus = new RowFocus(this.scroller, this.drawn);
  private readonly keys = new RowKeys(this.scroller, this.drawn, this.focus, this);
  /** The last row there was when it was drawn last. */
  private lastRow: string | undefined;
  private aim: Aim | null = null;
  private readonly shown = new ShownBefore<readonly (RowBox & { readonly row: string })[]>();
  private hand: ReadersHand | undefined;

  // What others ask and order

  /** Shows an anchor; a row that isn't there yet is shown as soon as it is. */
  show(anchor: ScrollAnchor, { duration = 0 } = {}): void {
    this.ordered = { anchor, duration };
    this.forceUpdate();
  }

  /** For the keys that move through the rows. */
  get rows(): readonly TranscriptRow<T>[] {
    return this.props.rows;
  }

  get edges(): { top: number; bottom: number } {
    return { top: this.headroom, bottom: this.view.height - inset };
  }

  step(isUp: boolean, move: () => void): void {
    this.hand!.step(isUp, () => {
      flushSync(move);
      this.props.onMove?.(true);
    });
  }

  goToEnd(): void {
    const { onEnd = () => this.show("end") } = this.props;
    onEnd();
  }

  /** Arrow and page keys move in the rows from here on. */
  focusList(): void {
    this.scroller.current?.focus({ preventScroll: true });
  }

  /** Where the reader is now. */
  get anchor(): ScrollAnchor {
    return this.ordered?.anchor ?? this.held;
  }

  /** The reader's hand is on its way to something here: nobody should move it. */
  get isAiming(): boolean {
    return this.aim?.isOn ?? false;
  }

  get isUserScrolling(): boolean {
    return this.hand?.isScrolling ?? false;
  }

  /** What moves now is the reader's doing, and not the program's. */
  get isMovedByHand(): boolean {
    return this.hand?.isMoving ?? false;
  }

  /** The last movement of the reader's went up. */
  get isMovingUp(): boolean {
    return this.hand?.isUp ?? false;
  }

  /** It is on its way to what was ordered. */
  get isMoving(): boolean {
    return this.glide !== null || this.ordered !== null;
  }

  /** Undefined while the row isn't drawn. */
  boxOf(row: string): RowBox | undefined {
    return this.isInPage ? this.drawn.boxOf(row) : undefined;
  }

  get height(): number {
    return this.view.height;
  }

  get headroom(): number {
    return inset + (this.props.headroom ?? 0);
  }

  get rowsInView(): RowInView[] {
    return this.boxesInView.map(({ row, top, bottom }) => {
      const isEndInView = bottom - Math.min(mostHidden, (bottom - top) / 2) <= this.view.height;
      return { row, top, isEndInView };
    });
  }

  get isOnScreen(): boolean {
    const scroller = this.scroller.current;
    return !!scroller?.checkVisibility() && !scroller.closest("[inert]");
  }

  /** What lies above the view. */
  get offset(): number {
    return this.isInPage ? this.scroller.current!.scrollTop : this.knownTop;
  }

  /** What lies below the view. */
  get distanceToEnd(): number {
    if (!this.isInPage) return this.knownRest;
    const scroller = this.scroller.current!;
    return scroller.scrollHeight - scroller.clientHeight - scroller.scrollTop;
  }

  /** A locked program isn't: nothing has a place then, and the reader's is kept until it returns. */
  private get isInPage(): boolean {
    return !!this.scroller.current?.isConnected;
  }

  // Drawing

  override render(): ReactNode {
    const { rows, render, label } = this.props;
    const { width } = this.view;
    if (width > 0) {
      this.layout.update(rows, width);
      this.range = this.wantedRange();
    }
    const { first, end } = this.range;
    return (
      <section
        ref={this.scroller}
        className={styles.scroller}
        data-messages
        data-at-foot={this.props.isAtFoot || undefined}
        tabIndex={-1}
        aria-label={label}
        onKeyDown={this.keys.onKeyDown}
      >
        <div
          ref={this.content}
          style={{
            paddingTop: this.headroom + this.layout.offset(first),
            paddingBottom: inset + this.layout.total - this.layout.offset(end),
          }}
        >
          {rows.slice(first, end).map((row) => (
            <Row
              key={row.id}
              row={row as TranscriptRow<unknown>}
              render={render as Render}
              add={this.drawn.add}
            />
          ))}
        </div>
      </section>
    );
  }

  override componentDidMount(): void {
    const scroller = this.scroller.current!;
    scroller.addEventListener("scroll", this.onScroll, { passive: true });
    // What came while the reader moved the view has waited for its rest.
    this.hand = new ReadersHand(
      scroller,
      () => this.props.onMove?.(false),
      () => this.goToEnd(),
    );
    document.addEventListener("keydown", this.onStrayKey);
    this.aim = new Aim(scroller, this.onAim, this.putBack);
    this.viewSize.observe(scroller);
    this.cover = watchOnScreen(scroller, () => this.isInPage && this.props.onMove?.(false));
    this.resize();
    // Page keys scroll what was just opened, unless somebody walks by keyboard through what lies beside it.
    const focused = document.activeElement;
    if (!focused?.matches(":focus-visible") || focused.closest("[inert]") || focused.contains(scroller))
      this.focusList();
  }

  override componentWillUnmount(): void {
    cancelAnimationFrame(this.frame);
    cancelAnimationFrame(this.nextPortion);
    document.removeEventListener("keydown", this.onStrayKey);
    this.viewSize.disconnect();
    this.aim?.dispose();
    this.cover?.dispose();
    this.drawn.dispose();
    this.focus.dispose();
  }

  /** The last look at the old rows, while the new ones are known already. */
  override getSnapshotBeforeUpdate(): Keyboard {
    this.takeIn();
    this.held = this.surviving();
    return {
      wasHere: this.focus.current !== undefined,
      heir: this.focus.heir((row) => this.layout.indexOf(row) !== undefined),
    };
  }

  override componentDidUpdate(_props: unknown, _state: unknown, { wasHere, heir }: Keyboard): void {
    if (!this.isInPage) return;
    this.lastRow = this.props.rows.at(-1)?.id;
    this.drawn.measureNew();
    const { ordered } = this;
    if (ordered && this.isThere(ordered.anchor)) this.begin(ordered.anchor, ordered.duration);
    this.keepPart();
    this.holdAnchor();
    if (this.lacksRows(0) && this.wantsOtherRows()) this.forceUpdate();
    else if (this.isGuessed) this.holdSeen();
    cancelAnimationFrame(this.nextPortion);
    if (this.isPartial) this.nextPortion = requestAnimationFrame(() => this.isInPage && this.forceUpdate());
    // The focus was in a row that is gone, or out of reach: keys must still work.
    if (wasHere && document.activeElement === document.body) {
      if (heir !== undefined) this.focus.activate(heir);
      if (document.activeElement === document.body) this.focusList();
    }
    this.props.onMove?.(false);
  }

  private wantedRange(): RowRange {
    const { layout } = this;
    const anchor = this.arriving() ?? this.surviving();
    const top = this.tableOffset(anchor);
    const bottom = top + this.view.height;
    const range = this.inPortions(
      this.withHeld(anchor, layout.between(top, bottom)),
      this.isUrgent && !this.glide
        ? { first: 0, end: this.props.rows.length }
        : layout.between(top - overscan, bottom + overscan),
    );
    const selected = this.selectedRows();
    if (!selected) return range;
    const first = Math.min(range.first, selected.first);
    const end = Math.max(range.end, selected.end);
    return end - first <= mostSelectedRows ? { first, end } : range;
  }

  /**
   * How far it is to a row beside the view, or to one that the view is on its way to, is known only once all between them is
   * drawn.
   */
  private withHeld(anchor: ScrollAnchor, range: RowRange): RowRange {
    if (anchor === "end" || !(this.glide || this.isBeside(anchor))) return range;
    const index = this.layout.indexOf(anchor.row)!;
    return { first: Math.min(range.first, index), end: Math.max(range.end, index + 1) };
  }

  /** No picture waits for many rows that aren't in it, unless the view is on its way to one of them. */
  private inPortions(seen: RowRange, wanted: RowRange): RowRange {
    this.isPartial = false;
    if (this.glide) return { first: Math.min(seen.first, wanted.first), end: Math.max(seen.end, wanted.end) };
    const isDrawn = ({ id }: TranscriptRow<T>) => this.drawn.has(id);
    const { rows } = this.props;
    const missing = rows.slice(seen.first, seen.end).filter((row) => !isDrawn(row)).length;
    const most = this.isUrgent ? 0 : Math.max(fewest, portion - missing);
    let { first, end } = seen;
    for (let left = most; first > wanted.first && (isDrawn(rows[first - 1]!) || left-- > 0); ) first--;
    for (let left = most; end < wanted.end && (isDrawn(rows[end]!) || left-- > 0); ) end++;
    this.isPartial = first > wanted.first || end < wanted.end;
    return { first, end };
  }

  /** Drawing the same rows again wouldn't fill the view either: a hidden page has no heights. */
  private wantsOtherRows(): boolean {
    const { first, end } = this.wantedRange();
    return first !== this.range.first || end !== this.range.end;
  }

  /** What was ordered, once its row is there. */
  private arriving(): ScrollAnchor | undefined {
    const anchor = this.ordered?.anchor;
    return anchor && this.isThere(anchor) ? anchor : undefined;
  }

  private isThere(anchor: ScrollAnchor): boolean {
    return this.view.width > 0 && (anchor === "end" || this.layout.indexOf(anchor.row) !== undefined);
  }

  /** Where the view is at this anchor, as far as the heights are known. */
  private tableOffset(anchor: ScrollAnchor): number {
    const { layout, view } = this;
    const longest = Math.max(0, layout.total + this.headroom + inset - view.height);
    if (anchor === "end") return Math.min(longest, Math.max(0, longest - this.wayLeft));
    const index = layout.indexOf(anchor.row) ?? 0;
    const offset = this.headroom + layout.offset(index) - this.visibleTop(anchor, layout.heightOf(index));
    return Math.min(longest, Math.max(0, offset - this.wayLeft));
  }

  /** An anchor may come from a higher view, or its row was higher: the row is in view all the same. */
  private visibleTop(anchor: RowAnchor, height: number): number {
    const { top } = anchor;
    if (this.isBeside(anchor)) return top;
    if (top + height <= 0) return 0;
    return Math.min(top, lowestTop * this.view.height);
  }

  /** Only until the view is filled: then something in it holds. */
  private isBeside(anchor: RowAnchor): boolean {
    return this.isGuessed && anchor === this.held;
  }

  private selectedRows(): RowRange | undefined {
    const selection = getSelection();
    if (!selection || selection.isCollapsed) return undefined;
    const known = [selection.anchorNode, selection.focusNode].flatMap((node) => {
      const id = this.drawn.idAround(node);
      return id === undefined ? [] : (this.layout.indexOf(id) ?? []);
    });
    return known.length > 0 ? { first: Math.min(...known), end: Math.max(...known) + 1 } : undefined;
  }

  private lacksRows(margin: number): boolean {
    const { first, end } = this.range;
    const { length } = this.props.rows;
    if (this.view.height === 0 || length === 0) return false;
    const extent = this.drawn.extent;
    if (!extent) return true;
    return (first > 0 && extent.top > -margin) || (end < length && extent.bottom < this.view.height + margin);
  }

  // Holding the anchor

  private begin(anchor: ScrollAnchor, duration: number): void {
    if (this.hand!.stop()) this.knownTop = this.offset;
    const from = this.offset;
    // A hand that rests where a chat opens aims at nothing there.
    this.aim?.drop();
    this.ordered = null;
    this.held = anchor;
    this.isGuessed = false;
    this.heightBefore = 0;
    this.glide = null;
    if (duration === 0 || !Glide.isWanted) return;
    // A long way is shortened to its last part.
    const way = this.tableOffset(anchor) - from;
    const most = this.view.height;
    this.glide = { way: Math.max(-most, Math.min(most, way)), course: new Glide(duration) };
    cancelAnimationFrame(this.frame);
    this.frame = requestAnimationFrame(this.move);
  }

  private get wayLeft(): number {
    return this.glide ? this.glide.way * this.glide.course.remaining : 0;
  }

  private readonly move = (): void => {
    if (!this.glide) return;
    if (this.wayLeft === 0) this.glide = null;
    else this.frame = requestAnimationFrame(this.move);
    this.settle();
    this.props.onMove?.(false);
  };

  /** Rows have other heights, or the view moved: corrects what the browser is about to paint. */
  private settle(): void {
    if (!this.isInPage) return;
    this.takeIn();
    this.holdAnchor();
    if (this.lacksRows(0)) this.fillView();
  }

  private fillView(): void {
    this.isUrgent = true;
    flushSync(() => this.forceUpdate());
    this.isUrgent = false;
  }

  /** A message higher than the view stays at the same part of it when its lines break elsewhere. */
  private keepPart(): void {
    const { held, heightBefore } = this;
    const box = heightBefore > 0 && held !== "end" ? this.drawn.boxOf(held.row) : undefined;
    if (held === "end" || !box) return;
    this.held = { ...held, top: (held.top * (box.bottom - box.top)) / heightBefore };
    this.heightBefore = 0;
  }

  /** Puts the held anchor where it belongs. */
  private holdAnchor(): void {
    const scroller = this.scroller.current!;
    const { held } = this;
    if (this.isAiming && !this.glide) {
      this.holdAimed();
      return;
    }
    const box = held === "end" ? undefined : this.drawn.boxOf(held.row);
    if (held !== "end" && !box) return;
    const top = held === "end" ? 0 : this.visibleTop(held, box!.bottom - box!.top);
    if (!this.glide) this.drawn.align(box && box.top - top);
    const toEnd = this.distanceToEnd;
    const way = held === "end" ? toEnd : Math.min(toEnd, this.drawn.boxOf(held.row)!.top - top);
    const error = way - this.wayLeft;
    if (Math.abs(error) >= 0.01) scroller.scrollTop += error;
    this.remember();
    if (held === "end") return;
    this.heldTop = this.drawn.boxOf(held.row)!.top;
    // At the start the browser goes only as far as there are rows, and older ones mustn't move the reader. At the
    // end, what is still missing below brings the row to its place.
    const isShort = this.heldTop > top && this.distanceToEnd < 1;
    if (!this.glide && !isShort && Math.abs(this.heldTop - top) > 1)
      this.held = { ...held, top: this.heldTop };
  }

  /** What a hand is on its way to stays where it is, whatever grows around it. */
  private holdAimed(): void {
    const scroller = this.scroller.current!;
    const drift = this.aim!.drift / scaleOf(scroller);
    if (Math.abs(drift) >= 0.01) scroller.scrollTop += drift;
    this.remember();
    // The reader who had the end before them goes back there once the hand has rested.
    if (this.held !== "end") this.holdSeen();
  }

  /** Where the view isn't where this list left it, the reader moved it, and what is there now holds. */
  private takeIn(): void {
    if (this.offset === this.knownTop) return;
    // Parts of a pixel are the browser's own.
    if (this.isAiming && Math.abs(this.offset - this.knownTop) < 1) return;
    // Unless the rows became fewer and the browser had to go back.
    if (this.offset < this.knownTop && this.distanceToEnd < 1) return;
    if (this.held === "end" && this.hand!.isDrawnToEnd) {
      this.holdAnchor();
      return;
    }
    this.hand!.scroll(this.offset < this.knownTop);
    this.aim?.drop();
    const { held } = this;
    const box = held === "end" || this.glide ? undefined : this.drawn.boxOf(held.row);
    if (held !== "end" && box) {
      // What isn't the reader's doing: rows above took another height in the same moment.
      const error = box.top - this.heldTop + this.offset - this.knownTop;
      if (Math.abs(error) > 0.5) this.scroller.current!.scrollTop += error;
    }
    this.glide = null;
    this.heightBefore = 0;
    this.remember(true);
    this.holdSeen();
  }

  private remember(isByUser?: true): void {
    this.knownTop = this.offset;
    this.knownRest = this.distanceToEnd;
    this.shown.show(this.boxesInView, isByUser);
  }

  private get boxesInView() {
    const found: (RowBox & { readonly row: string })[] = [];
    if (!this.isInPage) return found;
    for (const [row, { top, bottom }] of this.drawn.boxes()) {
      if (top >= this.view.height) break;
      if (bottom > 0) found.push({ row, top, bottom });
    }
    return found;
  }

  private readonly putBack = ({ clientY }: PointerEvent): boolean => {
    const scroller = this.scroller.current!;
    const y = (clientY - scroller.getBoundingClientRect().top) / scaleOf(scroller);
    const before = this.shown.value?.find(({ top, bottom }) => top <= y && y < bottom);
    if (!before) return true;
    const now = this.boxesInView.find(({ row }) => row === before.row);
    if (!now) return false;
    const way = now.top - before.top;
    // It grew or shrank where it stands.
    if (Math.abs(way) < 1 || Math.abs(now.bottom - before.bottom) < 1) return true;
    this.glide = null;
    scroller.scrollTop += way;
    this.remember();
    return Math.abs(this.drawn.boxOf(before.row)!.top - before.top) < 1;
  };

  private holdSeen(): void {
    this.held = this.onScreen();
    if (this.held === "end") this.drawn.align();
    else this.heldTop = this.held.top;
  }

  private onScreen(): ScrollAnchor {
    this.isGuessed = false;
    if (this.distanceToEnd < 1) return "end";
    const { height } = this.view;
    const isLeft = (id: string) => this.layout.indexOf(id) !== undefined;
    const seen = this.drawn.find(
      (id, { top, bottom }) => top < lowestTop * height && (top >= 0 || bottom > 0.75 * height) && isLeft(id),
    );
    if (seen) return seen;
    this.isGuessed = true;
    // What was drawn nearby tells exactly how far the reader went, and the table doesn't.
    const beside = this.drawn.find(
      (id, { top, bottom }) => bottom > -overscan && top < height + overscan && isLeft(id),
    );
    if (beside) return beside;
    const index = this.layout.at(this.offset - this.headroom);
    const row = this.props.rows[index];
    return row ? { row: row.id, top: this.headroom + this.layout.offset(index) - this.offset } : "end";
  }

  /** The held anchor among the rows that there are now. */
  private surviving(): ScrollAnchor {
    const { held, layout } = this;
    const last = this.props.rows.at(-1)?.id;
    const isThere =
      held === "end"
        ? this.glide || !last || last === this.lastRow || this.drawn.has(last)
        : layout.indexOf(held.row) !== undefined;
    if (isThere) return held;
    // What comes after the end doesn't move the reader; whoever wants that says so.
    const from = held === "end" ? 0 : held.top;
    const isLeft = (id: string) => layout.indexOf(id) !== undefined;
    return this.drawn.find((id, { top }) => top >= from && isLeft(id)) ?? this.drawn.find(isLeft) ?? "end";
  }

  // What the browser tells

  private readonly onScroll = (): void => {
    if (this.offset === this.knownTop) return;
    this.takeIn();
    // The reader's hand is quicker than what was ordered for them.
    if (this.arriving()) this.ordered = null;
    if (this.lacksRows(0)) this.fillView();
    else if (this.lacksRows(reserve)) this.forceUpdate();
    this.props.onMove?.(true);
  };

  private readonly onAim = (): void => {
    if (this.isAiming || !this.isInPage) return;
    if (this.held === "end" && this.distanceToEnd >= 1) this.begin("end", backMs);
    // What came meanwhile has waited for that.
    this.props.onMove?.(false);
  };

  /** Keys that nothing else has, as after a click beside everything, are for the rows. */
  private readonly onStrayKey = (event: KeyboardEvent): void => {
    const isStray = (event.target as Node).contains(this.scroller.current) && this.isOnScreen;
    if (event.defaultPrevented || !isStray || !movingKeys.includes(event.key)) return;
    this.focusList();
    this.keys.onKeyDown(event);
  };

  private resize(): void {
    const scroller = this.scroller.current!;
    const { clientWidth: width, clientHeight: height } = scroller;
    const { view } = this;
    // Hidden with its page.
    if (width === 0) return;
    if (width === view.width && height === view.height) {
      // Back in the page, where it may have missed something.
      this.settle();
      return;
    }
    // What rises from below doesn't cover the end for somebody who sees it, whatever was ordered.
    const rise = view.height - height;
    if (width === view.width && rise > 0 && !this.glide && this.distanceToEnd - rise <= inset)
      this.held = "end";
    this.view = { width, height };
    if (width !== view.width) {
      const index =
        this.held === "end" || this.held.top >= 0 ? undefined : this.layout.indexOf(this.held.row);
      this.heightBefore = index === undefined ? 0 : this.layout.heightOf(index);
      this.props.onWidth?.(width);
    }
    this.forceUpdate();
  }
}

type Render = (record: unknown) => ReactNode;

const Row = memo(function Row(props: {
  row: TranscriptRow<unknown>;
  render: Render;
  add: RowElements["add"];
}) {
  const { row, render, add } = props;
  const ref = useCallback((element: HTMLDivElement) => add(row.id, element), [row.id, add]);
  return (
    <div ref={ref} className={styles.row}>
      {render(row.record)}
    </div>
  );
});
