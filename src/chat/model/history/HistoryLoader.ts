import { ChatMessage } from "../../../records/ChatMessage.ts";
import type { ChatSummary } from "../../../records/ChatSummary.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { failedEnd, failureOf, isOpenEnd, type WindowEnd } from "../state/WindowEnd.ts";
import { type HistoryPages, nextRequest, type PageAnswer } from "./HistoryPages.ts";
import { inTime } from "./inTime.ts";
import type { Transcript } from "./Transcript.ts";

const jumpPage = { offset: -30, limit: 80 };
/** No message has this id: what follows it is a chat's beginning. */
const beforeAll = 1;
/** Fewer visible messages than this don't fill a screen. */
const fewMessages = 12;
/** Pages that are loaded for it here; a view that still isn't full asks for more. */
const mostFills = 2;
/** How long a jump waits for the server when a few messages are there already. */
const jumpPatience = 400;

/** Loads the window and moves it through the chat's history. */
export class HistoryLoader {
  private pendingScrollToId: number | undefined;
  private lastJump = 0;

  constructor(
    private readonly state: ConversationState,
    private readonly pages: HistoryPages,
    private readonly transcript: Transcript,
  ) {}

  /** Asks for what `open` will need, as far as the chat's row tells that before the chat itself does. */
  prepare(chat: ChatSummary | undefined, messageId: number | undefined, openAtLatest: boolean): void {
    if (!chat || this.state.topicId !== undefined) return;
    const { unreadCount, lastReadInboxMessageId: lastRead, lastMessageId } = chat;
    const hasUnread = unreadCount > 0 && lastRead < lastMessageId;
    const target = messageId ?? (hasUnread && !openAtLatest ? lastRead : undefined);
    if (target !== undefined) this.pages.prepare({ from: target || beforeAll, ...jumpPage });
    else if (lastMessageId > 0) this.pages.prepare(nextRequest("older", lastMessageId));
  }

  /** The first window: around the message wanted, else where the user stopped reading, else the newest. */
  async open(messageId: number | undefined, openAtLatest: boolean): Promise<void> {
    const { unreadCount, lastReadInboxMessageId: lastRead } = this.state;
    const hasUnread = unreadCount > 0 && !this.transcript.reachesLatest(lastRead);
    const target = messageId ?? (hasUnread && !openAtLatest ? lastRead : undefined);
    if (target !== undefined) {
      const { window } = this.state;
      const { generation } = window;
      const isThere = this.loadAround(target, { scrollToTarget: messageId !== undefined }).catch(() => false);
      const isLate = (await inTime(isThere)) === undefined;
      // The message itself may be deleted: what lies around it does as well.
      if (window.generation !== generation && window.visibleCount > 0) return;
      if (isLate) this.showStandIn(isThere);
    }
    await inTime(this.showLatest());
  }

  /** The newest messages stand in for those that the chat opens at, until these are there. */
  private showStandIn(arrival: Promise<unknown>): void {
    const { state } = this;
    const jump = this.lastJump;
    state.showsStandIn = true;
    void arrival.then(() => {
      if (jump !== this.lastJump || !state.showsStandIn) return;
      state.showsStandIn = false;
      state.notifyListeners();
    });
  }

  /** The user goes on from here: what comes too late must not take them elsewhere. */
  stay(): void {
    if (this.state.showsStandIn) this.beginJump();
  }

  private beginJump(): number {
    this.state.showsStandIn = false;
    return ++this.lastJump;
  }

  /** False when the user went elsewhere meanwhile; fails when Telegram refuses. */
  async loadLatest(): Promise<boolean> {
    const jump = this.beginJump();
    this.pendingScrollToId = undefined;
    const { latest } = this.transcript;
    const { page, error } = latest ? await this.pages.next("older", latest.id) : await this.pages.newest();
    if (jump !== this.lastJump) return false;
    if (!page) throw error;
    if (!latest && page[0]) this.transcript.noteNew(page[0]);
    const loaded = latest ? [latest, ...page] : page;
    // What has arrived while the page was on its way belongs to it: the user's own words don't vanish for a moment.
    const [newest] = loaded;
    const isWhole = !newest || this.transcript.reachesLatest(newest.id);
    const { page: since = [] } = isWhole ? {} : await this.pages.next("newer", newest.id);
    if (jump !== this.lastJump) return false;
    await this.transcript.replace([...since, ...loaded]);
    this.state.notifyListeners();
    if (this.canLoadNewer) await this.loadNewer();
    await this.fillScreen();
    return true;
  }

  /** Goes to the newest end without waiting for it. */
  startAtLatest(): void {
    this.beginJump();
    this.pendingScrollToId = undefined;
    void this.showLatest();
  }

  /**
   * The chat's last message is known from the chat, and history continues from it: asked for the newest messages, TDLib
   * often gives that one alone.
   */
  private async showLatest(): Promise<void> {
    const { latest } = this.transcript;
    void this.transcript.replace(latest ? [latest] : []);
    this.state.notifyListeners();
    await this.fillScreen();
  }

