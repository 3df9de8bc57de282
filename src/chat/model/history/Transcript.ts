import { sameData } from "../../../base/sameData.ts";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import type { TdFileRef } from "../../../records/TdFileRef.ts";
import type { MessageDetails } from "../details/MessageDetails.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import type { HiddenMessages } from "./HiddenMessages.ts";

/** The one road of messages into the window and out of it. */
export class Transcript {
  /** The chat's newest message, loaded or not; undefined when it has none, or while nobody knows. */
  latest: ChatMessage | undefined;
  /** The newest one of all topics: what is sent next comes after it. */
  newestIdInChat = 0;
  /** What the user sent and Telegram doesn't have: on its way, or refused. */
  private readonly unsent = new Map<number, ChatMessage>();
  /** A page that was asked for earlier may still bring them. */
  private readonly deleted = new Set<number>();
  /** Messages went that the user may get to see again. */
  hasLost = false;
  /**
   * What TDLib calls albums that were shown before it had them. It names their messages one by one, and an album mustn't
   * fall apart for that.
   */
  private readonly albums = new Map<bigint, bigint>();

  constructor(
    private readonly state: ConversationState,
    private readonly details: MessageDetails,
    private readonly hidden: HiddenMessages,
  ) {}

  /** What the caller knows of the chat already, until it is loaded. */
  seed(title: string, message: ChatMessage | undefined): void {
    this.state.title = title;
    if (!message) return;
    this.state.window.cover(message);
    this.state.window.put(message);
  }

  /** The chat names its newest message. */
  noteLatest(message: ChatMessage | undefined): void {
    this.latest = message;
    this.newestIdInChat = Math.max(this.newestIdInChat, message?.id ?? 0);
  }

  /** A message is there that the chat may not have named yet. */
  noteNew(message: ChatMessage): void {
    if (message.id > (this.latest?.id ?? 0)) this.noteLatest(message);
  }

  /** Undefined until the chat has told it. */
  get newestKnownId(): number | undefined {
    return this.newestIdInChat || undefined;
  }

  /** Whether the messages reach the chat's newest one. */
  reachesLatest(newestId = this.state.window.to): boolean {
    return this.latest !== undefined && newestId >= this.latest.id;
  }

  /** Puts other messages in the place of all that were loaded. Resolves when they are worth showing. */
  replace(messages: readonly ChatMessage[]): Promise<void> {
    const before = this.state.window.clear();
    const isReady = this.put(messages, before);
    this.hasLost = false;
    this.state.olderEnd = { state: "more" };
    // Without any, history begins anew at its newest end.
    const isAtEnd = messages.length === 0 || this.endWithLatest(messages);
    this.state.newerEnd = { state: isAtEnd ? "complete" : "more" };
    this.changed();
    return isReady;
  }

  /** Adds messages that continue the window, or newer records of loaded ones. */
  merge(messages: readonly ChatMessage[]): Promise<void> {
    const isReady = this.put(messages);
    if (this.state.hasNewerMessages && this.endWithLatest(messages))
      this.state.newerEnd = { state: "complete" };
    this.changed();
    return isReady;
  }

  /** With this page the loaded messages reach the chat's newest one, which may never have been sent. */
  private endWithLatest(page: readonly ChatMessage[]): boolean {
    return this.reachesLatest(Math.max(this.state.window.to, ...page.map(({ id }) => id)));
  }

  wasRemoved(id: number): boolean {
    return this.deleted.has(id);
  }

  /** Brings back what was removed too early. */
  restore(ids: readonly number[], messages: readonly ChatMessage[]): void {
    for (const id of ids) this.deleted.delete(id);
    void this.merge(messages);
    for (const id of ids) this.details.renewQuotes(id);
  }

  /** Shows what the user just sent, before TDLib has it. */
  addUnsent(message: ChatMessage): void {
    void this.put([message]);
    this.changed();
  }

  changeUnsent(id: number, change: (message: ChatMessage) => ChatMessage): boolean {
    const message = this.unsent.get(id);
    if (!message) return false;
    this.unsent.set(id, change(message));
    this.state.window.change(id, change);
    return true;
  }

  /** TDLib has the message now, under an id of its own. */
  sent(localId: number, message: ChatMessage): void {
    this.unsent.delete(localId);
    this.noteNew(message);
    const { window, hasNewerMessages } = this.state;
    const isLoaded = window.get(localId) !== undefined;
    window.noteId(localId, message.id);
    if (isLoaded) this.rename(localId, message);
    // Others may have written before it what isn't here yet: it comes with that.
    if (hasNewerMessages && ChatMessage.isSent(message)) return;
    void this.put([message]);
    this.changed();
  }

  removeUnsent(id: number): void {
    this.remove([id]);
  }

  private put(messages: readonly ChatMessage[], before?: ReadonlyMap<number, ChatMessage>): Promise<void> {
    const { window } = this.state;
    if (this.state.isTosRestricted) return Promise.resolve();
    const isReady = this.details.load(messages);
    for (const told of messages) {
      const id = window.latestId(told.id);
      // It was sent since the page was asked for.
      const message = id === told.id ? told : before?.get(id);
      if (!message) continue;
      if (this.deleted.has(id)) {
        window.cover(message);
        continue;
      }
      const old = window.get(id) ?? before?.get(id);
      const record = this.complete(message, old);
      if (ChatMessage.isSent(record)) window.cover(record);
      else {
        this.unsent.set(id, record);
        // Whether it has a place here is another question.
        if (!window.get(id)) continue;
      }
      window.put(old && sameData(old, record) ? old : record);
    }
    return isReady;
  }

