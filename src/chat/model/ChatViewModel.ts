import type { BroadcastView } from "../../base/Broadcast.ts";
import { DisposableStore } from "../../base/Disposable.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { dotted } from "../../l10n/dotted.ts";
import { formatNumber } from "../../l10n/formats.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import type { Account } from "../../models/Account.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import { forumTopicId } from "../../records/forumTopicId.ts";
import type { MessageButton } from "../../records/MessageButton.ts";
import type { MessageReaction } from "../../records/MessageReaction.ts";
import { TDParse } from "../../records/TDParse.ts";
import { keepOpen } from "../../tdlib/keepOpen.ts";
import { type MessageRights, messageRights } from "../../tdlib/messageRights.ts";
import type { TdAnswer } from "../../tdlib/TdObject.ts";
import { answerPoll } from "./actions/answerPoll.ts";
import { reactionName } from "./actions/ownReactions.ts";
import type { ChooseReason } from "./actions/Reports.ts";
import { reactionUsers } from "./actions/reactionUsers.ts";
import { forwardToSavedMessages, saveFavoriteSticker } from "./actions/savedThings.ts";
import type { ChatModelServices } from "./ChatModelServices.ts";
import { type ConversationParts, connectParts } from "./ConversationParts.ts";
import type { PostingIdentities } from "./header/PostingIdentities.ts";
import type { PostedKind } from "./header/PostingRights.ts";
import { inTime } from "./history/inTime.ts";
import type { ReadSoFar } from "./history/ReadMarker.ts";
import { openConversation } from "./openConversation.ts";
import type { MediaSendResult } from "./records/MediaSendResult.ts";
import type { MessageReactionUser } from "./records/MessageReactionUser.ts";
import type { OutgoingSticker } from "./records/OutgoingSticker.ts";
import type { SendFailure } from "./records/SendFailure.ts";
import type { ComposedText, TextEntityInput } from "./records/TextEntityInput.ts";
import { contents } from "./sending/contents.ts";
import type { SendOptions } from "./sending/OutboxBubbles.ts";
import { ReadableConversation } from "./state/ConversationState.ts";
import type { FormContents } from "./writing/FormContents.ts";
import { moveWords } from "./writing/moveWords.ts";
import { type UnfinishedForm, unfinishedForm } from "./writing/UnfinishedForm.ts";
import { type EditBasis, Writing } from "./writing/Writing.ts";

export interface ChatViewModelOptions {
  readonly chatId: number;
  /** Only this topic of a forum: its messages, draft, read marks, mute. Without it the whole chat. */
  readonly topicId?: number;
  /** The message to open the chat at; without one it opens by what was read. */
  readonly initialMessageId?: number;
  /** Open at the newest message, not around the last read one. */
  readonly openAtLatest?: boolean;
  /** A message that the caller already knows, shown until history arrives. */
  readonly seedMessage?: ChatMessage;
  readonly title?: string;
  readonly isFeed?: boolean;
  /** What the link that led to this bot tells it. */
  readonly startParameter?: string;
  readonly account: Account;
  readonly services: ChatModelServices;
}

/**
 * The model behind one open conversation. Its state (title, messages, rights, draft...) is listed and
 * explained in `state/ConversationState.ts`; views read it with `useSelector`.
 *
 * Records are immutable: a row reads `message(id)` and redraws when that is another object. `messages`
 * is a new list object only when other messages are in it.
 *
 * An operation that gives a promise fails when Telegram refuses; what it had changed on screen is undone
 * by then. Sending never fails that way: what was refused is kept and told through `sendFailures`.
 */
export class ChatViewModel extends ReadableConversation {
  readonly initialMessageId: number | undefined;
  readonly openAtLatest: boolean;
  /** What the bot is to hear once the user starts it. */
  startParameter: string | undefined;
  private readonly parts: ConversationParts;
  /** What the caller calls the chat or topic, until it tells its own name. */
  private readonly givenTitle: string;
  /** What holds the chat open; there from `onAppear` to `onDisappear`. */
  private opened: DisposableStore | undefined;
  private occupants = 0;

