import type { Message } from "../../../../protocol/generated/td.ts";
import { Broadcast } from "../../../base/Broadcast.ts";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import { senderId } from "../../../records/senderId.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TdFileCenter } from "../../../tdlib/files/TdFileCenter.ts";
import type { Transcript } from "../history/Transcript.ts";
import type { ChatOutbox, TakeRefused } from "../outbox/ChatOutbox.ts";
import { entryAnew } from "../outbox/entryAnew.ts";
import { isDue } from "../outbox/isDue.ts";
import { newEntry } from "../outbox/newEntry.ts";
import type { OutboxEntry, OutboxPart } from "../outbox/OutboxEntry.ts";
import type { MediaSendResult } from "../records/MediaSendResult.ts";
import type { SendFailure } from "../records/SendFailure.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { BubbleIds } from "./BubbleIds.ts";
import { trimmed, withPublicMentions } from "./composedText.ts";
import { contents, type MessageContentInput } from "./contents.ts";
import { expectedContent } from "./expectedContent.ts";
import { localContent, shownKind } from "./localContent.ts";
import { partsOf } from "./mediaParts.ts";

/** What somebody may say of a message that they send. */
export interface SendOptions {
  readonly answered?: ChatMessage;
  readonly topicId?: number;
  /** Telegram sends it then. */
  readonly date?: Date;
}

/** What goes with everything that one action of the user sends. */
interface Envelope {
  /** The first message alone carries it. */
  readonly replyTo?: ChatMessage;
  /** Among all messages of a forum: where what is answered stands. Anything else lands in the general topic. */
  readonly topicId?: number;
  readonly stars: number;
  readonly sendDate?: number;
}

/** Shows what the chat's outbox holds in the open conversation, and gives it what the user sends there. */
export class OutboxBubbles {
  readonly failures = new Broadcast<SendFailure>();
  /** The bubbles of what TDLib hasn't named yet, by their ids in the transcript. */
  private readonly bubbles = new Map<OutboxPart, number>();
  /** By the first bubble. */
  private readonly albums = new WeakMap<OutboxEntry, bigint>();
  private readonly ids = new BubbleIds();
  /** Since the conversation was opened. */
  hasSent = false;
  /** What the user was last ready to pay for each message. */
  agreedStars = 0;
  private readonly sentHere = new WeakSet<OutboxPart>();

  constructor(
    private readonly state: ConversationState,
    private readonly box: ChatOutbox,
    private readonly transcript: Transcript,
    private readonly files: TdFileCenter,
    /** Replaces a window that doesn't reach the newest message. */
    private readonly showLatest: () => void,
  ) {
    state.resources.add(box.changes.listen(() => this.follow()));
    state.resources.add(
      box.named.listen(({ part, message }) => {
        if (this.place(part, message)) state.notifySoon();
      }),
    );
  }

  /** What comes out of the composer answers what the input field answers, and ends an edit. */
  private sealOwn(options: SendOptions = {}): Envelope {
    const { isFeed, replyTo, writing } = this.state;
    // The field of the same chat is elsewhere, and goes on with what it has.
    if (isFeed) return this.seal(options);
    writing.setAnswered(undefined);
    writing.endEdit(false);
    return this.seal({ ...options, answered: options.answered ?? replyTo });
  }

  private seal({ answered, topicId, date }: SendOptions): Envelope {
    const { state } = this;
    const envelope: Envelope = {
      replyTo: answered,
      topicId: topicId ?? answered?.topicId ?? state.nextTopicId,
      stars: this.price,
      sendDate: date && unixTime(date),
    };
    if (envelope.sendDate === undefined) this.goToEnd();
    state.notifySoon();
    return envelope;
  }

  /** Telegram refuses what costs more by now, and the user is asked anew when they try again. */
  get price(): number {
    return Math.min(this.state.paidMessageStarCount, this.agreedStars);
  }

  /** Who says something wants to see it. */
  private goToEnd(): void {
    const { hasNewerMessages, isInitialLoadDone } = this.state;
    // A chat that is still being opened may be about to show an older place.
    if (hasNewerMessages || !isInitialLoadDone) this.showLatest();
    this.hasSent = true;
  }

  /** Sends what the input field holds, and empties it. */
  sendDraft(content: MessageContentInput, date?: Date): Promise<boolean> {
    // The draft that an edit put aside isn't what is sent here.
    const { writing } = this.state;
    const isDraft = !writing.edited;
    const envelope = this.sealOwn({ date });
    if (isDraft) writing.clear();
    return this.add([{ content }], envelope, {});
  }

  /** Resolves with whether TDLib took it. */
  send(content: MessageContentInput): Promise<boolean> {
    return this.add([{ content }], this.sealOwn(), {});
  }

