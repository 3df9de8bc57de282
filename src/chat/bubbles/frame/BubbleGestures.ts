import type { MouseEvent, PointerEvent } from "react";
import type { Disposable } from "../../../base/Disposable.ts";
import { emptyList } from "../../../base/emptyList.ts";
import { scaleOf } from "../../../base/logicalPixels.ts";
import { prefersStillness } from "../../../base/prefersStillness.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { isSelectingText } from "../../richText/copy/copyOnTap.ts";
import { albumMenuMessage } from "../album/albumMessages.ts";
import type { BubbleInteractions } from "../BubbleInteractions.ts";
import { glyphOpacity, isReply, pulled } from "./swipe.ts";

const longPressMs = 500;
/** A finger never rests quite still. */
const slackPx = 10;
const returnMs = 190;
const easeOut = "cubic-bezier(0.215, 0.61, 0.355, 1)";

interface Touch {
  readonly id: number;
  readonly target: HTMLElement;
  readonly x: number;
  readonly y: number;
  readonly timer: number;
}

interface Swipe {
  readonly row: HTMLElement;
  readonly scale: number;
  x: number;
  time: number;
  offset: number;
  /** To the right, in pixels a second. */
  speed: number;
}

/**
 * What fingers and the mouse do on a bubble. A finger swipes it aside to reply and rests on it for the menu;
 * the mouse selects text, so there the menu is the right button's. Moves the row without drawing it again.
 */
export class BubbleGestures implements Disposable {
  /** One, or all of an album. */
  messages: readonly ChatMessage[] = emptyList;
  interactions: BubbleInteractions | null = null;
  private touch: Touch | null = null;
  private swipe: Swipe | null = null;
  /** The click that ends a gesture is not a tap. */
  private endsWithClick = false;

  constructor(private readonly setSwiping: (isSwiping: boolean) => void) {}

  readonly handlers = {
    // Also for a press that something inside keeps to itself.
    onPointerDownCapture: () => {
      this.endsWithClick = false;
    },
    onPointerDown: (event: PointerEvent<HTMLElement>) => this.begin(event),
    onPointerMove: (event: PointerEvent<HTMLElement>) => this.move(event),
    onPointerUp: (event: PointerEvent<HTMLElement>) => this.end(event, true),
    onPointerCancel: (event: PointerEvent<HTMLElement>) => this.end(event, false),
    onClickCapture: (event: MouseEvent) => {
      if (!this.endsWithClick) return;
      this.endsWithClick = false;
      event.stopPropagation();
    },
    onContextMenu: (event: MouseEvent<HTMLElement>) => this.openMenu(event),
    // Whoever is writing goes on after the menu or a reaction: the keyboard stays in the field.
    onMouseDown: (event: MouseEvent) => {
      if (event.button === 2 || (event.target as Element).closest("button")) event.preventDefault();
    },
  };

  dispose(): void {
    this.release();
  }

  private begin(event: PointerEvent<HTMLElement>): void {
    if (event.pointerType === "mouse" || this.touch) return;
    const { pointerId: id, clientX: x, clientY: y, currentTarget: target } = event;
    // What is drawn there may become something else until then.
    const pressed = (event.target as Element).closest("[data-message], [data-video]") ?? target;
    target.dataset.touched = "";
    const timer = window.setTimeout(() => this.pressLong(target, pressed), longPressMs);
    this.touch = { id, target, x, y, timer };
  }

  private move(event: PointerEvent<HTMLElement>): void {
    const { touch } = this;
    if (touch?.id !== event.pointerId) return;
    if (this.swipe) {
      this.pull(this.swipe, event);
      return;
    }
    const dx = event.clientX - touch.x;
    const dy = event.clientY - touch.y;
    if (Math.hypot(dx, dy) <= slackPx) return;
    clearTimeout(touch.timer);
    const isSideways = dx < 0 && Math.abs(dx) > Math.abs(dy);
    // What Telegram doesn't have can't be answered.
    const { isFailed, isSending } = this.messages[0]!;
    if (
      !isSideways ||
      isFailed ||
      isSending ||
      this.endsWithClick ||
      scrollsSideways(event.target as Element, touch.target)
    ) {
      this.release();
      return;
    }
    const row = touch.target.closest<HTMLElement>("[data-bubble-row]")!;
    touch.target.setPointerCapture(touch.id);
    this.endsWithClick = true;
    this.swipe = {
      row,
      scale: scaleOf(row),
      x: event.clientX,
      time: event.timeStamp,
      offset: 0,
      speed: 0,
    };
    this.setSwiping(true);
  }