  constructor(options: ChatViewModelOptions) {
    const { account, chatId, topicId, isFeed } = options;
    // Posts are written on sheets: a feed doesn't go on with what waits in the field of its chat.
    const writing = isFeed ? new Writing(account, chatId, topicId) : Writing.of(account, chatId, topicId);
    super(chatId, writing, topicId, isFeed);
    this.initialMessageId = options.initialMessageId;
    this.givenTitle = options.title ?? "";
    this.openAtLatest = options.openAtLatest ?? false;
    this.startParameter = options.startParameter;
    this.parts = connectParts(this, options.account, options.services);
    this.parts.transcript.seed(this.topicId === undefined ? this.givenTitle : "", options.seedMessage);
  }

  get account(): Account {
    return this.parts.account;
  }

  // Opening and closing

  /** Opens the chat and begins to load it. Not called while the app lock shows its decoy. */
  onAppear(): void {
    if (this.opened) return;
    const { td, updates, hidden, pinned, details, account, identities } = this.parts;
    this.post.open();
    this.opened = new DisposableStore();
    this.opened.add(keepOpen(td, this.chatId));
    this.opened.addCallback(identities.open());
    this.opened.add(td.updates.listen((update) => updates.handle(update)));
    this.opened.add(
      account.unwanted.addListener(() => {
        hidden.apply();
        pinned.apply();
        details.renewAllQuotes();
      }),
    );
    void openConversation(this, this.parts, this.initialMessageId, this.openAtLatest);
  }

  /** Saves the draft and closes the chat; `dispose` follows. */
  onDisappear(): void {
    this.parts.reading.close();
    this.post.save();
    this.opened?.dispose();
    this.opened = undefined;
  }

  /** Something that the user is about to send here is open elsewhere, until the returned function is called. */
  occupy(): () => void {
    this.occupants += 1;
    return () => {
      this.occupants -= 1;
    };
  }

  get isOccupied(): boolean {
    return this.occupants > 0;
  }

  /** What the user writes for this chat, or for a message in it, elsewhere than in its input field. */
  unfinished<K extends keyof FormContents>(kind: K, messageId?: number): UnfinishedForm<FormContents[K]> {
    const { chatId, topicId } = this;
    return unfinishedForm(this.parts.td, kind, { chatId, topicId, messageId });
  }

  // History

  /** A loaded message, hidden or not, also by an id that it had until it was sent. Constant time. */
  message(id: number): ChatMessage | undefined {
    return this.window.get(id);
  }

  /** False also when nobody knows: the message may only be out of reach. */
  wasDeleted(id: number): boolean {
    return this.parts.transcript.wasRemoved(id);
  }

  /**
   * A key for the row of a message that stays the same while it is being sent, although its id changes
   * twice on the way.
   */
  rowKey(messageId: number): number {
    return this.window.rowKey(messageId);
  }

  /** The user reads on here, although the chat still waits for the messages that it was opened for. */
  stay(): void {
    this.parts.history.stay();
  }

  /** Replaces the window by the newest messages, once they are there. False when the user went elsewhere. */
  loadLatestHistory(): Promise<boolean> {
    return this.parts.history.loadLatest();
  }

  get canLoadOlder(): boolean {
    return this.parts.history.canLoadOlder;
  }

  /** Loads the next older page. False when nothing came. */
  loadOlder(): Promise<boolean> {
    return this.parts.history.loadOlder();
  }

  get canLoadNewer(): boolean {
    return this.parts.history.canLoadNewer;
  }

  /** Appends the next newer page to a window that doesn't reach the newest message. */
  loadNewer(): Promise<boolean> {
    return this.parts.history.loadNewer();
  }

  /** Asks again at an end where the next messages were refused, unless Telegram wants the user to wait. */
  retry(end: "olderEnd" | "newerEnd"): Promise<boolean> {
    return this.parts.history.retry(end);
  }