  /** Sends a text that comes from elsewhere than the input field. */
  sendText(text: ComposedText, options: SendOptions = {}): Promise<boolean> {
    return this.add([{ content: contents.text(text) }], this.seal(options), {});
  }

  /** Sends failed messages of TDLib once more, wherever they stand. It takes most of them only as new ones. */
  async sendAnew(failed: readonly Message[]): Promise<void> {
    const [first, ...others] = failed;
    // The second of two taps.
    if (!first || failed.some(({ id }) => this.transcript.wasRemoved(id))) return;
    const entry = entryAnew(this.box.clock, [first, ...others]);
    const isReplaced = this.box.replace(entry);
    this.transcript.remove(failed.map(({ id }) => id));
    await isReplaced;
    if (this.box.entries.includes(entry)) await this.retry(entry);
  }

  /** Resolves when TDLib was asked for everything. */
  async sendMedia(
    { items, caption, captionEntities, sendAsFile, quality }: MediaSendResult,
    options?: SendOptions,
  ): Promise<void> {
    if (items.length === 0) return;
    const { replyTo, ...envelope } = this.sealOwn(options);
    const words = trimmed({ text: caption, entities: captionEntities ?? [] });
    const groups = partsOf({ items, sendAsFile }, words.text === "" ? undefined : withPublicMentions(words));
    const isPlain = words.text !== "" && !captionEntities;
    await Promise.all(
      groups.map((parts, index) =>
        this.add(parts, index === 0 ? { ...envelope, replyTo } : envelope, {
          quality,
          sendAsFile,
          isPlain: index === 0 && isPlain,
        }),
      ),
    );
  }

