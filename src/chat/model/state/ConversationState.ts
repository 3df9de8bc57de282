import type { chatPermissions } from "../../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../../base/Disposable.ts";
import { FrameTask } from "../../../base/FrameTask.ts";
import type { ForumTopic } from "../../../channels/topics/ForumTopic.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { ReplyKeyboardMarkup } from "../../../records/MessageButton.ts";
import type { TdFileRef } from "../../../records/TdFileRef.ts";
import type { BotCommandOption, BotMenuInfo } from "../records/BotMenuInfo.ts";
import { topicAddress } from "../topicAddress.ts";
import type { Writing } from "../writing/Writing.ts";
import { MessageWindow } from "./MessageWindow.ts";
import type { WindowEnd } from "./WindowEnd.ts";

class StateHolder extends ChangeNotifier {
  /** Released when the model is disposed. */
  readonly resources = new DisposableStore();
  readonly window = new MessageWindow();

  // The chat

  title = "";
  photo: TdFileRef | undefined = undefined;
  /** A group or a channel. */
  isGroup = false;
  isChannel = false;
  /** Where the conversation goes on that ended here: in the supergroup that a group became, or around a deleted topic. */
  successorId: number | undefined = undefined;
  isForum = false;
  /** The conversation's own topic, once it is known. */
  topic: ForumTopic | undefined = undefined;
  /** The topic that the next message goes to, once it is known. */
  nextTopicName: string | undefined = undefined;
  isSecret = false;
  /** Nothing that is said here may be saved, copied or forwarded. */
  isProtected = false;
  /** Telegram's moderators look into what is said here. */
  canBeReported = false;
  /** A private chat with a bot. */
  isBot = false;
  /** 0 when unknown. */
  memberCount = 0;
  /** The other user of a private or secret chat. */
  peerUserId: number | undefined = undefined;
  supergroupId: number | undefined = undefined;
  secretChatId: number | undefined = undefined;
  /** TDLib's name, such as "secretChatStateReady". */
  secretChatState: string | undefined = undefined;
  isOnline = false;
  statusText = "";
  isMuted = false;
  /** Seconds until messages delete themselves; 0 for never. */
  messageAutoDeleteSeconds = 0;

  // The user

  meName = AppStrings.t("chatMeLabel");
  meUserId: number | undefined = undefined;
  mePhoto: TdFileRef | undefined = undefined;

  // What the user may do here

  /** The composer is enabled: something can be sent, if not everything. */
  canSendMessages = true;
  /** What the user may send; undefined for everything. */
  permissions: Partial<chatPermissions> | undefined = undefined;
  isMember = true;
  /** A join bar is offered. */
  canJoin = false;
  /** Joining needs an administrator's approval. */
  joinByRequest = false;
  joinRequestSent = false;
  canDeleteMessages = false;
  /** Said in place of a disabled composer; may be empty. */
  composerNotice = "";
  /** The chat is closed for a violation of Telegram's terms of service. */
  isTosRestricted = false;
  /** What the chat charges for each message sent. */
  paidMessageStarCount = 0;

  // Reading

  lastReadOutboxMessageId = 0;
  lastReadInboxMessageId = 0;
  unreadCount = 0;
  isMarkedAsUnread = false;
  /** The first history was shown, or there is none. */
  isInitialLoadDone = false;
  /** The chat shows its newest messages only until those are there that it was opened for. */
  showsStandIn = false;
  /** The ends of the window; another window has other ones. */
  olderEnd: WindowEnd = { state: "more" };
  newerEnd: WindowEnd = { state: "complete" };

  // Pinned messages

  /** The newest first. */
  pinnedMessages: readonly ChatMessage[] = [];
  pinnedIndex = 0;
  /** The user closed the pinned bar. */
  pinnedDismissed = false;

  // The composer

  botStartSent = false;
  botMenu: BotMenuInfo | undefined = undefined;
  /** Undefined until a bot's are known. */
  botCommands: readonly BotCommandOption[] | undefined = undefined;
  activeReplyKeyboard: ReplyKeyboardMarkup | undefined = undefined;

  /** How many characters Telegram takes in a text and in a caption. */
  maxTextLength = 4096;
  maxCaptionLength = 1024;

  private readonly telling = new FrameTask(() => this.notifyListeners());

  constructor(
    readonly chatId: number,
    /** What the user is writing here: the text, what it answers, which message it changes. */
    readonly writing: Writing,
    /** Only this topic of a forum is open. */
    readonly topicId?: number,
    /** Posts are written on sheets: nothing waits in a field, and nothing goes on there. */
    readonly isFeed = false,
  ) {
    super();
  }

  get isSavedMessages(): boolean {
    return this.chatId === this.meUserId;
  }

  get hasMoreOlder(): boolean {
    return this.olderEnd.state !== "complete";
  }

  /** The window doesn't reach the newest message. */
  get hasNewerMessages(): boolean {
    return this.newerEnd.state !== "complete";
  }

  /** Messages that follow this one may lie before the window. */
  startsAfter(messageId: number): boolean {
    return this.window.from > messageId && this.hasMoreOlder;
  }

  /** What tells TDLib that a request is for the open topic alone. */
  get address(): ReturnType<typeof topicAddress> {
    return topicAddress(this.topicId);
  }

  /** Where something new goes. A bot may have a topic for each talk: it goes on with the one that is shown last. */
  get nextTopicId(): number | undefined {
    if (this.topicId === undefined) return this.isBot ? this.messages.at(-1)?.topicId : undefined;
    // A page that was open when the topic was deleted sends to what is left.
    return this.successorId === undefined ? this.topicId : undefined;
  }

  /** Whether a message of the chat belongs to what is open of it. */
  isHere({ topicId }: ChatMessage): boolean {
    return this.topicId === undefined || topicId === this.topicId;
  }

  /** The visible messages, the oldest first and those on their way last. A new list object means other ones. */
  get messages(): readonly ChatMessage[] {
    return this.window.visible;
  }

  /** Every loaded message, the hidden ones too. */
  get allMessages(): readonly ChatMessage[] {
    return this.window.all;
  }

  /** The message that the next one replies to, as it is by now. */
  get replyTo(): ChatMessage | undefined {
    const { answered } = this.writing;
    return answered && (this.window.get(answered.id) ?? answered);
  }

  /** The message being edited, as it is by now. */
  get editing(): ChatMessage | undefined {
    const { edited } = this.writing;
    return edited && (this.window.get(edited.id) ?? edited);
  }

  /** The one that the pinned bar shows. */
  get pinnedMessage(): ChatMessage | undefined {
    const pinned = this.pinnedMessages[this.pinnedIndex];
    return pinned && (this.window.get(pinned.id) ?? pinned);
  }

  /** Tells listeners now: for what the user did and for new pages. */
  override notifyListeners(): void {
    this.telling.dispose();
    super.notifyListeners();
  }

  /** Tells listeners soon, once for all changes of a frame. */
  notifySoon(): void {
    if (!this.isDisposed) this.telling.schedule();
  }

  override dispose(): void {
    this.telling.dispose();
    this.resources.dispose();
    super.dispose();
  }
}

/** A conversation as the model's own files see it: they change it. */
export type ConversationState = Pick<StateHolder, keyof StateHolder>;

/** The same for everybody else. */
export const ReadableConversation: new (
  ...identity: ConstructorParameters<typeof StateHolder>
) => Readonly<ConversationState> = StateHolder;