  /**
   * Replaces the window by the messages around one. True when that one is visible then; when nothing
   * could be loaded the window stays.
   */
  loadAroundMessage(messageId: number, options?: { scrollToTarget: boolean }): Promise<boolean> {
    return this.parts.history.loadAround(messageId, options);
  }

  /** The topic that a message of this chat stands in, when that isn't the open one. */
  async otherTopicOf(message_id: number): Promise<number | undefined> {
    const { chatId: chat_id, topicId } = this;
    if (topicId === undefined || this.message(message_id)) return undefined;
    const message = await inTime(this.parts.td.ask({ "@type": "getMessage", chat_id, message_id }));
    const other = forumTopicId(message?.topic_id);
    return other === topicId ? undefined : other;
  }

  /** The message that the transcript must scroll to, once. */
  consumePendingScrollToId(): number | undefined {
    return this.parts.history.consumePendingScrollToId();
  }

  /** Only supergroups let administrators delete all that somebody wrote. */
  get canDeleteAllFromSender(): boolean {
    const group = this.parts.account.people.group(this.chatId);
    return this.canDeleteMessages && !this.isChannel && group?.["@type"] === "supergroup";
  }

  /** Some messages were never on screen, as far as is known. */
  get hasUnseen(): boolean {
    const { unreadCount, isMarkedAsUnread, lastReadInboxMessageId, window } = this;
    return unreadCount > 0 || isMarkedAsUnread || window.newestSentId > lastReadInboxMessageId;
  }

  get readSoFar(): ReadSoFar {
    return this.parts.reading.readSoFar;
  }

  /** The user saw these messages. What lies before them is read once all of it was seen. */
  see(messageIds: readonly number[]): void {
    this.parts.reading.see(messageIds);
  }

  /** Marks the chat read to its newest message, whatever the user saw of it. */
  markLoadedMessagesRead(): Promise<void> {
    return this.parts.reading.markLoadedRead();
  }

  // Header

  get headerTitle(): string {
    if (this.topicId !== undefined) return this.topic?.name ?? this.givenTitle;
    return this.isGroup && this.memberCount > 0
      ? `${this.title} (${formatNumber(this.memberCount)})`
      : this.title;
  }

  get subtitle(): string {
    const status = this.isOnline ? AppStrings.t("chatOnline") : this.statusText;
    const { text: action } = this.parts.actions;
    if (this.topicId !== undefined) return action || this.title;
    return dotted(this.isGroup ? "" : status, action);
  }

  /** Somebody types, records or uploads. */
  get hasActiveChatAction(): boolean {
    return !this.parts.actions.isEmpty;
  }

  get hasNextPinnedMessage(): boolean {
    return this.parts.pinned.hasNext;
  }

  /** Shows the next older pinned message in the bar; undefined at the last one. */
  nextPinnedMessage(): ChatMessage | undefined {
    return this.parts.pinned.step(1);
  }

  previousPinnedMessage(): ChatMessage | undefined {
    return this.parts.pinned.step(-1);
  }

  dismissPinned(): void {
    this.parts.pinned.dismiss();
  }

  // Composer

  /** What the user wrote here and nobody has goes on in the chat to which this conversation led. */
  moveWriting(chatId: number): void {
    moveWords(this.account, this, { chatId });
  }

  /** The post that the user is writing here: in a feed, what the field of its chat has. */
  get post(): Writing {
    return Writing.of(this.parts.account, this.chatId, this.topicId);
  }

  get draftText(): string {
    return this.writing.text.text;
  }

  /** Gives the input field this text. */
  setDraft(text: string, entities: readonly TextEntityInput[]): void {
    this.writing.text = { text, entities };
  }

  /** Throws away what was to be the next message. */
  discardDraft(): void {
    // Nothing of a secret chat stays on the disk to tell Telegram later what was thrown away.
    if (this.isSecret) this.writing.forget();
    else this.writing.clear();
  }

  setReply(message: ChatMessage | undefined): void {
    this.parts.modes.setReply(message);
  }

