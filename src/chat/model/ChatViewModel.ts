import type { BroadcastView } from "../../base/Broadcast.ts";
import type { TdClient } from "../../tdlib/TdClient.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
import type { ChatMessage } from "../../tdlib/records/ChatMessage.ts";
import type { MessageButton } from "../../tdlib/records/MessageButton.ts";
import type { MessageReaction } from "../../tdlib/records/MessageReaction.ts";
import type { ForwardOptions } from "./actions/forwardMessages.ts";
import type { ChatModelServices } from "./ChatModelServices.ts";
import type { MediaSendResult } from "./records/MediaSendResult.ts";
import type { MessageReactionUser } from "./records/MessageReactionUser.ts";
import type { MessageSenderOption } from "./records/MessageSenderOption.ts";
import type { OutgoingSticker } from "./records/OutgoingSticker.ts";
import type { SendFailure } from "./records/SendFailure.ts";
import type { TextEntityInput } from "./records/TextEntityInput.ts";
import { ReadableConversation } from "./state/ConversationState.ts";

export interface ChatViewModelOptions {
  readonly chatId: number;
  /** The message to open the chat at; without one it opens by what was read. */
  readonly initialMessageId?: number;
  /** Open at the newest message, not around the last read one. */
  readonly openAtLatest?: boolean;
  /** A message that the caller already knows, shown until history arrives. */
  readonly seedMessage?: ChatMessage;
  readonly title?: string;
  readonly client?: TdClient;
  readonly services?: ChatModelServices;
}

