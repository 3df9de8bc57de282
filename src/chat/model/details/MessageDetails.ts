import { delay } from "../../../base/timing.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { originName } from "../../../people/originName.ts";
import type { People } from "../../../people/People.ts";
import type { UnwantedMessages } from "../../../people/UnwantedMessages.ts";
import { writerOf } from "../../../people/writerOf.ts";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import type { MessageQuote } from "../../../records/MessageQuote.ts";
import { previewText } from "../../../records/previewText.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import { untilAnswered } from "../../../tdlib/untilAnswered.ts";
import { withMarks } from "../actions/MessageMarks.ts";
import type { TextEdits } from "../outbox/edits/TextEdits.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { editedParts } from "./editedParts.ts";
import { MemberRanks } from "./MemberRanks.ts";
import { serviceUsersText } from "./serviceUsersText.ts";

/** What was answered. */
type Quoted = ChatMessage | "deleted";

/** A new page waits this long for what it answers, so that its rows needn't be drawn twice. */
const patience = 25;

/** Fills in what a message names only by id: who wrote it, what it answers, where it came from. */
export class MessageDetails {
  /** What was answered, by the id of the answer. */
  private readonly quoted = new Map<number, Quoted>();
  private readonly askedQuotes = new Set<number>();
  /** The answers that quote a message of this chat, by its id. */
  private readonly answers = new Map<number, Set<number>>();
  private readonly ranks: MemberRanks;

  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly people: People,
    private readonly unwanted: UnwantedMessages,
    private readonly edits: Pick<TextEdits, "textFor">,
  ) {
    this.ranks = new MemberRanks(state, td);
    const renames = people.changes.listen(({ id, what }) => what === "look" && this.renew(id));
    state.resources.add(renames);
  }

  /** The message with everything that is known by now. */
  complete(message: ChatMessage): ChatMessage {
    const edit = this.edits.textFor(message.id);
    const next = {
      ...withMarks(message, this.td, this.state.chatId),
      ...(edit && editedParts(message, edit)),
    };
    this.completeSender(next);
    this.completeQuote(next);
    next.forwardSenderName = originName(message, this.people);
    const text = serviceUsersText(message, (id) => this.people.party(id)?.name);
    if (text !== undefined) next.text = text;
    return next;
  }

  /**
   * Asks for what the messages lack, and puts it into the loaded ones when it arrives. Resolves when a page
   * is worth showing: what comes quickly is there, and its rows needn't be drawn twice.
   */
  async load(messages: readonly ChatMessage[]): Promise<void> {
    const loads = this.ask(messages);
    if (loads.length > 0) await Promise.race([Promise.all(loads), delay(patience)]);
  }

  /** What a message says now, or that it is gone, shows in its answers too. */
  renewQuotes(messageId: number, isDeleted = false): void {
    const { window } = this.state;
    const answered = window.get(messageId);
    for (const id of this.answers.get(messageId) ?? []) {
      if (isDeleted) this.quoted.set(id, "deleted");
      else if (answered) this.quoted.set(id, answered);
      else {
        this.quoted.delete(id);
        this.askedQuotes.delete(id);
        const answer = window.get(id);
        if (answer) void this.load([answer]);
      }
      this.refresh(id);
    }
  }

  /** Other messages are unwanted now. */
  renewAllQuotes(): void {
    for (const message of this.state.window.all) if (ChatMessage.isReply(message)) this.refresh(message.id);
  }

  private ask(messages: readonly ChatMessage[]): Promise<void>[] {
    const page = new Map(messages.map((message) => [message.id, message]));
    const loads: Promise<void>[] = [];
    for (const message of messages) {
      const quote = this.loadQuote(message, page);
      if (quote) loads.push(quote.then(() => this.refresh(message.id)));
      if (!this.showsRank(message) || this.ranks.isAnswered(message.senderId!)) continue;
      // What was told when the chat was open last needn't be waited for.
      const isKnown = this.ranks.isKnown(message.senderId!);
      const rank = this.ranks.load(message.senderId!).then(() => this.refresh(message.id));
      if (!isKnown) loads.push(rank);
    }
    return loads;
  }

  /** Somebody has another name or picture now. */
  private renew(id: number): void {
    for (const message of this.state.window.all) {
      const isConcerned =
        message.senderId === id ||
        ChatMessage.originId(message) === id ||
        this.writerAnsweredBy(message) === id ||
        message.replyToQuote?.senderId === id ||
        message.serviceUserIds.includes(id);
      if (isConcerned) this.refresh(message.id);
    }
  }

  private refresh(id: number): void {
    if (this.state.isDisposed) return;
    if (this.state.window.change(id, (message) => this.complete(message))) this.state.notifySoon();
  }

  private showsSender(message: ChatMessage): boolean {
    const { isOutgoing, isService, senderId } = message;
    // In a group the user may write as a channel of theirs, or as the group itself.
    return this.state.isGroup && !isService && senderId !== undefined && (!isOutgoing || senderId < 0);
  }

  private showsRank(message: ChatMessage): boolean {
    return this.showsSender(message) && !this.state.isChannel && message.senderId! > 0;
  }

  private completeSender(message: Writable<ChatMessage>): void {
    if (this.state.isSavedMessages && !message.isOutgoing) {
      const { id = 0, name } = writerOf(message, this.people.myId);
      const writer = this.people.party(id);
      message.senderName = writer?.name ?? name;
      message.senderPhoto = writer?.photo;
    }
    if (!this.showsSender(message)) return;
    const { senderId } = message;
    const party = this.people.party(senderId!);
    const rank = this.showsRank(message) ? this.ranks.get(senderId!) : undefined;
    message.senderName = this.people.nameOf(senderId!);
    message.senderPhoto = party?.photo;
    message.senderIsPremium = party?.isPremium ?? false;
    message.senderAccentColorId = party?.accentColorId ?? -1;
    message.senderEmojiStatusId = party?.emojiStatusId ?? 0n;
    message.senderRole = rank?.role ?? message.senderRole ?? "member";
    message.senderTitle = rank?.title ?? message.senderTitle;
  }

  private completeQuote(message: Writable<ChatMessage>): void {
    const quoted = this.quoted.get(message.id);
    const { replyToQuote: told } = message;
    if (!quoted && !told) return;
    const isDeleted = quoted === "deleted";
    const answered = isDeleted ? undefined : quoted;
    const unknown = isDeleted ? "" : undefined;
    // Of a message in another chat the answer itself tells all that is known.
    const judged = answered ?? (told && { ...told, isOutgoing: told.senderId === this.people.myId });
    message.replyToText = told?.text || (answered ? previewText(answered) : unknown);
    if (judged && this.unwanted.has(judged)) message.replyToText = AppStrings.t("chatListBlockedPlaceholder");
    message.replyToDate = told?.date ?? answered?.date;
    message.replyToIsDeleted = (isDeleted && !told) || undefined;
    message.replyToSenderName = this.toldName(told) || (answered ? this.quotedName(answered) : unknown);
  }

  private writerAnsweredBy({ id }: ChatMessage): number | undefined {
    const quoted = this.quoted.get(id);
    return quoted && quoted !== "deleted" ? writerOf(quoted, this.people.myId).id : undefined;
  }

  private toldName({ senderId, senderName }: Partial<MessageQuote> = {}): string | undefined {
    return senderName ?? (senderId === undefined ? undefined : this.people.party(senderId)?.name);
  }

  private quotedName(answered: ChatMessage): string {
    const { id, name } = writerOf(answered, this.people.myId);
    if (answered.isOutgoing && (id ?? 0) >= 0) return this.state.meName;
    if (id !== undefined) return this.people.party(id)?.name ?? "";
    return name ?? (this.state.isGroup ? "" : this.state.title);
  }

  private loadQuote(message: ChatMessage, page: ReadonlyMap<number, ChatMessage>): Promise<void> | undefined {
    const { id, replyToMessageId, replyToChatId, replyToQuote } = message;
    if (replyToQuote?.text && replyToQuote.date !== undefined) return undefined;
    if (replyToMessageId === undefined || this.quoted.has(id) || this.askedQuotes.has(id)) return undefined;
    // Ids of another chat mean other messages there.
    const isHere = replyToChatId === undefined || replyToChatId === this.state.chatId;
    if (isHere) this.answers.set(replyToMessageId, (this.answers.get(replyToMessageId) ?? new Set()).add(id));
    const loaded = isHere
      ? (page.get(replyToMessageId) ?? this.state.window.get(replyToMessageId))
      : undefined;
    if (loaded) {
      this.quoted.set(id, loaded);
      return undefined;
    }
    this.askedQuotes.add(id);
    const { chatId: chat_id } = this.state;
    const ask = () => this.td.query({ "@type": "getRepliedMessage", chat_id, message_id: id });
    return untilAnswered(ask, () => !this.state.isDisposed).then(
      (reply) => {
        const parsed = TDParse.message(reply);
        if (parsed) this.quoted.set(id, parsed);
      },
      (error) => {
        if (error instanceof TdError && error.code === 404) this.quoted.set(id, "deleted");
        // Whoever sees the answer next asks again.
        else this.askedQuotes.delete(id);
      },
    );
  }
}

type Writable<T> = { -readonly [K in keyof T]: T[K] };
