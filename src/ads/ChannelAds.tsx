import type { ReactNode } from "react";
import { ChangeNotifier, type Listenable } from "../base/ChangeNotifier.ts";
import type { Disposable } from "../base/Disposable.ts";
import { debugLog } from "../base/debugLog.ts";
import type { Ad, AdProvider } from "./AdProvider.ts";
import { AdStart } from "./AdStart.ts";
import { ChannelNativeAdCard } from "./ChannelNativeAdCard.tsx";

const slots = 8;
const warmUpDelay = 3000;
const retryDelay = { first: 1200, longest: 30_000 };
const mostFailures = 2;

interface CleanMode extends Listenable {
  readonly enabled: boolean;
}

/**
 * The ads between a channel's posts. Each has a slot: 0 comes after the newest post, 1 to 7 between older ones. An ad
 * stays in its slot for as long as the program runs, whatever channel is open.
 */
export class ChannelAds extends ChangeNotifier {
  private readonly service: AdStart;
  private readonly ads = new Map<number, Ad>();
  private readonly loading = new Set<number>();
  /** Slots that are wanted and wait for the provider to start. */
  private readonly queue = new Set<number>();
  /** Since the slot's last success. */
  private readonly failures = new Map<number, number>();
  private readonly retries = new Map<number, ReturnType<typeof setTimeout>>();
  private openChannels = 0;

  constructor(
    private readonly provider: AdProvider,
    private readonly cleanMode: CleanMode,
  ) {
    super();
    this.service = new AdStart(provider);
    cleanMode.addListener(() => this.notifyListeners());
  }

  /** Asks for consent when the program starts, and loads the first ads once it has come to rest. */
  async start(): Promise<void> {
    if (this.isOff) return;
    await this.service.run();
    if (this.service.isReady) setTimeout(() => this.request(3), warmUpDelay);
  }

  /** The user wants none. */
  get isOff(): boolean {
    return this.cleanMode.enabled;
  }

  adForSlot(slot: number): Ad | undefined {
    return this.ads.get(slot);
  }

  /** There is an ad for the slot, or one may come soon. */
  offers(slot: number): boolean {
    if (this.isOff || !this.service.isReady || slot >= slots) return false;
    return this.ads.has(slot) || !this.failures.has(slot);
  }

  /** Wants ads for the first so many slots. */
  request(count: number): void {
    if (this.isOff) return;
    for (let slot = 0; slot < Math.min(count, slots); slot++) if (this.isDue(slot)) this.queue.add(slot);
    void this.loadQueue();
  }

  /** A channel is on screen, until what this gives is disposed: failed loads are tried again only for that long. */
  openChannel(): Disposable {
    this.openChannels += 1;
    return {
      dispose: () => {
        this.openChannels -= 1;
        if (this.openChannels > 0) return;
        this.queue.clear();
        for (const timer of this.retries.values()) clearTimeout(timer);
        this.retries.clear();
        this.service.reconsider();
      },
    };
  }

  /** The card of a slot. While messages are selected a tap on it leads nowhere. */
  render(slot: number, isSelecting: boolean): ReactNode {
    return <ChannelNativeAdCard ads={this} slot={slot} isSelecting={isSelecting} />;
  }

  private isDue(slot: number): boolean {
    const isGivenUp = slot > 0 && (this.failures.get(slot) ?? 0) >= mostFailures;
    return !isGivenUp && !this.ads.has(slot) && !this.loading.has(slot) && !this.retries.has(slot);
  }

  private async loadQueue(): Promise<void> {
    if (this.queue.size === 0) return;
    await this.service.run();
    if (!this.service.isReady || this.isOff) return;
    const due = [...this.queue].sort((a, b) => a - b);
    this.queue.clear();
    for (const slot of due) void this.load(slot);
    if (due.length > 0) this.notifyListeners();
  }

  private async load(slot: number): Promise<void> {
    this.loading.add(slot);
    try {
      this.ads.set(slot, await this.provider.load());
      this.failures.delete(slot);
    } catch (error) {
      debugLog(`There is no ad for slot ${slot}: ${error}`);
      this.retryLater(slot);
    }
    this.loading.delete(slot);
    this.notifyListeners();
  }

  private retryLater(slot: number): void {
    const earlier = this.failures.get(slot) ?? 0;
    this.failures.set(slot, earlier + 1);
    if (this.openChannels === 0 || (slot > 0 && earlier + 1 >= mostFailures)) return;
    const retry = () => {
      this.retries.delete(slot);
      if (this.isOff) return;
      this.queue.add(slot);
      void this.loadQueue();
    };
    const wait = Math.min(retryDelay.first * 2 ** earlier, retryDelay.longest);
    this.retries.set(slot, setTimeout(retry, wait));
  }
}