  /** The message got another id; what was found out about it stays. */
  rename(oldId: number, message: ChatMessage): void {
    const { window } = this.state;
    const old = window.get(oldId);
    this.state.writing.follow(oldId, message);
    if (old?.mediaAlbumId && message.mediaAlbumId) this.albums.set(message.mediaAlbumId, old.mediaAlbumId);
    window.rename(oldId, this.complete(message, old));
    void this.details.load([message]);
    this.details.renewQuotes(message.id);
    this.changed();
  }

  /** A newer record with what was found out about the older one. */
  complete(message: ChatMessage, old: ChatMessage | undefined): ChatMessage {
    const mediaAlbumId = this.albums.get(message.mediaAlbumId) ?? message.mediaAlbumId;
    return this.details.complete({ ...(old ? inherit(message, old) : message), mediaAlbumId });
  }

  remove(ids: readonly number[]): ChatMessage[] {
    for (const id of ids) this.deleted.add(id);
    const removed = this.takeOut(ids);
    for (const id of ids) this.details.renewQuotes(id, true);
    return removed;
  }

  /** Who left a group, or was removed from it, can't read there until they are back. */
  lose(ids: readonly number[]): ChatMessage[] {
    this.hasLost = true;
    const removed = this.takeOut(ids);
    // Nobody asks for more meanwhile, or for what lay around these once they are back.
    if (this.state.window.all.length === 0) this.end();
    return removed;
  }

  private takeOut(ids: readonly number[]): ChatMessage[] {
    for (const id of ids) this.unsent.delete(id);
    const removed = ids.flatMap((id) => this.state.window.remove(id) ?? []);
    this.changed();
    return removed;
  }

  /** Everything up to a message is gone. Of what hadn't left TDLib by then, that tells by itself. */
  clear(lastId: number): void {
    const { window } = this.state;
    const later = window.all.filter((message) => ChatMessage.isSent(message) && message.id > lastId);
    const before = window.clear();
    for (const id of before.keys()) if (id <= lastId && !this.unsent.has(id)) this.deleted.add(id);
    void this.put(later, before);
    this.end();
    this.changed();
  }

  private end(): void {
    this.state.olderEnd = { state: "complete" };
    this.state.newerEnd = { state: "complete" };
  }

  /**
   * What is on its way stands at the end. What failed stays where it was written, between the messages around it. When
   * many others were missed, both stay before the user's eyes until the first of these are there, and in a feed, where the
   * newest is on top, until all are.
   */
  private placeUnsent(): void {
    const { window, hasNewerMessages, olderEnd, newerEnd, isFeed } = this.state;
    const { from, to } = window;
    const isLeftBehind = newerEnd.state === "more" && !isFeed;
    for (const message of this.unsent.values()) {
      const { id, isFailed } = message;
      const isShown = window.get(id) !== undefined;
      const isAfterStart = !isFailed || from < id || olderEnd.state === "complete";
      const isBeforeEnd = !hasNewerMessages || (isFailed && id < to) || (isShown && !isLeftBehind);
      if (!isAfterStart || !isBeforeEnd) window.remove(id);
      else if (!isShown) window.put(this.complete(message, undefined));
    }
    // What has arrived meanwhile comes with the messages before it.
    if (isLeftBehind) for (const { id } of [...window.after(to)]) window.remove(id);
  }

  /** Works out what follows from the loaded messages. */
  changed(): void {
    this.placeUnsent();
    this.hidden.report();
  }
}

/** What was sent is another file for Telegram: until that can be drawn, the one it was sent from stands there. */
function pictureAfter({ image: old, isSending }: ChatMessage, { image }: ChatMessage): TdFileRef | undefined {
  if (!image || !old) return image;
  if (image.id === old.id) return old;
  return isSending ? { ...image, thumbnail: old } : image;
}

/** A newer record lacks what was found out after the older one was parsed. */
function inherit(message: ChatMessage, old: ChatMessage): ChatMessage {
  const keepsTranslation = message.translationText === undefined && ChatMessage.saysTheSame(message, old);
  return {
    ...message,
    senderName: message.senderName ?? old.senderName,
    senderPhoto: message.senderPhoto ?? old.senderPhoto,
    senderRole: message.senderRole ?? old.senderRole,
    senderTitle: message.senderTitle ?? old.senderTitle,
    uploadProgress: message.isSending ? (message.uploadProgress ?? old.uploadProgress) : undefined,
    image: pictureAfter(old, message),
    replyToMessageId: message.replyToMessageId ?? old.replyToMessageId,
    replyToText: message.replyToText ?? old.replyToText,
    replyToSenderName: message.replyToSenderName ?? old.replyToSenderName,
    replyToIsDeleted: message.replyToIsDeleted ?? old.replyToIsDeleted,
    replyToDate: message.replyToDate ?? old.replyToDate,
    forwardSenderName: message.forwardSenderName ?? old.forwardSenderName,
    ...(keepsTranslation && {
      translationText: old.translationText,
      translationEntities: old.translationEntities,
      translationLanguageCode: old.translationLanguageCode,
      isTranslating: old.isTranslating,
    }),
  };
}
