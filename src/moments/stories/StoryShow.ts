import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { LatestRun } from "../../base/LatestRun.ts";
import { mediaKeys } from "../../media/sound/mediaKeys.ts";
import type { Account } from "../../models/Account.ts";
import { parseStory, type Story } from "./Story.ts";
import type { StoryRef } from "./StoryStore.ts";

/** How much of the next video is fetched ahead when Telegram doesn't say it. */
const firstPart = 512 * 1024;

/** Goes through the stories of one chat and then through those of the next ones. */
export class StoryShow extends ChangeNotifier {
  current: StoryRef | undefined;
  state: "loading" | "loaded" | "failed" = "loading";
  /** The one at `current`, once it is known. */
  story: Story | undefined;
  /** As they stood when the user began: what they see meanwhile moves nothing. */
  private readonly chatIds: readonly number[];
  private readonly known = new Map<string, Promise<Story>>();
  private opened: StoryRef | undefined;
  private isWatched = true;
  private readonly loading = new LatestRun();
  /** Aborted once its viewer goes on: what they pass needs no picture. */
  private leaving = new AbortController();

  constructor(
    private readonly account: Pick<Account, "td" | "files" | "stories">,
    chatId: number,
    /** Others may learn that the user saw it. */
    private readonly canBeSeen: () => boolean,
    /** There is nothing left to show. */
    private readonly onEnd: () => void,
  ) {
    super();
    this.chatIds = account.stories.rows.map((row) => row.chatId);
    this.current = this.beginningOf(chatId);
  }

  start(): void {
    if (this.current) void this.load();
    else this.onEnd();
  }

  override dispose(): void {
    this.loading.cancel();
    this.leave();
    mediaKeys.closePlace(this);
    super.dispose();
  }

  next(): void {
    const next = this.after(this.current);
    if (next) this.go(next);
    else this.onEnd();
  }

  /** False at the very first one. */
  previous(): boolean {
    const previous = this.before(this.current);
    if (previous) this.go(previous);
    return previous !== undefined;
  }

  /** What came while its viewer was elsewhere they see once they are back. */
  watch(isWatched: boolean): void {
    this.isWatched = isWatched;
    this.enter();
  }

  async load(): Promise<void> {
    const ref = this.current;
    if (!ref) return;
    const isLatest = this.loading.next();
    this.state = "loading";
    this.notifyListeners();
    try {
      const story = await this.fetch(ref);
      if (!isLatest()) return;
      this.story = story;
      this.notifyListeners();
      const { image, video } = story.media ?? {};
      const wish = { left: this.leaving.signal };
      if (image && !video && !(await this.account.files.path(image.id, wish)))
        throw new Error("No picture came");
      if (!isLatest()) return;
      this.state = "loaded";
      this.enter();
      this.notifyListeners();
      void this.fetchAhead(this.after(ref));
    } catch {
      if (!isLatest()) return;
      this.state = "failed";
      this.notifyListeners();
    }
  }

  /** The current video can't be played. */
  fail(): void {
    this.state = "failed";
    this.notifyListeners();
  }

  private go(ref: StoryRef): void {
    this.leave();
    this.current = ref;
    this.story = undefined;
    void this.load();
  }

  private enter(): void {
    const { current, state, isWatched } = this;
    if (this.opened || !current || state !== "loaded" || !isWatched || !this.canBeSeen()) return;
    this.opened = current;
    this.tell("openStory", current);
  }

  private leave(): void {
    this.leaving.abort();
    this.leaving = new AbortController();
    if (this.opened) this.tell("closeStory", this.opened);
    this.opened = undefined;
  }

  private tell(what: "openStory" | "closeStory", { chatId, storyId }: StoryRef): void {
    void this.account.td.ask({ "@type": what, story_poster_chat_id: chatId, story_id: storyId });
  }

  private fetch({ chatId, storyId }: StoryRef): Promise<Story> {
    const key = `${chatId}:${storyId}`;
    const known = this.known.get(key);
    if (known) return known;
    const story = this.account.td
      .query({
        "@type": "getStory",
        story_poster_chat_id: chatId,
        story_id: storyId,
        only_local: false,
      })
      .then(parseStory);
    this.known.set(key, story);
    // Whoever tries again asks again.
    story.catch(() => this.known.delete(key));
    return story;
  }

  private async fetchAhead(ref: StoryRef | undefined): Promise<void> {
    if (!ref) return;
    const story = await this.fetch(ref).catch(() => undefined);
    if (!story?.media || this.isDisposed) return;
    const { image, video } = story.media;
    const wish = { left: this.leaving.signal, isInSight: () => false };
    if (image) void this.account.files.path(image.id, wish);
    if (!video) return;
    const part = { offset: 0, limit: firstPart, synchronous: false, priority: 8 };
    void this.account.td.ask({ "@type": "downloadFile", file_id: video.id, ...part });
  }

  /** What the user hasn't seen comes first. */
  private beginningOf(chatId: number): StoryRef | undefined {
    const row = this.account.stories.find(chatId);
    return row && { chatId, storyId: row.unreadId ?? row.storyIds[0]! };
  }

  /** Stories come and go while they are looked at, so the next one is found by its id. */
  private after(ref: StoryRef | undefined): StoryRef | undefined {
    if (!ref) return undefined;
    const { chatId } = ref;
    const storyId = this.account.stories.find(chatId)?.storyIds.find((id) => id > ref.storyId);
    if (storyId !== undefined) return { chatId, storyId };
    for (const next of this.chatIds.slice(this.chatIds.indexOf(chatId) + 1)) {
      const beginning = this.beginningOf(next);
      if (beginning) return beginning;
    }
    return undefined;
  }

  private before(ref: StoryRef | undefined): StoryRef | undefined {
    if (!ref) return undefined;
    const { chatId } = ref;
    const storyId = this.account.stories.find(chatId)?.storyIds.findLast((id) => id < ref.storyId);
    if (storyId !== undefined) return { chatId, storyId };
    for (const previous of this.chatIds.slice(0, Math.max(0, this.chatIds.indexOf(chatId))).reverse()) {
      const last = this.account.stories.find(previous)?.storyIds.at(-1);
      if (last !== undefined) return { chatId: previous, storyId: last };
    }
    return undefined;
  }
}