  private async fillScreen(): Promise<void> {
    for (let fills = 0; fills < mostFills && this.state.window.visibleCount < fewMessages; fills++)
      if (!(await this.loadOlder())) return;
  }

  get canLoadOlder(): boolean {
    return isOpenEnd(this.state.olderEnd);
  }

  async loadOlder(): Promise<boolean> {
    const from = this.state.window.from || (this.transcript.latest?.id ?? 0);
    return this.canLoadOlder && (await this.extend("olderEnd", from));
  }

  get canLoadNewer(): boolean {
    return isOpenEnd(this.state.newerEnd);
  }

  async loadNewer(): Promise<boolean> {
    return this.canLoadNewer && (await this.extend("newerEnd", this.state.window.to));
  }

  /** The user doesn't want to wait until a failed end is asked again. */
  retry(end: "olderEnd" | "newerEnd"): Promise<boolean> {
    const failed = this.state[end];
    if (failed.state === "failed" && !failed.mustWait) this.state[end] = { ...failed, retryAt: 0 };
    return end === "olderEnd" ? this.loadOlder() : this.loadNewer();
  }

  /** True when the message itself is visible in the new window; fails when Telegram refuses. 0 is the chat's beginning. */
  async loadAround(id: number, { scrollToTarget = true } = {}): Promise<boolean> {
    const jump = this.beginJump();
    const request = { from: id || beforeAll, ...jumpPage };
    const local = await this.pages.local(request);
    const isEnough = local.length >= fewMessages && local.some((found) => found.id === id);
    const remote = isEnough ? undefined : this.pages.remote(request);
    const answer = await (local.length > 0 ? inTime(remote, jumpPatience) : remote);
    const page = answer?.page ?? local;
    if (jump !== this.lastJump) return false;
    if (page.length === 0) {
      if (answer && !answer.page) throw answer.error;
      return false;
    }
    this.state.showsStandIn = false;
    await this.transcript.replace(page);
    if (id === 0) this.state.olderEnd = { state: "complete" };
    const { window } = this.state;
    // What was deleted stood before this one.
    const next = window.visible.find((message) => message.id >= id) ?? window.newestVisible;
    this.pendingScrollToId = scrollToTarget ? next?.id : undefined;
    this.state.notifyListeners();
    if (remote && page === local) void this.addLate(remote);
    return window.isVisible(id);
  }

  /** The chat names its last message: without it, a window isn't complete. */
  noteLatest(message: ChatMessage | undefined): void {
    this.transcript.noteLatest(message);
    if (message && ChatMessage.isSent(message) && !this.transcript.reachesLatest()) this.continueNewer();
  }

  /** Many messages were missed: what comes next isn't next to those that are here. */
  skip(): void {
    const { state, transcript } = this;
    // A topic's newest one is told some time later.
    transcript.latest = undefined;
    // Then the next one is the first that is here.
    if (state.window.to === 0) state.olderEnd = { state: "more" };
    else this.continueNewer();
  }

  private continueNewer(): void {
    const { state } = this;
    if (state.window.to === 0 || state.hasNewerMessages) return;
    state.newerEnd = { state: "more" };
    // A feed knows best which messages its reader wants to see next.
    if (state.isFeed) state.notifySoon();
    else void this.loadNewer();
  }

  consumePendingScrollToId(): number | undefined {
    const id = this.pendingScrollToId;
    this.pendingScrollToId = undefined;
    return id;
  }

  /** The server's page around a message that is shown already. */
  private async addLate(answer: Promise<PageAnswer>): Promise<void> {
    const { generation } = this.state.window;
    const { page } = await answer;
    if (!page || generation !== this.state.window.generation) return;
    await this.transcript.merge(page);
    this.state.notifyListeners();
  }

  /** Adds the next messages at one end. False when none came. */
  private async extend(name: "olderEnd" | "newerEnd", from: number): Promise<boolean> {
    const { state, transcript } = this;
    const before = state[name];
    const loading: WindowEnd = { state: "loading", after: failureOf(before) };
    // The ends of another window are other objects: what comes too late for this one changes nothing there.
    const isHere = () => state[name] === loading;
    state[name] = loading;
    state.notifySoon();
    const side = name === "olderEnd" ? "older" : "newer";
    const { page, error, isLast = false } = await this.pages.next(side, from);
    if (!isHere()) return false;
    if (!page) {
      state[name] = failedEnd(error, before);
      state.notifyListeners();
      return false;
    }
    // Nothing lies between the window and the chat's last message then.
    const { latest } = transcript;
    await transcript.merge(isLast && side === "newer" && latest ? [...page, latest] : page);
    if (isHere()) state[name] = { state: isLast ? "complete" : "more" };
    transcript.changed();
    state.notifyListeners();
    return page.length > 0;
  }
}