  /** Begins to edit a message, or ends that: then the field has the next message again. */
  setEdit(message: ChatMessage | undefined): void {
    this.parts.modes.setEdit(message);
  }

  /** Puts a mention of the message's sender into the draft. */
  insertMention(message: ChatMessage): void {
    this.parts.modes.mention(message);
  }

  /** How many characters the input field's text may have. */
  get maxLength(): number {
    const { editing } = this;
    return editing && ChatMessage.supportsCaptionEdit(editing) ? this.maxCaptionLength : this.maxTextLength;
  }

  get inputPlaceholder(): string {
    // The header names an open topic, and an edited message stays where it is.
    const topic = this.topicId === undefined && !this.editing ? this.nextTopicName : undefined;
    if (this.messageAutoDeleteSeconds < 1)
      return topic
        ? AppStrings.t("chatMessageInTopicPlaceholder", { value1: topic })
        : AppStrings.t("chatMessageInputPlaceholder");
    const time = TDParse.formatDuration(this.messageAutoDeleteSeconds);
    return dotted(topic, AppStrings.t("chatAutoDeleteCountdown", { value1: time }));
  }

  /** As whom the user may post here. */
  get identities(): PostingIdentities {
    return this.parts.identities;
  }

  /** Whether the chat takes such messages from the user. */
  allows(kind: PostedKind): boolean {
    return this.parts.rights.allow(kind);
  }

  /**
   * Why nothing may be sent that answers the message, or what the input field answers; undefined where something may. In
   * slow mode it may, though not yet.
   */
  hurdle(answered?: ChatMessage): TextKey | undefined {
    return this.parts.rights.hurdle(answered);
  }

  /** The user has to wait between two messages. */
  get isSlow(): boolean {
    return this.parts.rights.isSlow;
  }

  /** When they may send the next one, in seconds by Telegram's clock; 0 for at any time. */
  get slowModeEnd(): number {
    return this.parts.rights.slowModeEnd;
  }

  sendTyping(): void {
    this.parts.sender.typing();
  }

  // Sending

  /** The user pays so much for each message, and no more: by the time they have said so, it may cost another price. */
  agreeToPrice(stars: number): void {
    this.parts.outbox.agreedStars = stars;
  }

  /** An edit isn't sent anew. */
  get canSchedule(): boolean {
    return !this.writing.edited && this.takesLater;
  }

  /** Telegram would send a message later here. */
  get takesLater(): boolean {
    return this.parts.outbox.takesLater;
  }

  /** The user has said something here since the conversation was opened. */
  get hasSent(): boolean {
    return this.parts.outbox.hasSent;
  }

  /** Whether a message on its way was sent from this conversation, and not from another place in the program. */
  isSentHere(messageId: number): boolean {
    return this.parts.outbox.isSentHere(messageId);
  }

  /** What Telegram refused at once, after it was kept. Later refusals leave a failed message. */
  get sendFailures(): BroadcastView<SendFailure> {
    return this.parts.outbox.failures;
  }

  /**
   * Sends a text, or a dice when it is only one of the dice emoji. Clears the draft. Resolves with whether
   * TDLib took it; what was refused is kept. With a date, Telegram sends it then.
   */
  sendFormatted(text: string, entities: readonly TextEntityInput[], date?: Date): Promise<boolean> {
    return this.parts.sender.formatted({ text, entities }, date);
  }

  /** Sends a text that was written elsewhere than in the input field, which stays as it is. */
  sendText(text: ComposedText, options?: SendOptions): Promise<boolean> {
    return this.parts.outbox.sendText(text, options);
  }

  /** With the message in which it was tapped, if any. */
  sendCommand(text: string, source?: ChatMessage): void {
    this.parts.sender.command(text, source);
  }

  sendBotStart(): void {
    const { startParameter } = this;
    this.startParameter = undefined;
    if (startParameter) this.parts.sender.command(`/start ${startParameter}`);
    else this.parts.sender.botStart();
  }

