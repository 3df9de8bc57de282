/** What the desktop's media keys and its panel do to a sound. */
export interface MediaKeyHolder {
  readonly handlers: Readonly<Partial<Record<MediaSessionAction, MediaSessionActionHandler>>>;
  /** Shown outside the program; without it the panel names the program. */
  readonly metadata?: () => MediaMetadataInit | undefined;
  /** It can't be heard again, so it waits while its listener may be away. */
  readonly isHeardOnce?: boolean;
  /** Whether music plays now. It goes on after a voice note, a recording or a call. */
  readonly isPlaying?: () => boolean;
  /** Music only waits for its end. */
  readonly isInterruption?: boolean;
}

const actions: readonly MediaSessionAction[] = ["play", "pause", "stop", "nexttrack", "seekto"];

/** One thing is heard at a time: what began last. The desktop's media keys belong to it until it ends. */
class MediaKeys {
  /** The program is locked, or shows a stranger an empty account. */
  isPrivate = false;
  private holders: readonly MediaKeyHolder[] = [];
  /** Calls and recordings. */
  private readonly quietFor = new Set<object>();
  /** The music that waits for the end of a holder, or until it need not be quiet for this reason. */
  private waiting: { readonly music: MediaKeyHolder; readonly for: object } | undefined;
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
    this.holders = [...others, holder];
    this.wanted = holder;
    this.apply();
    // One voice note may follow the other.
    const music = this.pauseAll(others) ?? this.waiting?.music;
    this.waiting = music && holder.isInterruption ? { music, for: holder } : undefined;
    // Once it has begun, or the pause would come too early.
    if (this.mayNotBegin(holder)) queueMicrotask(() => this.mayNotBegin(holder) && pause(holder));
  }

  release(holder: MediaKeyHolder): void {
    if (!this.holders.includes(holder)) return;
    this.holders = this.holders.filter((other) => other !== holder);
    if (this.waiting?.for === holder || this.waiting?.music === holder) this.waiting = undefined;
    this.apply();
  }

  /** It was heard to its end: the music that waited for that goes on. */
  end(holder: MediaKeyHolder): void {
    const { waiting } = this;
    this.release(holder);
    if (waiting?.for !== holder) return;
    if (this.isWanted(holder)) play(waiting.music);
    // What the user wants next is about to begin.
    else this.waiting = waiting;
  }

  /** Nothing plays into an open microphone, not even what was about to begin. */
  keepQuiet(reason: object, isQuiet: boolean): void {
    if (isQuiet) {
      this.quietFor.add(reason);
      const music = this.pauseAll(this.holders);
      if (music) this.waiting = { music, for: reason };
    } else if (this.quietFor.delete(reason) && this.waiting?.for === reason) play(this.waiting.music);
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

  /** Gives the music that was playing. */
  private pauseAll(holders: readonly MediaKeyHolder[]): MediaKeyHolder | undefined {
    const music = holders.find((holder) => holder.isPlaying?.());
    for (const holder of holders) pause(holder);
    return music;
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

const play = ({ handlers }: MediaKeyHolder) => handlers.play?.({ action: "play" });
const pause = ({ handlers }: MediaKeyHolder) => handlers.pause?.({ action: "pause" });

export const mediaKeys = new MediaKeys();
