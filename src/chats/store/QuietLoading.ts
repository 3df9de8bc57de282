import type { Disposable } from "../../base/Disposable.ts";
import type { ListLoader } from "./ListLoader.ts";

const pageSize = 50;
const pauseMs = 200;
/** After a page that didn't come. */
const retryMs = 30_000;

/**
 * Loads what the user hasn't scrolled to: TDLib counts what is unread in a folder only once it has loaded every chat.
 * Each small step waits until the page has nothing better to do.
 */
export class QuietLoading implements Disposable {
  private timer: ReturnType<typeof setTimeout> | undefined;
  private isStarted = false;
  private isOver = false;

  constructor(private readonly loader: ListLoader) {}

  start(): void {
    if (this.isStarted) return;
    this.isStarted = true;
    this.goOnAfter(0);
  }

  dispose(): void {
    this.isOver = true;
    clearTimeout(this.timer);
  }

  private goOnAfter(ms: number): void {
    if (this.isOver) return;
    this.timer = setTimeout(() => whenIdle(() => void this.loadPage()), ms);
  }

  private async loadPage(): Promise<void> {
    const list = (["main", "archive"] as const).find((each) => !this.loader.isExhausted(each));
    if (this.isOver || list === undefined) return;
    const isLoaded = await this.loader.load(list, pageSize);
    this.goOnAfter(isLoaded ? pauseMs : retryMs);
  }
}

function whenIdle(run: () => void): void {
  if (typeof requestIdleCallback === "function") requestIdleCallback(run);
  else run();
}
