import { lifecycleState } from "../../platform/AppLifecycle.ts";

/** What the desktop's media keys and its panel do to a sound. */
export interface MediaKeyHolder {
  readonly kind: "music" | "voice" | "film";
  readonly isPlaying: () => boolean;
  readonly handlers: Readonly<Partial<Record<MediaSessionAction, MediaSessionActionHandler>>>;
  /** Shown outside the program; without it the panel names the program. */
  readonly metadata?: () => MediaMetadataInit | undefined;
  /** It can't be heard again, so it waits while its listener may be away. */
  readonly isHeardOnce?: boolean;
  /** Where films follow each other: what was heard before waits until that is closed. */
  readonly place?: object;
}

const actions: readonly MediaSessionAction[] = ["play", "pause", "stop", "nexttrack", "seekto"];

/**
 * One thing is heard at a time: what began last. The desktop's media keys belong to it until it ends, and what was heard
 * before goes on then. Only music takes the place of everything else.
 */
class MediaKeys {
  /** The program is locked, or shows a stranger an empty account. */
  isPrivate = false;
  private holders: readonly MediaKeyHolder[] = [];
  /** Calls and recordings. */
  private readonly quietFor = new Set<object>();
  /** What was heard when something came in between, by what it waits for: a holder, its place, a call or a recording. */
  private readonly waiting = new Map<object, MediaKeyHolder>();
  private wanted: MediaKeyHolder | undefined;

  /** The user has chosen it, and its file is on its way. */
  want(holder: MediaKeyHolder): void {
    this.wanted = holder;
  }

  /** False when the user wanted something else meanwhile. */
  isWanted(holder: MediaKeyHolder): boolean {
    return holder === this.wanted;
  }

  /** Also tells that the holder's metadata changed. */
  take(holder: MediaKeyHolder): void {
    const others = this.holders.filter((other) => other !== holder);
    const mustWait = this.mayNotBegin(holder);
    // The keys stay with what is heard.
    this.holders = mustWait ? [holder, ...others] : [...others, holder];
    this.wanted = holder;
    this.apply();
    if (mustWait) {
      // Once it has begun, or the pause would come too early.
      queueMicrotask(() => this.mayNotBegin(holder) && pause(holder));
      const [reason] = this.quietFor;
      // The next track may have been on its way as somebody called.
      if (reason && holder.kind === "music") this.waiting.set(reason, holder);
      return;
    }
    this.stopWaiting(holder);
    const heard = this.pauseAll(others);
    if (holder.kind === "music") this.waiting.clear();
    else if (heard && heard.kind !== holder.kind) {
      const reason = holder.place ?? holder;
      this.handOn(reason, heard);
      this.waiting.set(reason, heard);
    } else if (heard) {
      // One voice note may follow the other.
      this.handOn(heard, holder);
    }
  }

  /** Its listener wants silence, unless they have heard nothing of it. */
  release(holder: MediaKeyHolder): void {
    if (this.wanted === holder) this.wanted = undefined;
    if (!this.holders.includes(holder)) {
      this.goOnAfter(holder);
      return;
    }
    this.holders = this.holders.filter((other) => other !== holder);
    const reason = this.stopWaiting(holder);
    if (reason) this.handOn(holder, reason);
    this.waiting.delete(holder);
    this.apply();
  }

  /** It was heard to its end: what was heard before goes on. */
  end(holder: MediaKeyHolder): void {
    const before = this.waiting.get(holder);
    this.waiting.delete(holder);
    this.release(holder);
    if (before) this.goOn(before);
  }

  /** Nothing plays into an open microphone, not even what was about to begin. */
  keepQuiet(reason: object, isQuiet: boolean): void {
    if (isQuiet) {
      this.quietFor.add(reason);
      const heard = this.pauseAll(this.holders);
      if (heard) this.waiting.set(reason, heard);
    } else if (this.quietFor.delete(reason)) this.goOnAfter(reason);
  }

  /** What was heard before goes on if the viewer closed it. A story that runs out at night wakes nobody. */
  closePlace(place: object): void {
    // Its last film may still be on its way out.
    for (const holder of this.holders) if (holder.place === place) pause(holder);
    if (!this.waiting.has(place)) return;
    if (lifecycleState() === "resumed" && !this.isPrivate) this.goOnAfter(place);
    else this.waiting.delete(place);
  }

  /**
   * The panel lies outside the app lock: while that is closed it must name nothing. Music goes on, but what was said to
   * the user only ends: nobody can begin it, or wind it back.
   */
  keepSecret(isPrivate: boolean): void {
    if (isPrivate === this.isPrivate) return;
    this.isPrivate = isPrivate;
    if (isPrivate) for (const holder of this.holders) if (holder.isHeardOnce) pause(holder);
    this.apply();
  }

  get isQuiet(): boolean {
    return this.quietFor.size > 0;
  }

  /** Gives what was heard. */
  private pauseAll(holders: readonly MediaKeyHolder[]): MediaKeyHolder | undefined {
    const heard = holders.find((holder) => holder.isPlaying());
    for (const holder of holders) pause(holder);
    return heard;
  }

  private goOnAfter(reason: object): void {
    const before = this.waiting.get(reason);
    this.waiting.delete(reason);
    if (before) this.goOn(before);
  }

  /** As soon as nothing else is heard, or about to be. */
  private goOn(holder: MediaKeyHolder): void {
    const [quiet] = this.quietFor;
    const isOnItsWay = this.wanted && !this.holders.includes(this.wanted);
    const isHeard = (one: MediaKeyHolder) => one !== holder && one.isPlaying();
    const other = quiet ?? this.holders.find(isHeard) ?? (isOnItsWay && this.wanted);
    if (other) this.waiting.set(other, holder);
    else play(holder);
  }

  /** Gives what it has waited for. */
  private stopWaiting(holder: MediaKeyHolder): object | undefined {
    const [reason] = [...this.waiting].find(([, waiting]) => waiting === holder) ?? [];
    if (reason) this.waiting.delete(reason);
    return reason;
  }

  /** What waits for the one waits for the other. */
  private handOn(from: object, to: object): void {
    const holder = this.waiting.get(from);
    this.waiting.delete(from);
    if (holder) this.waiting.set(to, holder);
  }

  private mayNotBegin({ kind }: MediaKeyHolder): boolean {
    return this.isQuiet || (this.isPrivate && kind !== "music");
  }

  private apply(): void {
    const session = globalThis.navigator?.mediaSession;
    if (!session) return;
    const holder = this.holders.at(-1);
    const metadata = this.isPrivate ? undefined : holder?.metadata?.();
    session.metadata = metadata ? new MediaMetadata(metadata) : null;
    const mayOnlyEnd = holder !== undefined && this.isPrivate && holder.kind !== "music";
    for (const action of actions) {
      const isEnd = action === "pause" || action === "stop";
      // Without a handler the browser would do it by itself.
      const handler = mayOnlyEnd && !isEnd ? () => {} : holder?.handlers[action];
      session.setActionHandler(action, handler ?? null);
    }
  }
}

const play = ({ handlers }: MediaKeyHolder) => handlers.play?.({ action: "play" });
const pause = ({ handlers }: MediaKeyHolder) => handlers.pause?.({ action: "pause" });

export const mediaKeys = new MediaKeys();
