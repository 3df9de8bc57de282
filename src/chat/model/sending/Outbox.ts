import type { Message, MessageContent, messages } from "../../../../protocol/generated/td.ts";
import { Broadcast } from "../../../base/Broadcast.ts";
import { Deferred } from "../../../base/Deferred.ts";
import { reportError } from "../../../base/reportError.ts";
import { deleteTemporary } from "../../../platform/deleteTemporary.ts";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TdFileCenter } from "../../../tdlib/files/TdFileCenter.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { Transcript } from "../history/Transcript.ts";
import type { SendFailure } from "../records/SendFailure.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { topicAddress } from "../topicAddress.ts";
import { contents, type MessageContentInput } from "./contents.ts";
import type { Drafts } from "./Drafts.ts";
import { expectedContent } from "./expectedContent.ts";
import { type RefusedMessage, type RefusedMessages, withoutPart } from "./RefusedMessages.ts";
import { localPaths, refusedContent } from "./refusedContent.ts";
import type { SendQueue } from "./SendQueue.ts";

/** What goes with everything that one action of the user sends. */
export interface Envelope {
  /** The first message alone carries it. */
  replyTo?: ChatMessage;
  /** Among all messages of a forum: where what is answered stands. Anything else lands in the general topic. */
  readonly topicId?: number;
  readonly stars: number;
  readonly sendDate?: number;
}

interface Part {
  /** The message's id in the transcript until TDLib gives it one. */
  readonly localId: number;
  readonly content: MessageContentInput;
  /** Taken back after TDLib was asked to send it. */
  isTakenBack?: boolean;
}

interface Outgoing {
  readonly sendingId: number;
  /** What TDLib hasn't named yet. More than one make an album. */
  parts: Part[];
  envelope: Envelope;
  /** What can go back to the input field. */
  readonly text?: ComposedText;
  /** Tells whether TDLib took it. */
  readonly answer: Deferred<boolean>;
  state: "queued" | "asked" | "failed";
  /** What is kept of it after it was refused. */
  refused?: RefusedMessage;
}

let lastSendingId = 0;

/** Between the ids of two messages from the server. */
const serverStep = 2 ** 20;
const albumPlace = 2 ** 16;