  private pull(swipe: Swipe, event: PointerEvent): void {
    const delta = (event.clientX - swipe.x) / swipe.scale;
    const seconds = Math.max(event.timeStamp - swipe.time, 1) / 1000;
    swipe.speed = delta / seconds;
    swipe.x = event.clientX;
    swipe.time = event.timeStamp;
    swipe.offset = pulled(swipe.offset, delta);
    swipe.row.style.setProperty("--swipe", `${swipe.offset}px`);
    swipe.row.style.setProperty("--reply-shown", String(glyphOpacity(swipe.offset)));
  }

  private end(event: PointerEvent, isLetGo: boolean): void {
    if (this.touch?.id !== event.pointerId) return;
    const { swipe } = this;
    this.release();
    if (!swipe) return;
    // A finger that rested before it was lifted doesn't flick.
    const speed = event.timeStamp - swipe.time > 100 ? 0 : swipe.speed;
    if (isLetGo && isReply(swipe.offset, speed)) this.interactions?.onReply(this.messages[0]!);
    this.bringBack(swipe);
  }

  private bringBack({ row, offset }: Swipe): void {
    row.style.removeProperty("--swipe");
    row.style.removeProperty("--reply-shown");
    const options = { duration: prefersStillness().matches ? 0 : returnMs, easing: easeOut };
    for (const part of row.children) {
      const isGlyph = part.hasAttribute("data-reply-glyph");
      if (isGlyph) part.animate({ opacity: [glyphOpacity(offset), 0] }, options);
      else part.animate({ translate: [`${offset}px`, "0px"] }, options);
    }
    setTimeout(() => this.setSwiping(this.swipe !== null), returnMs);
  }

  private pressLong(bubble: HTMLElement, pressed: Element): void {
    if (!this.touch || this.endsWithClick) return;
    this.endsWithClick = true;
    this.showActions(bubble, pressed);
  }

  private openMenu(event: MouseEvent<HTMLElement>): void {
    const { pointerType } = event.nativeEvent as globalThis.PointerEvent;
    const pressed = event.target as Element;
    if (pointerType === "touch" || pointerType === "pen") {
      event.preventDefault();
      this.pressLong(event.currentTarget, pressed);
      return;
    }
    // Over selected text people expect the browser's own menu, to copy it.
    if (!this.interactions?.onShowActions || isSelectingText(event.currentTarget)) return;
    event.preventDefault();
    this.showActions(event.currentTarget, pressed);
  }

  private showActions(bubble: HTMLElement, pressed: Element): void {
    const source = pressed.closest("[data-video]") ? "video" : "normal";
    const part = pressed.closest<HTMLElement>("[data-message]");
    const pressedMessage = this.messages.find(({ id }) => id === Number(part?.dataset.message));
    const message = albumMenuMessage(this.messages, pressedMessage);
    const { top, height } = (part ?? bubble).getBoundingClientRect();
    const { left, width } = bubble.closest("[data-bubble-row]")!.getBoundingClientRect();
    const rect = new DOMRect(left, top, width, height);
    this.interactions?.onShowActions?.(message, rect, source, pressedMessage);
  }

  private release(): void {
    if (this.touch) {
      clearTimeout(this.touch.timer);
      delete this.touch.target.dataset.touched;
    }
    this.touch = null;
    this.swipe = null;
  }
}

/** Code and tables that are wider than the bubble move under the finger themselves. */
function scrollsSideways(from: Element, within: Element): boolean {
  for (let element: Element | null = from; element && element !== within; element = element.parentElement) {
    if (element.scrollWidth > element.clientWidth && getComputedStyle(element).overflowX === "auto")
      return true;
  }
  return false;
}