  /** With the message that brought the keyboard. */
  sendKeyboardButtonText(text: string, setter?: ChatMessage): void {
    this.parts.sender.keyboardButton(text, setter);
  }

  sendSticker(sticker: OutgoingSticker): void {
    this.parts.outbox.send(contents.sticker(sticker));
  }

  /** `duration` in seconds; `waveform` as `packWaveform` makes it. */
  sendVoice(path: string, duration: number, waveform?: string): void {
    this.parts.outbox.send(contents.voice(path, duration, waveform));
  }

  /** The same for what the user has just spoken. */
  sendRecording(bytes: Uint8Array, duration: number, waveform: string): void {
    this.parts.outbox.sendRecording(bytes, duration, waveform);
  }

  sendAudio(path: string): void {
    this.parts.outbox.send(contents.audio(path));
  }

  /** Sends the music of a message of another chat; fails when neither a copy nor a forward works. */
  sendAudioFromMessage(sourceChatId: number, message: ChatMessage): Promise<void> {
    return this.parts.sender.audioOf(sourceChatId, message);
  }

  /** Fails when TDLib refuses it: whoever wrote it takes it back then, or says no, and it stays as a failed message. */
  sendPoll(question: string, options: readonly string[], takeBack?: () => boolean): Promise<void> {
    return this.parts.sender.poll(question, options, takeBack);
  }

  /** Fails like `sendPoll`. */
  sendChecklist(title: string, tasks: readonly string[], takeBack?: () => boolean): Promise<void> {
    return this.parts.sender.checklist(title, tasks, takeBack);
  }

  sendLocation(latitude: number, longitude: number): void {
    this.parts.outbox.send(contents.location(latitude, longitude));
  }

  /** Resolves when everything was handed to TDLib. */
  sendMediaBundle(result: MediaSendResult, options?: SendOptions): Promise<void> {
    return this.parts.outbox.sendMedia(result, options);
  }

  /** The ids of what goes out when a failed message is sent again: its whole album. */
  sentAgainWith(messageId: number): readonly number[] {
    return this.parts.sender.together(messageId);
  }

  /** Sends a failed message again, with its whole album. */
  retryMessage(messageId: number): Promise<void> {
    return this.parts.sender.retry(messageId);
  }

  /** The user wanted a failed message to go out later, and Telegram takes none for later here any more. */
  mustGoNow(messageId: number): boolean {
    return this.parts.outbox.mustGoNow(messageId);
  }

  /** Whether `retryMessage` lets Telegram send a failed message later, as the user wanted it. */
  isForLater(messageId: number): boolean {
    return this.parts.outbox.isForLater(messageId);
  }

  /** Lets Telegram send a message later whose time was missed. False when it can't. */
  scheduleAgain(messageId: number, date: Date): Promise<boolean> {
    return this.parts.outbox.scheduleLocal(messageId, date);
  }

  /** Takes back a message that is still being sent, or one that failed. */
  cancelSendingMessage(messageId: number): Promise<void> {
    return this.parts.removal.delete([messageId]);
  }

  /** Answers a poll; no options take the answer back. */
  vote(messageId: number, optionIds: readonly number[]): Promise<void> {
    return answerPoll(this.parts.td, this.chatId, messageId, optionIds);
  }

  /** The bot's answer to a button; fails with TDLib's error. */
  answerCallbackButton(
    messageId: number,
    button: MessageButton,
  ): Promise<TdAnswer<"getCallbackQueryAnswer">> {
    return this.parts.td.query({
      "@type": "getCallbackQueryAnswer",
      chat_id: this.chatId,
      message_id: messageId,
      payload: { "@type": "callbackQueryPayloadData", data: button.data ?? "" },
    });
  }

  // Messages

  /** Changes a text or a caption. When Telegram refuses, the old text is back. */
  editMessageText(
    messageId: number,
    text: string,
    entities: readonly TextEntityInput[],
    /** Of an edit that isn't in the input field. */
    basis?: EditBasis,
  ): Promise<void> {
    return this.parts.editing.edit(messageId, { text, entities }, basis);
  }