const unbuilt = (): never => {
  throw new Error("Under construction");
};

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

  constructor({ chatId, initialMessageId, openAtLatest = false }: ChatViewModelOptions) {
    super(chatId);
    this.initialMessageId = initialMessageId;
    this.openAtLatest = openAtLatest;
  }

  // Opening and closing

  /** Opens the chat and begins to load it. Not called while the app lock shows its decoy. */
  onAppear(): void {
    unbuilt();
  }

  /** Saves the draft and closes the chat; `dispose` follows. */
  onDisappear(): void {
    unbuilt();
  }

  // History

  /** A loaded message, hidden or not. Constant time. */
  message(_id: number): ChatMessage | undefined {
    return unbuilt();
  }

  /**
   * A key for the row of a message that stays the same while it is being sent, although its id changes
   * twice on the way.
   */
  rowKey(_messageId: number): number {
    return unbuilt();
  }

  /** Replaces the window by the newest messages, once they are there. False when that failed. */
  loadLatestHistory(): Promise<boolean> {
    return unbuilt();
  }

  get canLoadOlder(): boolean {
    return unbuilt();
  }

  /** Loads the next older page. False when nothing came. */
  loadOlder(): Promise<boolean> {
    return unbuilt();
  }

  /** The same from the local database alone. */
  loadOlderLocal(): Promise<boolean> {
    return unbuilt();
  }

  get canLoadNewer(): boolean {
    return unbuilt();
  }

  /** Appends the next newer page to a window that doesn't reach the newest message. */
  loadNewer(): Promise<boolean> {
    return unbuilt();
  }

  /**
   * Replaces the window by the messages around one. True when that one is visible then; when nothing
   * could be loaded the window stays.
   */
  loadAroundMessage(
    _messageId: number,
    _options: { onlyLocal?: boolean; scrollToTarget?: boolean } = {},
  ): Promise<boolean> {
    return unbuilt();
  }

  /** The message that the transcript must scroll to, once. */
  consumePendingScrollToId(): number | undefined {
    return unbuilt();
  }

  /** The message that was the first visible one before an older page arrived, once. */
  consumeRestoreTop(): number | undefined {
    return unbuilt();
  }

  /** The newest messages are in view: marks the chat read. */
  markLoadedMessagesRead(): Promise<void> {
    return unbuilt();
  }

  // Header

  get headerTitle(): string {
    return unbuilt();
  }

  get subtitle(): string {
    return unbuilt();
  }

  /** Somebody types, records or uploads. */
  get hasActiveChatAction(): boolean {
    return unbuilt();
  }

  loadForumTopics(): Promise<void> {
    return unbuilt();
  }

  get hasNextPinnedMessage(): boolean {
    return unbuilt();
  }

  /** Shows the next older pinned message in the bar; undefined at the last one. */
  nextPinnedMessage(): ChatMessage | undefined {
    return unbuilt();
  }

  previousPinnedMessage(): ChatMessage | undefined {
    return unbuilt();
  }

  dismissPinned(): void {
    unbuilt();
  }

  // Composer

  /** The message that the next one replies to. */
  get replyTo(): ChatMessage | undefined {
    return unbuilt();
  }

  /** The message being edited. */
  get editing(): ChatMessage | undefined {
    return unbuilt();
  }

  /** The text of `draft`. */
  get draftText(): string {
    return this.draft.text;
  }

  /**
   * The input field changed. `text` is what the field holds; when it uses stand-ins for custom emoji,
   * `formattedText` is the text that the entities belong to.
   */
  setDraft(_text: string, _entities: readonly TextEntityInput[], _formattedText?: string): void {
    unbuilt();
  }

  setReply(_message: ChatMessage | undefined): void {
    unbuilt();
  }

  /** Enters edit mode, which loads the message into `draft`, or leaves it, which brings back the draft. */
  setEdit(_message: ChatMessage | undefined): void {
    unbuilt();
  }

  /** Puts a mention of the message's sender into the draft. */
  insertMention(_message: ChatMessage): void {
    unbuilt();
  }

  get inputPlaceholder(): string {
    return unbuilt();
  }

  get canChooseMessageSender(): boolean {
    return unbuilt();
  }

  /** False when Telegram refused and the old identity is back. */
  selectMessageSender(_option: MessageSenderOption): Promise<boolean> {
    return unbuilt();
  }

  sendTyping(): void {
    unbuilt();
  }

  // Sending

  /** What Telegram refused at once, after it was kept. Later refusals leave a failed message. */
  get sendFailures(): BroadcastView<SendFailure> {
    return unbuilt();
  }

  /** Sends a text, or a dice when it is only one of the dice emoji. Clears the draft. */
  sendFormatted(_text: string, _entities: readonly TextEntityInput[]): void {
    unbuilt();
  }

  sendCommand(_text: string): void {
    unbuilt();
  }

  sendBotStart(): void {
    unbuilt();
  }

  sendKeyboardButtonText(_text: string): void {
    unbuilt();
  }

  sendSticker(_sticker: OutgoingSticker): void {
    unbuilt();
  }

  /** `duration` in seconds. */
  sendVoice(_path: string, _duration: number): void {
    unbuilt();
  }

  sendAudio(_path: string): void {
    unbuilt();
  }

  /** Sends the music of a message of another chat; fails when neither a copy nor a forward works. */
  sendAudioFromMessage(_sourceChatId: number, _message: ChatMessage): Promise<void> {
    return unbuilt();
  }

  sendPoll(_question: string, _options: readonly string[]): void {
    unbuilt();
  }

  sendChecklist(_title: string, _tasks: readonly string[]): void {
    unbuilt();
  }

  sendLocation(_latitude: number, _longitude: number): void {
    unbuilt();
  }

  /** Resolves when everything was handed to TDLib. */
  sendMediaBundle(_result: MediaSendResult): Promise<void> {
    return unbuilt();
  }

  sendPhoto(_path: string, _caption: string): void {
    unbuilt();
  }

  sendVideo(_path: string, _caption: string): void {
    unbuilt();
  }

  sendDocument(_path: string, _caption: string): void {
    unbuilt();
  }

  /** Sends a failed message again. */
  retryMessage(_messageId: number): Promise<void> {
    return unbuilt();
  }

  /** Takes back a message that is still being sent, or one that failed. */
  cancelSendingMessage(_messageId: number): Promise<void> {
    return unbuilt();
  }

  /** The bot's answer to a button; fails with TDLib's error. */
  answerCallbackButton(_messageId: number, _button: MessageButton): Promise<TdObject> {
    return unbuilt();
  }

  // Messages

  /** Changes a text or a caption. When Telegram refuses, the old text is back. */
  editMessageText(_messageId: number, _text: string, _entities: readonly TextEntityInput[]): Promise<void> {
    return unbuilt();
  }

  addReaction(_messageId: number, _emoji: string): Promise<void> {
    return unbuilt();
  }

  addCustomReaction(_messageId: number, _customEmojiId: bigint): Promise<void> {
    return unbuilt();
  }

  toggleReaction(_message: ChatMessage, _reaction: MessageReaction): Promise<void> {
    return unbuilt();
  }

  /** The first hundred who gave the reaction. */
  reactionUsers(_message: ChatMessage, _reaction: MessageReaction): Promise<readonly MessageReactionUser[]> {
    return unbuilt();
  }

  /** Deletes for everybody. When Telegram refuses, the messages are back. */
  deleteMessages(_messageIds: readonly number[]): Promise<void> {
    return unbuilt();
  }

  deleteMessage(_messageId: number): Promise<void> {
    return unbuilt();
  }

  /** Deletes everything that the message's sender wrote here. */
  deleteMessagesFromSender(_message: ChatMessage): Promise<void> {
    return unbuilt();
  }

  pinTodo(_message: ChatMessage): Promise<void> {
    return unbuilt();
  }

  unpinTodo(_message: ChatMessage): Promise<void> {
    return unbuilt();
  }

  toggleChecklistTask(_message: ChatMessage, _taskId: number, _done: boolean): Promise<void> {
    return unbuilt();
  }

  saveFavoriteSticker(_fileId: number): Promise<void> {
    return unbuilt();
  }

  /** Forwards to Saved Messages. */
  saveToFavorites(_messageId: number): Promise<void> {
    return unbuilt();
  }

  saveToFavoritesMany(_messageIds: readonly number[]): Promise<void> {
    return unbuilt();
  }

  forward(_messageId: number, _targetChatId: number, _options: ForwardOptions): Promise<void> {
    return unbuilt();
  }

  forwardMany(_messageIds: readonly number[], _targetChatId: number, _options: ForwardOptions): Promise<void> {
    return unbuilt();
  }

  /** Says the same again: sends the photo or text once more. */
  repeatMessage(_message: ChatMessage): void {
    unbuilt();
  }

  translateMessage(_messageId: number, _languageCode: string): Promise<void> {
    return unbuilt();
  }

  translateMessageExternally(
    _messageId: number,
    _languageCode: string,
    _translate: () => Promise<string>,
    _options: { showLoading?: boolean } = {},
  ): Promise<void> {
    return unbuilt();
  }

  blockSender(_message: ChatMessage): Promise<void> {
    return unbuilt();
  }

  blockAndReportSender(_message: ChatMessage): Promise<void> {
    return unbuilt();
  }

  reportMessage(_message: ChatMessage): Promise<void> {
    return unbuilt();
  }

  // The chat

  joinChat(): Promise<void> {
    return unbuilt();
  }

  leaveChat(): Promise<void> {
    return unbuilt();
  }

  toggleMute(): Promise<void> {
    return unbuilt();
  }
}
