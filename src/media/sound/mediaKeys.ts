/** What the desktop's media keys and its panel do to a sound. */
export interface MediaKeyHolder {
  readonly handlers: Readonly<Partial<Record<MediaSessionAction, MediaSessionActionHandler>>>;
  /** Shown outside the program; without it the panel names the program. */
  readonly metadata?: () => MediaMetadataInit | undefined;
  /** It can't be heard again, so it waits while its listener may be away. */
  readonly isHeardOnce?: boolean;
}

const actions: readonly MediaSessionAction[] = ["play", "pause", "stop", "nexttrack", "seekto"];

/** One thing is heard at a time: what began last. The desktop's media keys belong to it until it ends. */
class MediaKeys {
  /** The program is locked, or shows a stranger an empty account. */
  isPrivate = false;
  private holders: readonly MediaKeyHolder[] = [];
  /** Calls and recordings. */
  private readonly quietFor = new Set<object>();

  /** Also tells that the holder's metadata changed. */
  take(holder: MediaKeyHolder): void {
    const others = this.holders.filter((other) => other !== holder);
    this.holders = [...others, holder];
    this.apply();
    for (const other of others) pause(other);
    // Once it has begun, or the pause would come too early.
    if (this.mayNotBegin(holder)) queueMicrotask(() => this.mayNotBegin(holder) && pause(holder));
  }

  release(holder: MediaKeyHolder): void {
    if (!this.holders.includes(holder)) return;
    this.holders = this.holders.filter((other) => other !== holder);
    this.apply();
  }

  /** Nothing plays into an open microphone, not even what was about to begin. */
  keepQuiet(reason: object, isQuiet: boolean): void {
    if (!isQuiet) this.quietFor.delete(reason);
    else {
      this.quietFor.add(reason);
      for (const holder of this.holders) pause(holder);
    }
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

  private mayNotBegin(holder: MediaKeyHolder): boolean {
    return this.isQuiet || (this.isPrivate && !holder.metadata);
  }

  private apply(): void {
    const session = globalThis.navigator?.mediaSession;
    if (!session) return;
    const holder = this.holders.at(-1);
    const metadata = this.isPrivate ? undefined : holder?.metadata?.();
    session.metadata = metadata ? new MediaMetadata(metadata) : null;
    const mayOnlyEnd = holder !== undefined && this.isPrivate && !holder.metadata;
    for (const action of actions) {
      const isEnd = action === "pause" || action === "stop";
      // Without a handler the browser would do it by itself.
      const handler = mayOnlyEnd && !isEnd ? () => {} : holder?.handlers[action];
      session.setActionHandler(action, handler ?? null);
    }
  }
}

const pause = ({ handlers }: MediaKeyHolder) => handlers.pause?.({ action: "pause" });

export const mediaKeys = new MediaKeys();