  /** What the user has made of the message so far, for a sheet on which it is edited. */
  unfinishedEdit(message: ChatMessage) {
    return this.parts.editing.unfinishedOf(message);
  }

  /** An emoji, or the number of a custom one. */
  addReaction(messageId: number, reaction: string | bigint): Promise<void> {
    return this.parts.marks.react(messageId, String(reaction), true);
  }

  toggleReaction(message: ChatMessage, reaction: MessageReaction): Promise<void> {
    return this.parts.marks.react(message.id, reactionName(reaction), !reaction.isChosen);
  }

  /** The first hundred who gave the reaction. */
  reactionUsers(message: ChatMessage, reaction: MessageReaction): Promise<readonly MessageReactionUser[]> {
    const { td, account } = this.parts;
    return reactionUsers(td, account.people, { chat_id: this.chatId, message_id: message.id }, reaction);
  }

  /** What the user may do with each of the messages. */
  rightsOn(messageIds: readonly number[]): Promise<readonly (MessageRights | undefined)[]> {
    return messageRights(this.parts.td, this.chatId, messageIds);
  }

  /** Deletes for everybody, or only for the user. When Telegram refuses, the messages are back. */
  deleteMessages(messageIds: readonly number[], { revoke = true } = {}): Promise<void> {
    return this.parts.removal.delete(messageIds, revoke);
  }

  deleteMessage(messageId: number): Promise<void> {
    return this.deleteMessages([messageId]);
  }

  /** Deletes everything that the message's sender wrote here. */
  deleteMessagesFromSender(message: ChatMessage): Promise<void> {
    return this.parts.removal.deleteFromSender(message);
  }

  isPinned(message: ChatMessage): boolean {
    return this.parts.pinned.isPinned(message);
  }

  pinTodo(message: ChatMessage): Promise<void> {
    return this.parts.pinned.pin(message);
  }

  unpinTodo(message: ChatMessage): Promise<void> {
    return this.parts.pinned.unpin(message);
  }

  toggleChecklistTask(message: ChatMessage, taskId: number, done: boolean): Promise<void> {
    return this.parts.marks.tick(message.id, taskId, done);
  }

  saveFavoriteSticker(fileId: number): Promise<void> {
    return saveFavoriteSticker(this.parts.td, fileId);
  }

  /** Forwards to Saved Messages; resolves with how many there were to forward. */
  saveToFavoritesMany(messageIds: readonly number[]): Promise<number> {
    return forwardToSavedMessages(this.parts.account, this.chatId, messageIds);
  }

  /** Says the same again: sends the photo or text once more. */
  repeatMessage(message: ChatMessage): void {
    this.parts.sender.repeat(message);
  }

  translateMessage(messageId: number, languageCode: string): Promise<void> {
    return this.parts.translations.byTelegram(messageId, languageCode);
  }

  translateMessageExternally(
    messageId: number,
    languageCode: string,
    translate: (text: string) => Promise<string>,
    { showLoading = true }: { showLoading?: boolean } = {},
  ): Promise<void> {
    return this.parts.translations.byOthers(messageId, languageCode, translate, showLoading);
  }

  blockSender(message: ChatMessage): Promise<void> {
    return this.parts.reports.block(message);
  }

  blockAndReportSender(message: ChatMessage): Promise<void> {
    return this.parts.reports.blockAndReport(message);
  }

  /**
   * Telegram may want a reason: `choose` asks the user, else its first one is taken, and none beyond that. False when
   * the user chose none.
   */
  reportMessage(message: ChatMessage, choose?: ChooseReason): Promise<boolean> {
    return this.parts.reports.report(message, choose);
  }

  // The chat

  joinChat(): Promise<void> {
    return this.parts.membership.join();
  }

  leaveChat(): Promise<void> {
    return this.parts.membership.leave();
  }

  toggleMute(): Promise<void> {
    return this.parts.membership.toggleMute();
  }
}
