import { delay } from "../../../base/timing.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { ChatRequests } from "../ChatRequests.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import type { Profiles } from "./Profiles.ts";
import { replyPreviewText } from "./replyPreviewText.ts";
import { serviceUsersText, serviceUsersToName } from "./serviceUsersText.ts";

interface Quoted {
  readonly text: string;
  readonly date?: number;
  readonly isOutgoing: boolean;
  readonly senderId?: number;
  readonly senderName?: string;
}

const unavailable: Quoted = { text: "", isOutgoing: false, senderName: "" };

/** A new page waits this long for names, so that its rows needn't be drawn twice. */
const patience = 25;

/** Fills in what a message names only by id: who wrote it, what it answers, where it came from. */
export class MessageDetails {
  /** What was answered, by the id of the answer. */
  private readonly quoted = new Map<number, Quoted>();
  private readonly askedQuotes = new Set<number>();

  constructor(
    private readonly state: ConversationState,
    private readonly requests: ChatRequests,
    private readonly profiles: Profiles,
  ) {}

  /** The message with everything that is known by now. */
  complete(message: ChatMessage): ChatMessage {
    const next = { ...message };
    this.completeSender(next);
    this.completeQuote(next);
    const origin = originOf(message);
    if (!message.forwardSenderName && origin !== undefined) {
      const profile = this.profiles.get(origin);
      if (profile?.isKnown) next.forwardSenderName = profile.name;
    }
    const text = serviceUsersText(message, (id) => this.profiles.get(id));
    if (text !== undefined) next.text = text;
    return next;
  }

  /**
   * Asks for what the messages lack, and puts it into the loaded ones when it arrives. Resolves when a page
   * is worth showing: names that come quickly are there, and its rows needn't be drawn twice.
   */
  async load(messages: readonly ChatMessage[]): Promise<void> {
    const loads = this.ask(messages);
    if (loads.length > 0) await Promise.race([Promise.all(loads), delay(patience)]);
  }

  private ask(messages: readonly ChatMessage[]): Promise<void>[] {
    const page = new Map(messages.map((message) => [message.id, message]));
    const loads: Promise<void>[] = [];
    const then = (id: number, missing: Promise<unknown>) => loads.push(missing.then(() => this.refresh(id)));
    for (const message of messages) {
      const people = this.peopleOf(message).filter((id) => !this.profiles.get(id));
      if (people.length > 0) then(message.id, Promise.all(people.map((id) => this.profiles.load(id))));
      const quote = this.loadQuote(message, page);
      if (quote) then(message.id, quote);
      // Ranks come from the server: nothing waits for them.
      if (this.showsRank(message) && !this.profiles.rank(message.senderId!)) {
        void this.profiles.loadRank(message.senderId!).then(() => this.refresh(message.id));
      }
    }
    return loads;
  }

  private refresh(id: number): void {
    if (this.state.isDisposed) return;
    if (this.state.window.change(id, (message) => this.complete(message))) this.state.notifySoon();
  }

  private peopleOf(message: ChatMessage): number[] {
    const people = [...serviceUsersToName(message)];
    if (this.showsSender(message)) people.push(message.senderId!);
    const origin = message.forwardSenderName ? undefined : originOf(message);
    if (origin !== undefined) people.push(origin);
    return people;
  }

  private showsSender(message: ChatMessage): boolean {
    return this.state.isGroup && !message.isOutgoing && !message.isService && message.senderId !== undefined;
  }

  private showsRank(message: ChatMessage): boolean {
    return this.showsSender(message) && !this.state.isChannel && message.senderId! > 0;
  }

  private completeSender(message: Writable<ChatMessage>): void {
    const profile = this.showsSender(message) ? this.profiles.get(message.senderId!) : undefined;
    if (!profile) return;
    const rank = this.showsRank(message) ? this.profiles.rank(message.senderId!) : undefined;
    message.senderName = profile.name;
    message.senderPhoto = profile.photo;
    message.senderIsPremium = profile.isPremium;
    message.senderAccentColorId = profile.accentColorId;
    message.senderEmojiStatusId = profile.emojiStatusId;
    message.senderRole = rank?.role ?? message.senderRole ?? "member";
    message.senderTitle = rank?.title ?? message.senderTitle;
  }

  private completeQuote(message: Writable<ChatMessage>): void {
    const quoted = this.quoted.get(message.id);
    if (!quoted) return;
    message.replyToText = quoted.text;
    message.replyToDate = quoted.date;
    message.replyToSenderName = this.quotedName(quoted);
  }

  private quotedName({ isOutgoing, senderId, senderName }: Quoted): string {
    if (isOutgoing) return this.state.meName;
    if (senderName !== undefined) return senderName;
    if (senderId === undefined) return this.state.isGroup ? "" : this.state.title;
    const profile = this.profiles.get(senderId);
    return profile?.isKnown ? profile.name : "";
  }

  private loadQuote(
    message: ChatMessage,
    page: ReadonlyMap<number, ChatMessage>,
  ): Promise<unknown> | undefined {
    const { id, replyToMessageId, replyToChatId } = message;
    if (replyToMessageId === undefined || this.quoted.has(id) || this.askedQuotes.has(id)) return undefined;
    // Ids of another chat mean other messages there.
    const isHere = replyToChatId === undefined || replyToChatId === this.state.chatId;
    const loaded = isHere
      ? (page.get(replyToMessageId) ?? this.state.window.get(replyToMessageId))
      : undefined;
    if (loaded) return this.keepQuote(id, loaded);
    this.askedQuotes.add(id);
    return this.requests
      .ask({ "@type": "getRepliedMessage", chat_id: this.state.chatId, message_id: id })
      .then((reply) => this.keepQuote(id, reply && TDParse.message(reply)));
  }

  private keepQuote(id: number, message: ChatMessage | undefined): Promise<unknown> | undefined {
    if (!message) {
      this.quoted.set(id, unavailable);
      return undefined;
    }
    const { date, isOutgoing, senderId } = message;
    const senderName = message.senderName || undefined;
    this.quoted.set(id, { text: replyPreviewText(message), date, isOutgoing, senderId, senderName });
    const needsName = !isOutgoing && senderName === undefined && senderId !== undefined;
    return needsName && !this.profiles.get(senderId) ? this.profiles.load(senderId) : undefined;
  }
}

type Writable<T> = { -readonly [K in keyof T]: T[K] };

function originOf(message: ChatMessage): number | undefined {
  return message.forwardFromUserId ?? message.forwardFromChatId;
}