  /** The words are safe before they are in a file, which may take a while. */
  sendRecording(bytes: Uint8Array, duration: number, waveform: string): void {
    const recording = btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(""));
    void this.add([{ content: contents.voice("", duration, waveform), recording }], this.sealOwn(), {});
  }

  /** For what whoever sends it may take back when TDLib refuses. Fails then; what isn't taken back the outbox keeps. */
  async sendForm(
    content: MessageContentInput,
    takeBack = () => !this.state.isDisposed,
    source?: OutboxPart["source"],
  ): Promise<void> {
    const envelope = this.sealOwn();
    let refusal: { readonly error: unknown } | undefined;
    await this.add([{ content, source }], envelope, {}, (error) => {
      refusal = { error };
      const isBack = takeBack();
      if (isBack && !this.state.writing.answered) this.state.writing.setAnswered(envelope.replyTo);
      return isBack;
    });
    if (!refusal) return;
    this.state.notifySoon();
    throw refusal.error;
  }

  private add(
    parts: readonly OutboxPart[],
    { replyTo, ...envelope }: Omit<Envelope, "replyTo"> & { readonly replyTo?: { readonly id: number } },
    preparation: Pick<OutboxEntry, "isPlain" | "quality" | "sendAsFile">,
    takeRefused: TakeRefused = (error) => this.tellRefused(error),
  ): Promise<boolean> {
    const entry = newEntry(this.box.clock, parts, { ...envelope, ...preparation, replyTo: replyTo?.id });
    for (const part of entry.parts) this.sentHere.add(part);
    const answer = this.box.add(entry, this.transcript.newestKnownId, takeRefused);
    this.state.notifyListeners();
    return answer;
  }

  /** It stays as a failed message. */
  private tellRefused(error: unknown): false | undefined {
    if (this.state.isDisposed) return undefined;
    this.failures.add({ error, keptAs: "message" });
    return false;
  }

  /** A message came back from TDLib with its id. False when it isn't one of those on their way. */
  receive(message: Message): boolean {
    const part = this.box.partOf(message);
    return part !== undefined && this.place(part, message);
  }

  /** Puts it in the place of its bubble. */
  private place(part: OutboxPart, message: Message): boolean {
    const parsed = TDParse.message(message);
    const bubble = this.bubbles.get(part);
    this.bubbles.delete(part);
    if (part.takenBackAt) this.transcript.remove([message.id]);
    else if (bubble !== undefined && parsed) this.transcript.sent(bubble, parsed);
    else if (bubble === undefined) return message.scheduling_state !== undefined;
    return true;
  }

  /** False when TDLib has the message already. An album goes as a whole. */
  retryLocal(id: number): boolean {
    const entry = this.findRefused(id);
    if (entry && !this.takesLater) entry.sendDate = undefined;
    if (entry) void this.retry(entry);
    return entry !== undefined;
  }

  /** Telegram takes no paid or secret messages for later. */
  get takesLater(): boolean {
    return this.state.secretChatId === undefined && this.state.paidMessageStarCount === 0;
  }

  isForLater(id: number): boolean {
    return this.takesLater && this.hasDateAhead(id);
  }

  mustGoNow(id: number): boolean {
    return !this.takesLater && this.hasDateAhead(id);
  }

  private hasDateAhead(id: number): boolean {
    const entry = this.findRefused(id);
    return entry !== undefined && !isDue(entry, this.box.clock);
  }

  /** Resolves with whether TDLib took it. */
  async scheduleLocal(id: number, date: Date): Promise<boolean> {
    const entry = this.findRefused(id);
    if (!entry) return false;
    entry.sendDate = unixTime(date);
    return this.retry(entry);
  }

  private retry(entry: OutboxEntry): Promise<boolean> {
    const answer = this.box.retry(entry, this.price, (error) => this.tellRefused(error));
    if (entry.sendDate === undefined) this.goToEnd();
    this.state.notifyListeners();
    return answer;
  }

  /** False when TDLib knows the message: it has to delete it. */
  cancelLocal(id: number): boolean {
    const part = this.partOf(id);
    if (part) this.box.takeBack(part);
    return part !== undefined && part.id === undefined;
  }

  /** Whether a message on its way was sent from this conversation, and not from another place in the program. */
  isSentHere(id: number): boolean {
    const part = this.partOf(id);
    return part !== undefined && this.sentHere.has(part);
  }

  private partOf(id: number): OutboxPart | undefined {
    return [...this.bubbles.keys()].find((one) => this.bubbles.get(one) === id) ?? this.box.partWithId(id);
  }

  private findRefused(localId: number): OutboxEntry | undefined {
    return this.box.entries.find(
      ({ state, parts }) => state === "refused" && parts.some((part) => this.bubbles.get(part) === localId),
    );
  }

  /** Brings the bubbles up to date with the outbox, once it is known what they come after. */
  follow(): void {
    const { state, transcript, bubbles } = this;
    if (transcript.newestKnownId === undefined && !state.isInitialLoadDone) return;
    const unnamed = new Set<OutboxPart>();
    for (const entry of this.box.entries.filter((one) => this.hasBubbles(one)))
      for (const part of entry.parts.filter((one) => one.id === undefined && !one.takenBackAt)) {
        unnamed.add(part);
        // A slow disk may hold up that the failed one goes.
        const { replaces } = part;
        if (replaces !== undefined && !transcript.wasRemoved(replaces)) transcript.remove([replaces]);
        this.renew(entry, part);
      }
    for (const [part, bubble] of bubbles) {
      // TDLib has named it, and is about to tell.
      if (unnamed.has(part) || (part.id !== undefined && !part.takenBackAt)) continue;
      transcript.removeUnsent(bubble);
      bubbles.delete(part);
    }
    state.notifySoon();
  }

  /** TDLib itself shows what failed there. What is to be sent later isn't in the chat yet. */
  private hasBubbles({ state, topicId, sendDate }: OutboxEntry): boolean {
    if (this.state.topicId !== undefined && topicId !== this.state.topicId) return false;
    return state === "refused" || (state !== "failed" && sendDate === undefined);
  }

  private renew(entry: OutboxEntry, part: OutboxPart): void {
    const isFailed = entry.state === "refused";
    const progress = { isSending: !isFailed, isFailed, failureReason: entry.reason };
    const bubble = this.bubbles.get(part);
    if (bubble !== undefined && (!isFailed || bubble > (entry.after ?? 0))) {
      this.transcript.changeUnsent(bubble, (message) => ({ ...message, ...progress }));
      return;
    }
    if (bubble !== undefined) this.transcript.removeUnsent(bubble);
    this.show(entry, part, progress);
  }

  private show(
    entry: OutboxEntry,
    part: OutboxPart,
    progress: Pick<ChatMessage, "failureReason" | "isFailed" | "isSending">,
  ): void {
    const { state, transcript } = this;
    const isAlbum = entry.parts.length > 1;
    const content =
      localContent(part.content, this.files) ??
      (progress.isFailed ? expectedContent(shownKind(part.content)) : undefined);
    if (!content) return;
    const newest = Math.max(transcript.newestKnownId ?? 0, state.window.newest?.id ?? 0);
    const id = this.ids.next(isAlbum, newest, progress.isFailed ? entry.after : undefined);
    if (isAlbum && !this.albums.has(entry)) this.albums.set(entry, BigInt(id));
    const message = ChatMessage.create({
      id,
      chatId: state.chatId,
      topicId: entry.topicId,
      date: entry.date,
      isOutgoing: true,
      senderId: entry.sendAs ? senderId(entry.sendAs) : state.meUserId,
      replyToMessageId: entry.replyTo,
      mediaAlbumId: this.albums.get(entry) ?? 0n,
      ...progress,
    });
    this.bubbles.set(part, id);
    transcript.addUnsent(TDParse.applyContent(message, content));
  }
}

const unixTime = (date: Date) => Math.floor(date.getTime() / 1000);
