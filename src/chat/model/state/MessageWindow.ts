import { sameData } from "../../../base/sameData.ts";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import { MessageList } from "./MessageList.ts";

/** Above every id. */
const afterAll = 2 ** 52;

/**
 * What is on its way stands last: the server gives it the next id only once it arrives, and what was sent
 * before it must not jump over it until then.
 */
const shownOrder = ({ id, isSending }: ChatMessage): number => (isSending ? afterAll + id : id);

/** What leaves its place or its album makes other rows. */
function standsAsBefore(old: ChatMessage, message: ChatMessage): boolean {
  return (
    old.isSending === message.isSending &&
    old.mediaAlbumId === message.mediaAlbumId &&
    ChatMessage.isAlbumMedia(old) === ChatMessage.isAlbumMedia(message)
  );
}

/**
 * The loaded part of a chat's history: one stretch without gaps, and which of it is visible. At its end may stand what
 * the user sent and the history doesn't reach yet.
 */
export class MessageWindow {
  private byId = new Map<number, ChatMessage>();
  private readonly everything = new MessageList();
  private readonly shown = new MessageList(shownOrder);
  private readonly rowKeys = new Map<number, number>();
  /** By the row's key: the present id of a message that had others on its way out. */
  private readonly latestIds = new Map<number, number>();
  private readonly hidden = new Set<number>();
  private hides: (message: ChatMessage) => boolean = () => false;
  /** Grows when the window is replaced: what was asked for an earlier one must not be put in. */
  generation = 0;
  /**
   * The stretch of history that was loaded, by the ids of its ends; 0 without any. It outlives its messages, so that
   * a window whose messages were all deleted can go on. Both are ids that Telegram knows.
   */
  from = 0;
  to = 0;
  /** Hidden messages that the server still takes for unread. */
  readonly unreportedHidden = new Set<number>();
  /** Messages on their way out. */
  readonly sending = new Set<number>();

  get all(): readonly ChatMessage[] {
    return this.everything.current;
  }

  get visible(): readonly ChatMessage[] {
    return this.shown.current;
  }

  get visibleCount(): number {
    return this.shown.length;
  }

  get oldest(): ChatMessage | undefined {
    return this.everything.oldest;
  }

  get newest(): ChatMessage | undefined {
    return this.everything.newest;
  }

  /** 0 when there is none; what still waits to be sent has no lasting id. */
  get newestSentId(): number {
    const { current } = this.everything;
    return current.findLast((message) => message.id <= this.to && ChatMessage.isSent(message))?.id ?? 0;
  }

  /** By its id: what is on its way may stand behind it. */
  get newestVisible(): ChatMessage | undefined {
    const { current } = this.shown;
    const isInPlace = (message: ChatMessage) => !this.isAhead(message);
    const newest = current.findLast(isInPlace);
    const arrived = current.findLast((message) => !message.isSending && isInPlace(message));
    return arrived && newest && arrived.id > newest.id ? arrived : newest;
  }

  /** The user's own words have arrived behind those of others that aren't here yet. */
  isAhead(message: ChatMessage): boolean {
    return message.id > this.to && ChatMessage.isSent(message);
  }

  /** The messages after this one, the oldest first. */
  after(id: number): Iterable<ChatMessage> {
    return this.everything.from(id + 1);
  }

  /** Also by an id that the message had until it was sent. */
  get(id: number): ChatMessage | undefined {
    return this.byId.get(id) ?? this.byId.get(this.latestId(id));
  }

  /** What the message with this id is called by now. */
  latestId(id: number): number {
    return this.latestIds.get(this.rowKey(id)) ?? id;
  }

  isVisible(id: number): boolean {
    return this.byId.has(id) && !this.hidden.has(id);
  }

  /** The message belongs to what was loaded, whether it is shown or was deleted meanwhile. */
  cover(message: ChatMessage): void {
    // Nothing goes on from what isn't in the chat's history.
    if (!ChatMessage.isSent(message)) return;
    const { id } = message;
    this.from = this.from === 0 ? id : Math.min(this.from, id);
    this.to = Math.max(this.to, id);
  }

  /** Adds a message or a newer record of a known one. An equal record changes nothing. */
  put(message: ChatMessage): void {
    const old = this.byId.get(message.id);
    if (old && sameData(old, message)) return;
    this.byId.set(message.id, message);
    this.everything.put(message);
    if (message.isSending) this.sending.add(message.id);
    else this.sending.delete(message.id);
    const isHidden = this.judge(message);
    if (old && (isHidden || !standsAsBefore(old, message))) this.shown.remove(old);
    if (!isHidden) this.shown.put(message);
  }

  /** Puts a changed record in the place of a loaded message. False when it isn't loaded or stays equal. */
  change(id: number, change: (message: ChatMessage) => ChatMessage): boolean {
    const old = this.get(id);
    if (!old) return false;
    const next = change(old);
    if (next === old || sameData(old, next)) return false;
    this.put(next);
    return true;
  }

  /** The loaded message got another id, as when it was sent. Its row keeps its key. */
  rename(oldId: number, message: ChatMessage): void {
    this.noteId(oldId, message.id);
    if (oldId !== message.id) this.remove(oldId);
    this.put(message);
  }

  /** The message got another id, loaded or not. */
  noteId(oldId: number, id: number): void {
    if (oldId === id) return;
    const key = this.rowKey(oldId);
    this.rowKeys.set(id, key);
    this.latestIds.set(key, id);
  }

  rowKey(id: number): number {
    return this.rowKeys.get(id) ?? id;
  }

  remove(id: number): ChatMessage | undefined {
    const old = this.byId.get(id);
    if (!old) return undefined;
    this.byId.delete(id);
    this.everything.remove(old);
    this.shown.remove(old);
    this.sending.delete(id);
    this.hidden.delete(id);
    this.unreportedHidden.delete(id);
    return old;
  }

  /** Gives what was loaded, by id. */
  clear(): ReadonlyMap<number, ChatMessage> {
    const before = this.byId;
    this.generation += 1;
    this.byId = new Map();
    this.from = 0;
    this.to = 0;
    this.everything.reset([]);
    this.shown.reset([]);
    this.sending.clear();
    this.hidden.clear();
    this.unreportedHidden.clear();
    return before;
  }

  /** Takes another rule for what is hidden, or the same one whose answers changed. */
  filter(hides: (message: ChatMessage) => boolean): void {
    this.hides = hides;
    const before = this.shown.current;
    const visible = this.everything.current
      .filter((message) => !this.judge(message))
      .sort((a, b) => shownOrder(a) - shownOrder(b));
    if (visible.length === before.length && visible.every((message, index) => message === before[index]))
      return;
    this.shown.reset(visible);
  }

  /** Whether the message is hidden now. */
  private judge(message: ChatMessage): boolean {
    const isHidden = this.hides(message);
    if (!isHidden) {
      this.hidden.delete(message.id);
      this.unreportedHidden.delete(message.id);
    } else if (!this.hidden.has(message.id)) {
      this.hidden.add(message.id);
      this.unreportedHidden.add(message.id);
    }
    return isHidden;
  }
}
