import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { failedEnd, failureOf, isOpenEnd, type WindowEnd } from "../state/WindowEnd.ts";
import { inTime } from "./inTime.ts";
import type { Restriction } from "./Restriction.ts";
import type { Transcript } from "./Transcript.ts";

const latestPage = 40;
const nextPage = 30;
const jumpPage = { offset: -30, limit: 80 };
/** No message has this id: what follows it is a chat's beginning. */
const beforeAll = 1;
/** Fewer visible messages than this don't fill a screen. */
const fewMessages = 12;

/** How long a jump waits for the server when a few messages are there already. */
const jumpPatience = 400;
/** TDLib's own limit, and how many such pages of the whole forum are searched for a quiet topic's messages. */
const localPage = 100;
const mostLocalPages = 8;

interface PageRequest {
  readonly from: number;
  /** Below 0: the page holds `from` and that many less one newer messages. */
  readonly offset?: number;
  readonly limit: number;
}

/** A page, the newest message first, or why there is none. */
interface Answer {
  readonly page?: ChatMessage[];
  readonly error?: unknown;
}

/** Loads the window and moves it through the chat's history. */
export class HistoryLoader {
  private pendingScrollToId: number | undefined;
  private lastJump = 0;

  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly transcript: Transcript,
    private readonly restriction: Restriction,
  ) {}

  /** The first window: around the message wanted, else where the user stopped reading, else the newest. */
  async open(messageId: number | undefined, openAtLatest: boolean): Promise<void> {
    const { unreadCount, lastReadInboxMessageId: lastRead } = this.state;
    const hasUnread = unreadCount > 0 && lastRead < this.transcript.latestMessageId;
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
    // All that lies around the target may be hidden: the newest messages don't continue such a window.
    if (this.state.hasNewerMessages) await inTime(this.loadLatest().catch(() => false));
    else await this.openLatest();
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
    const request = { from: 0, limit: latestPage };
    const local = this.state.isSecret ? undefined : (await this.fetch(request, true)).page;
    const isEnough = this.isLatest(local);
    const { page, error } = isEnough ? { page: local } : await this.fetch(request);
    if (jump !== this.lastJump) return false;
    if (!page) throw error;
    await this.transcript.replace(page);
    this.state.notifyListeners();
    if (isEnough) void this.refreshLatest();
    // Something may have arrived while the page was on its way.
    if (this.canLoadNewer) await this.loadNewer();
    await this.fillScreen();
    return true;
  }

  /** Shows the newest end at once, as far as it is known, and loads the rest of it. */
  startAtLatest(): void {
    const { latest } = this.transcript;
    this.beginJump();
    this.pendingScrollToId = undefined;
    void this.transcript.replace(latest && this.isLatest([latest]) ? [latest] : []);
    this.state.notifyListeners();
    void this.fillScreen();
  }

  private isLatest(page: readonly ChatMessage[] | undefined): boolean {
    return page?.[0] !== undefined && this.transcript.reachesLatest(page[0].id);
  }

  get canLoadOlder(): boolean {
    return isOpenEnd(this.state.olderEnd);
  }

  async loadOlder({ onlyLocal = false } = {}): Promise<boolean> {
    const request = { from: this.state.window.from, limit: nextPage };
    return this.canLoadOlder && (await this.extend("olderEnd", request, onlyLocal));
  }

  get canLoadNewer(): boolean {
    return isOpenEnd(this.state.newerEnd);
  }

  async loadNewer(): Promise<boolean> {
    // The page begins with the message that is already there.
    const request = { from: this.state.window.to, offset: -nextPage - 1, limit: nextPage + 1 };
    return this.canLoadNewer && (await this.extend("newerEnd", request));
  }

  /** The user doesn't want to wait until a failed end is asked again. */
  retry(end: "olderEnd" | "newerEnd"): Promise<boolean> {
    const failed = this.state[end];
    if (failed.state === "failed" && !failed.mustWait) this.state[end] = { ...failed, retryAt: 0 };
    return end === "olderEnd" ? this.loadOlder() : this.loadNewer();
  }

  /** True when the message itself is visible in the new window; fails when Telegram refuses. 0 is the chat's beginning. */
  async loadAround(id: number, { onlyLocal = false, scrollToTarget = true } = {}): Promise<boolean> {
    const jump = this.beginJump();
    const request = { from: id || beforeAll, ...jumpPage };
    const { page: local } = await this.fetch(request, true);
    const isEnough = local && local.length >= fewMessages && local.some((found) => found.id === id);
    const remote = isEnough || onlyLocal ? undefined : this.fetch(request);
    const answer = await (local?.length ? inTime(remote, jumpPatience) : remote);
    const page = answer?.page ?? local;
    if (jump !== this.lastJump) return false;
    if (!page?.length) {
      if (answer && !answer.page) throw answer.error;
      return false;
    }
    this.state.showsStandIn = false;
    await this.transcript.replace(page);
    if (id === 0) this.state.olderEnd = { state: "complete" };
    const isVisible = this.state.window.isVisible(id);
    this.pendingScrollToId = scrollToTarget && isVisible ? id : undefined;
    this.state.notifyListeners();
    if (remote && page === local) void this.addLate(remote);
    return isVisible;
  }

  /** TDLib skips messages when there are too many after a pause: only the newest is told then. */
  closeGap(): void {
    const { state, transcript } = this;
    if (state.window.to === 0 || state.hasNewerMessages || transcript.reachesLatest()) return;
    state.newerEnd = { state: "more" };
    void this.loadNewer();
    state.notifySoon();
  }

  consumePendingScrollToId(): number | undefined {
    const id = this.pendingScrollToId;
    this.pendingScrollToId = undefined;
    return id;
  }

  /** The newest messages from the server, into a window that reaches them. */
  async refreshLatest(): Promise<boolean> {
    const { page } = await this.fetch({ from: 0, limit: latestPage });
    return page ? this.takeLatest(page) : false;
  }

  private async openLatest(): Promise<void> {
    // A secret chat is nowhere but on this device: one request finds all there is.
    const local = this.state.isSecret
      ? undefined
      : (await this.fetch({ from: 0, limit: latestPage }, true)).page;
    const isShown = local ? await this.takeLatest(local) : false;
    if (!isShown && this.transcript.latest) {
      // The server may take long: the newest message is known from the chat.
      void this.transcript.merge([this.transcript.latest]);
      this.state.notifyListeners();
    }
    if (isShown) void this.refreshLatest().then(() => this.fillScreen());
    else await inTime(this.refreshLatest().then((isThere) => void (isThere && this.fillScreen())));
  }

  /** The server's page around a message that is shown already. */
  private async addLate(answer: Promise<Answer>): Promise<void> {
    const { generation } = this.state.window;
    const { page } = await answer;
    if (!page || generation !== this.state.window.generation) return;
    await this.transcript.merge(page);
    this.state.notifyListeners();
  }

  private async takeLatest(page: readonly ChatMessage[]): Promise<boolean> {
    if (page.length === 0 || this.state.hasNewerMessages) return false;
    const { to } = this.state.window;
    // Messages may be missing between an older window and this page.
    if (to > 0 && to < page.at(-1)!.id) await this.transcript.replace(page);
    else await this.transcript.merge(page);
    this.state.notifyListeners();
    return true;
  }

  private async fillScreen(): Promise<void> {
    if (this.state.window.visibleCount < fewMessages) await this.loadOlder();
  }

  /** Adds the next messages at one end, from the local database when it has any. False when none came. */
  private async extend(
    name: "olderEnd" | "newerEnd",
    request: PageRequest,
    onlyLocal = false,
  ): Promise<boolean> {
    const { state } = this;
    const before = state[name];
    const loading: WindowEnd = { state: "loading", after: failureOf(before) };
    // The ends of another window are other objects: what comes too late for this one changes nothing there.
    const isHere = () => state[name] === loading;
    const isNew = ({ id }: ChatMessage) => {
      const { from, to } = state.window;
      return from === 0 || (name === "olderEnd" ? id < from : id > to);
    };
    state[name] = loading;
    state.notifySoon();
    const { page: local = [] } = await this.fetch(request, true);
    // The newest messages of the database may be old ones.
    const isNext = request.from > 0 || this.isLatest(local);
    let page = isNext ? local.filter(isNew) : [];
    const isRemote = page.length === 0 && !onlyLocal && isHere();
    if (isRemote) {
      const answer = await this.fetch(request);
      if (isHere() && !answer.page) {
        state[name] = failedEnd(answer.error, before);
        state.notifyListeners();
      }
      page = answer.page?.filter(isNew) ?? [];
    }
    if (!isHere()) return false;
    await this.transcript.merge(page);
    if (isHere()) state[name] = { state: isRemote && page.length === 0 ? "complete" : "more" };
    this.transcript.changed();
    state.isExtending = true;
    state.notifyListeners();
    state.isExtending = false;
    return page.length > 0;
  }

  private async fetch(request: PageRequest, onlyLocal = false): Promise<Answer> {
    const { chatId: chat_id, topicId: forum_topic_id } = this.state;
    const page = {
      chat_id,
      from_message_id: request.from,
      offset: request.offset ?? 0,
      limit: request.limit,
    };
    try {
      if (forum_topic_id !== undefined && onlyLocal) return { page: await this.fetchLocalTopic(request) };
      const answer = await (forum_topic_id === undefined
        ? this.td.query({ "@type": "getChatHistory", ...page, only_local: onlyLocal })
        : this.td.query({ "@type": "getForumTopicHistory", ...page, forum_topic_id }));
      return { page: TDParse.messages(answer) };
    } catch (error) {
      this.restriction.noteError(error);
      return { error };
    }
  }

  /** TDLib's database gives the messages of all topics together. */
  private async fetchLocalTopic({ from, offset = 0, limit }: PageRequest): Promise<ChatMessage[]> {
    const found: ChatMessage[] = [];
    // As much of the longer page is newer than that.
    const newer = Math.max(1 - localPage, Math.round((offset * localPage) / limit));
    let next = { from_message_id: from, offset: newer };
    for (let pages = 0; pages < mostLocalPages; pages++) {
      const page = TDParse.messages(
        await this.td.query({
          "@type": "getChatHistory",
          chat_id: this.state.chatId,
          ...next,
          limit: localPage,
          only_local: true,
        }),
      );
      found.push(...page.filter((message) => this.state.isHere(message)));
      const last = page.at(-1);
      // Pages that hold newer messages too aren't continued: what follows them isn't next to them.
      if (!last || last.id === next.from_message_id || found.length >= limit || offset < 0) break;
      next = { from_message_id: last.id, offset: 0 };
    }
    return found;
  }
}