/** Sends messages, shows them before TDLib knows them, and keeps what was refused. */
export class Outbox {
  readonly failures = new Broadcast<SendFailure>();
  /** By their sending ids. */
  private readonly waiting = new Map<number, Outgoing>();
  private lastLocalId = 0;

  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly queue: SendQueue,
    private readonly drafts: Drafts,
    private readonly transcript: Transcript,
    private readonly refusals: RefusedMessages,
    private readonly files: TdFileCenter,
    /** Replaces a window that doesn't reach the newest message. */
    private readonly showLatest: () => void,
  ) {
    drafts.unsent = (isLeaving) =>
      [...this.waiting.values()].flatMap(({ state, text }) =>
        text && (state === "failed" || (isLeaving && state === "queued")) ? [text] : [],
      );
    state.resources.add(
      refusals.added.listen((refused) => {
        const isOwn = [...this.waiting.values()].some((outgoing) => outgoing.refused === refused);
        if (!isOwn) this.showRefused(refused);
      }),
    );
  }

  /** Takes what the composer holds for the next message: reply, price, date. Ends an edit. */
  seal(topicId = this.state.replyTo?.topicId): Envelope {
    const { state } = this;
    const envelope: Envelope = {
      replyTo: state.replyTo,
      topicId,
      stars: state.paidMessageStarCount,
      sendDate: state.scheduledSendDate,
    };
    state.replyTarget = undefined;
    state.scheduledSendDate = undefined;
    this.drafts.endEdit(false);
    if (state.hasNewerMessages && envelope.sendDate === undefined) this.showLatest();
    state.notifySoon();
    return envelope;
  }

  /** Sends what the input field holds, as another content when one is given, and empties it. */
  sendDraft(text: ComposedText, content?: MessageContentInput): Promise<boolean> {
    // The draft that an edit put aside isn't what is sent here.
    const isDraft = !this.state.editTarget;
    const envelope = this.seal();
    if (isDraft) this.drafts.clear();
    const answer = this.send(content ?? contents.text(text), envelope, text);
    this.state.notifyListeners();
    return answer;
  }

  /** Resolves with whether TDLib took it. */
  send(content: MessageContentInput, envelope = this.seal(), text?: ComposedText): Promise<boolean> {
    const outgoing = this.create([content], envelope, text);
    const shown = envelope.sendDate === undefined ? shownContent(content) : undefined;
    if (shown) this.transcript.addUnsent(this.bubble(outgoing, shown));
    this.enqueue(outgoing);
    return outgoing.answer.promise;
  }

  /** For what already had its turn in the queue. */
  sendNow(contents: readonly MessageContentInput[], envelope: Envelope): void {
    this.deliver(this.create(contents, envelope));
  }

  /** Fails when TDLib refuses; nothing is kept then, since the caller knows another way. */
  async sendAndWait(content: MessageContentInput): Promise<void> {
    const envelope = this.seal();
    await this.queue.ask(() => this.request([content], addressOf(envelope, 0, 1)));
  }

  /** A message of ours came back from TDLib with its id. False when it isn't known here. */
  receive(message: Message): boolean {
    const sending = message.sending_state;
    const sendingId = sending?.["@type"] === "messageSendingStatePending" && sending.sending_id;
    if (!sendingId) return false;
    const outgoing = this.waiting.get(sendingId);
    // Those of an album come in their order.
    const part = outgoing?.parts.shift();
    if (!part) return false;
    if (outgoing?.parts.length === 0) this.waiting.delete(sendingId);
    const parsed = TDParse.message(message);
    if (part.isTakenBack) {
      if (parsed) this.takeBack(parsed.id);
      return true;
    }
    if (parsed && !message.scheduling_state) this.transcript.sent(part.localId, parsed);
    else this.transcript.removeUnsent(part.localId);
    return true;
  }

  /** A message arrived in Telegram although the user had taken it back before. */
  takeBack(id: number): void {
    this.transcript.remove([id]);
    void this.td.ask({
      "@type": "deleteMessages",
      chat_id: this.state.chatId,
      message_ids: [id],
      revoke: true,
    });
  }

  /** False when TDLib has the message already. An album goes as a whole. */
  retryLocal(id: number): boolean {
    const outgoing = this.find(id);
    if (outgoing?.state !== "failed") return false;
    outgoing.state = "queued";
    outgoing.envelope = this.atPresentPrice(outgoing.envelope);
    this.forgetRefused(outgoing);
    this.change(outgoing, { isSending: true, isFailed: false, failureReason: undefined });
    this.enqueue(outgoing);
    return true;
  }

  /** Files that were never made ready, because their page ended: whoever sends them again starts anew. */
  takeUnprepared(id: number): RefusedMessage | undefined {
    const outgoing = this.find(id);
    const refused = outgoing?.refused;
    if (!outgoing || !refused?.unprepared) return undefined;
    this.drop(outgoing);
    return this.atPresentPrice(refused);
  }

  /** Telegram refuses any other, and the user was asked for this one. */
  private atPresentPrice<T extends { readonly stars: number }>(sent: T): T {
    return { ...sent, stars: this.state.paidMessageStarCount };
  }

  cancelLocal(id: number): boolean {
    const outgoing = this.find(id);
    if (!outgoing) return false;
    const place = outgoing.parts.findIndex(({ localId }) => localId === id);
    const { refused, state } = outgoing;
    // Nobody else knows of what it would have sent.
    const paths = state === "failed" ? localPaths(outgoing.parts[place]!.content) : [];
    this.dropPart(outgoing, outgoing.parts[place]!);
    if (refused && outgoing.parts.length > 0) this.keepRefused(outgoing, withoutPart(refused, place));
    for (const path of paths) void deleteTemporary(path).catch(reportError);
    void this.queue.run(() => this.drafts.write());
    return true;
  }

  private find(localId: number): Outgoing | undefined {
    return [...this.waiting.values()].find(({ parts }) => parts.some((part) => part.localId === localId));
  }

  private drop(outgoing: Outgoing): void {
    for (const part of [...outgoing.parts]) this.dropPart(outgoing, part);
  }

  private dropPart(outgoing: Outgoing, part: Part): void {
    // What TDLib was already asked to send is deleted when it names the message.
    if (outgoing.state === "asked") part.isTakenBack = true;
    else outgoing.parts = outgoing.parts.filter((other) => other !== part);
    if (outgoing.parts.length === 0) this.waiting.delete(outgoing.sendingId);
    this.forgetRefused(outgoing);
    this.transcript.removeUnsent(part.localId);
  }

  private keepRefused(outgoing: Outgoing, refused: RefusedMessage): void {
    outgoing.refused = refused;
    this.refusals.add(refused);
  }

  private forgetRefused(outgoing: Outgoing): void {
    if (outgoing.refused) this.refusals.remove(outgoing.refused);
    outgoing.refused = undefined;
  }

  /** The chat is open: what was refused after it was closed is there, to be sent again or deleted. */
  open(): void {
    for (const refused of this.refusals.all) this.showRefused(refused);
  }

  private showRefused(refused: RefusedMessage): void {
    const { contents, topicId, stars, sendDate, reason } = refused;
    const outgoing = this.create(contents, { topicId, stars, sendDate });
    outgoing.state = "failed";
    outgoing.refused = refused;
    this.showFailed(outgoing, reason);
    this.state.notifyListeners();
  }

  /** The screen closes: texts that were refused go where the user finds them again. */
  close(): void {
    for (const outgoing of [...this.waiting.values()]) {
      if (outgoing.state !== "failed" || !outgoing.text) continue;
      this.drop(outgoing);
      this.drafts.keepAside(outgoing.text);
    }
  }

  private create(
    contents: readonly MessageContentInput[],
    envelope: Envelope,
    text?: ComposedText,
  ): Outgoing {
    lastSendingId += 1;
    const outgoing: Outgoing = {
      sendingId: lastSendingId,
      parts: contents.map((content) => ({ localId: this.nextLocalId(contents.length > 1), content })),
      envelope,
      text,
      answer: new Deferred(),
      state: "queued",
    };
    this.waiting.set(outgoing.sendingId, outgoing);
    return outgoing;
  }

  private enqueue(outgoing: Outgoing): void {
    void this.queue.run(() => {
      if (outgoing.parts.length === 0) return outgoing.answer.resolve(false);
      this.drafts.write();
      this.deliver(outgoing);
    });
  }

  private deliver(outgoing: Outgoing): void {
    const { sendingId, envelope } = outgoing;
    const contents = outgoing.parts.map(({ content }) => content);
    outgoing.state = "asked";
    this.request(contents, addressOf(envelope, sendingId, contents.length)).then(
      (answer) => {
        const sent = answer["@type"] === "message" ? [answer] : (answer.messages ?? []);
        // Updates told of the others before.
        for (const message of sent.slice(sent.length - outgoing.parts.length))
          if (message) this.receive(message);
        this.waiting.delete(sendingId);
        outgoing.answer.resolve(true);
      },
      (error) => {
        outgoing.answer.resolve(false);
        this.refuse(outgoing, error);
      },
    );
  }

  private request(
    contents: readonly MessageContentInput[],
    address: ReturnType<typeof addressOf>,
  ): Promise<Message | messages> {
    const { chatId: chat_id, address: topic } = this.state;
    return contents.length === 1
      ? this.td.query({
          "@type": "sendMessage",
          chat_id,
          ...topic,
          ...address,
          input_message_content: contents[0]!,
        })
      : this.td.query({
          "@type": "sendMessageAlbum",
          chat_id,
          ...topic,
          ...address,
          input_message_contents: contents,
        });
  }

  private refuse(outgoing: Outgoing, error: unknown): void {
    const { sendingId, text, envelope } = outgoing;
    outgoing.parts = outgoing.parts.filter(({ isTakenBack }) => !isTakenBack);
    if (outgoing.parts.length === 0) {
      this.waiting.delete(sendingId);
      return;
    }
    outgoing.state = "failed";
    const reason = error instanceof Error ? error.message : String(error);
    if (!text) {
      const { topicId, stars, sendDate } = envelope;
      const contents = outgoing.parts.map(({ content }) => content);
      this.keepRefused(outgoing, { contents, topicId, stars, sendDate, reason });
    }
    if (this.state.isDisposed) {
      this.waiting.delete(sendingId);
      if (text) this.drafts.keepAside(text);
      return;
    }
    const isFieldFree = this.state.draft.text.trim() === "" && !this.state.editTarget;
    if (text && isFieldFree) {
      this.drop(outgoing);
      this.state.replyTarget ??= envelope.replyTo;
      this.drafts.put(text);
      this.failures.add({ error, keptAs: "draft" });
      return;
    }
    this.showFailed(outgoing, reason);
    this.state.notifyListeners();
    void this.queue.run(() => this.drafts.write());
    this.failures.add({ error, keptAs: "message" });
  }

  private showFailed(outgoing: Outgoing, failureReason: string): void {
    const failed = { isSending: false, isFailed: true, failureReason };
    if (this.change(outgoing, failed)) return;
    const { parts, sendingId } = outgoing;
    const mediaAlbumId = parts.length > 1 ? BigInt(sendingId) : 0n;
    for (const part of parts) {
      const bubble = this.bubble(outgoing, refusedContent(part.content, this.files), part);
      this.transcript.addUnsent({ ...bubble, ...failed, mediaAlbumId });
    }
  }

  /** False when it isn't in the transcript. */
  private change({ parts }: Outgoing, change: Partial<ChatMessage>): boolean {
    const changed = parts.map(({ localId }) =>
      this.transcript.changeUnsent(localId, (message) => ({ ...message, ...change })),
    );
    return changed.includes(true);
  }

  private bubble(
    { parts, envelope }: Outgoing,
    content: MessageContent,
    { localId } = parts[0]!,
  ): ChatMessage {
    const message = ChatMessage.create({
      id: localId,
      chatId: this.state.chatId,
      topicId: envelope.topicId ?? this.state.topicId,
      date: Math.floor(Date.now() / 1000),
      isOutgoing: true,
      isSending: true,
      senderId: this.state.selectedMessageSender?.id ?? this.state.meUserId,
      replyToMessageId: envelope.replyTo?.id,
    });
    return TDParse.applyContent(message, content);
  }

  /**
   * After everything in the chat, before the next message from the server; TDLib never gives such an id. None
   * comes twice: a message that was taken back stays out of the transcript by its id.
   */
  private nextLocalId(isOfAlbum: boolean): number {
    const { latestMessageId, newestIdInChat } = this.transcript;
    const newest = this.state.window.newest?.id ?? 0;
    let last = Math.max(latestMessageId, newestIdInChat, newest, this.lastLocalId);
    // TDLib counts on from the last message of the server: what it names must not come between the pictures.
    const place = last % serverStep;
    if (isOfAlbum && place < albumPlace) last += albumPlace - place;
    this.lastLocalId = (Math.floor(last / 8) + 1) * 8 + 7;
    return this.lastLocalId;
  }
}

/** Telegram wants the price of all messages that a request sends. */
function addressOf({ replyTo, topicId, stars, sendDate }: Envelope, sending_id: number, count: number) {
  const scheduling_state = { "@type": "messageSchedulingStateSendAtDate", send_date: sendDate } as const;
  return {
    ...topicAddress(topicId),
    ...(replyTo && { reply_to: { "@type": "inputMessageReplyToMessage", message_id: replyTo.id } as const }),
    options: {
      "@type": "messageSendOptions",
      sending_id,
      ...(stars > 0 && { paid_message_star_count: stars * count }),
      ...(sendDate !== undefined && { scheduling_state }),
    } as const,
  };
}

/** The content as TDLib will show it, when that can be told before it answers. */
function shownContent(content: MessageContentInput): MessageContent | undefined {
  if (content["@type"] === "inputMessageText") return expectedContent("messageText", { text: content.text });
  if (content["@type"] === "inputMessageDice")
    return expectedContent("messageDice", { emoji: content.emoji });
  return undefined;
}
