/*
 * An update takes one of two ways, depending on whether it has a `chat_id`. If it has, the chat is
 * compared once, before a handler from `ofChat` runs, so those handlers needn't check it again; if
 * not, a handler from `others` finds out for itself whether the update concerns this conversation.
 * Handlers pass the work on to the targets or set fields of the state. Where a field or a loaded
 * record is changed here, `notifySoon` follows, as listeners of the state wouldn't hear of the
 * change otherwise.
 */
import type { Message } from "../../../../protocol/generated/td.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { groupText } from "../../../l10n/groupText.ts";
import { isJoinedMemberStatus } from "../../../people/Group.ts";
import { forumTopicId } from "../../../records/forumTopicId.ts";
import { messageChanges } from "../../../records/messageChanges.ts";
import { TDParse } from "../../../records/TDParse.ts";
import { handle, type TdHandlers } from "../../../tdlib/TdHandlers.ts";
import type { TdUpdate, TdUpdateOf } from "../../../tdlib/TdUpdate.ts";
import type { MessageRemoval } from "../actions/MessageRemoval.ts";
import type { MessageDetails } from "../details/MessageDetails.ts";
import type { ChatActions } from "../header/ChatActions.ts";
import type { HeaderLoader } from "../header/HeaderLoader.ts";
import type { PinnedMessages } from "../header/PinnedMessages.ts";
import type { HistoryLoader } from "../history/HistoryLoader.ts";
import type { ReadMarker } from "../history/ReadMarker.ts";
import type { Transcript } from "../history/Transcript.ts";
import type { OutboxBubbles } from "../sending/OutboxBubbles.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { applyUploadProgress } from "./applyUploadProgress.ts";

/** Updates that name their chat in "chat_id". */
type ChatUpdate = Extract<TdUpdate, { readonly chat_id: number }>;

interface UpdateTargets {
  readonly transcript: Transcript;
  readonly history: HistoryLoader;
  readonly details: MessageDetails;
  readonly removal: MessageRemoval;
  readonly header: HeaderLoader;
  readonly actions: ChatActions;
  readonly pinned: PinnedMessages;
  readonly outbox: OutboxBubbles;
  readonly reading: ReadMarker;
}

/** Brings every update that concerns the chat into the model. */
export class UpdateHandler {
  constructor(
    private readonly state: ConversationState,
    private readonly to: UpdateTargets,
  ) {}

  /**
   * The bare `handle` is the imported function, not this method. An update with the `chat_id` of
   * another chat is dropped and doesn't reach `others`.
   */
  handle(update: TdUpdate): void {
    if (!("chat_id" in update)) handle(this.others, update);
    else if (update.chat_id === this.state.chatId) handle(this.ofChat, update);
  }

  /**
   * Must stand before `ofChat`: fields are initialized in order, and that table spreads this one.
   * The ignored argument needs no check, since `handle` has already compared the chat.
   */
  private readonly changes = messageChanges((_, id, change) => this.changeMessage(id, change));

  private readonly ofChat: TdHandlers<ChatUpdate> = {
    ...this.changes,
    // This entry replaces the one spread in above, so it has to call that one itself; without the
    // call, the loaded record would keep its old content.
    updateMessageContent: (update) => {
      this.changes.updateMessageContent(update);
      this.to.details.renewQuotes(update.message_id);
      this.to.pinned.renew(update.message_id);
    },
    updateMessageIsPinned: (update) => {
      this.changes.updateMessageIsPinned(update);
      void this.to.pinned.load();
    },
    updateDeleteMessages: ({ from_cache, is_permanent, message_ids }) => {
      // Messages that only leave TDLib's memory still exist.
      if (!from_cache) this.to.removal.forget(message_ids, { canReturn: !is_permanent });
    },
    // In a topic this is ignored, as the chat's last message may belong to another topic. A chat
    // without a last message passes on undefined.
    updateChatLastMessage: ({ last_message }) => {
      if (this.isWhole) this.to.history.noteLatest(last_message && TDParse.message(last_message));
    },
    zelkMessagesSkipped: () => this.to.history.skip(),
    zelkChatHistoryCleared: ({ last_message_id }) => {
      this.to.transcript.clear(last_message_id);
      this.state.notifySoon();
    },

    updateChatReadInbox: ({ last_read_inbox_message_id, unread_count }) => {
      if (!this.isWhole) return;
      this.to.reading.receive(last_read_inbox_message_id, unread_count);
      this.state.notifySoon();
    },
    updateChatReadOutbox: ({ last_read_outbox_message_id }) => {
      if (this.isWhole) this.set({ lastReadOutboxMessageId: last_read_outbox_message_id });
    },
    updateChatIsMarkedAsUnread: ({ is_marked_as_unread }) => {
      // Whoever marks a chat that is open wants to find it unread when they come back to it.
      if (this.isWhole && !is_marked_as_unread) this.set({ isMarkedAsUnread: false });
    },

    // The whole chat takes the actions of all its topics, a topic only those with its own id.
    updateChatAction: (update) => {
      if (this.isWhole || forumTopicId(update.topic_id) === this.state.topicId)
        this.to.actions.handle(update);
    },

    updateChatHasProtectedContent: ({ has_protected_content }) =>
      this.set({ isProtected: has_protected_content }),
    updateChatNotificationSettings: () => this.followMute(),
    updateChatMessageAutoDeleteTime: ({ message_auto_delete_time }) =>
      this.set({ messageAutoDeleteSeconds: message_auto_delete_time }),
    zelkChatLeft: () => {
      this.to.header.showRights({ "@type": "chatMemberStatusLeft" });
      const notice = groupText("chatYouWereRemovedFromGroup", this.state.isChannel);
      this.set({ composerNotice: AppStrings.t(notice) });
    },
  };

  /** Updates that name the chat in another way, or not at all. */
  private readonly others: TdHandlers<Exclude<TdUpdate, ChatUpdate>> = {
    // The newest id is noted before the topic is looked at, so messages of other topics count,
    // too. It never falls: after 50, a message with id 40 leaves it at 50.
    updateNewMessage: ({ message }) => {
      const { transcript } = this.to;
      if (message.chat_id === this.state.chatId && !message.scheduling_state)
        transcript.newestIdInChat = Math.max(transcript.newestIdInChat, message.id);
      if (this.isHere(message)) this.takeNew(message);
    },
    updateMessageSendSucceeded: (update) => this.takeSent(update),
    updateMessageSendFailed: (update) => this.takeSent(update),
    updateScopeNotificationSettings: () => this.followMute(),
    // Such an update can come for other reasons than joining. Only when the transcript was lost
    // and the user is a member does the history start again; otherwise each change of the group
    // would throw the reader back to the latest messages.
    updateSupergroup: ({ supergroup: { id, status } }) => {
      const { transcript, history, pinned } = this.to;
      if (id !== this.state.supergroupId || !transcript.hasLost || !isJoinedMemberStatus(status)) return;
      history.startAtLatest();
      void pinned.load();
    },
    updateFile: ({ file }) => applyUploadProgress(this.state, file),

    updateSecretChat: ({ secret_chat }) => {
      if (secret_chat.id !== this.state.secretChatId) return;
      this.to.header.showSecretChat(secret_chat);
      this.state.notifySoon();
    },
  };

  /** Not just one topic of a forum, which its list of topics tells of. */
  private get isWhole(): boolean {
    return this.state.topicId === undefined;
  }

  /**
   * Serves the chat's own settings and those of its scope, which a chat without its own follows. A
   * scope's update names no chat, so the header is refreshed for either.
   */
  private followMute(): void {
    this.to.header.showMute();
    this.state.notifySoon();
  }

  private isHere(message: Message): boolean {
    const isOfTopic = this.isWhole || forumTopicId(message.topic_id) === this.state.topicId;
    // What is only scheduled isn't in the chat yet.
    return message.chat_id === this.state.chatId && isOfTopic && !message.scheduling_state;
  }

  /**
   * The outbox is asked first: what it accepts is settled there and isn't merged a second time.
   * Anything else is noted in the transcript even if the window ends earlier and can't take it
   * yet.
   */
  private takeNew(message: Message): void {
    const { state, to } = this;
    if (to.outbox.receive(message)) {
      state.notifySoon();
      return;
    }
    const parsed = TDParse.message(message);
    if (!parsed) return;
    to.transcript.noteNew(parsed);
    // In a window that ends earlier, a gap would lie before it: it comes with the pages between.
    if (state.hasNewerMessages) return;
    void to.transcript.merge([parsed]);
    state.notifySoon();
  }

  /**
   * Success and failure are handled alike, since both bring a message that replaces the one known
   * by `oldId`. Whether the user removed it meanwhile is asked by that old id, while the deletion
   * needs the new one. A refused deletion ends up among the outbox's failures.
   */
  private takeSent({
    message,
    old_message_id: oldId,
  }: TdUpdateOf<"updateMessageSendFailed" | "updateMessageSendSucceeded">): void {
    const parsed = this.isHere(message) ? TDParse.message(message) : undefined;
    if (!parsed) return;
    const { transcript, removal, outbox } = this.to;
    const isTakenBack = transcript.wasRemoved(oldId);
    transcript.sent(oldId, parsed);
    // Telegram had it already. If it can't be deleted, the user sees it again.
    if (isTakenBack)
      removal.delete([parsed.id]).catch((error) => outbox.failures.add({ error, keptAs: "sent" }));
    this.state.notifySoon();
  }

  /**
   * The window also finds a message by an id it had before it was sent. It returns false when the
   * message isn't loaded or the completed record equals the old one; then neither the transcript
   * nor the listeners are told.
   */
  private changeMessage(id: number, change: Parameters<ConversationState["window"]["change"]>[1]): void {
    const { window } = this.state;
    if (!window.change(id, (message) => this.to.transcript.complete(change(message), message))) return;
    this.to.transcript.changed();
    this.state.notifySoon();
  }

  /**
   * Notifies even if the values are the same as before.
   */
  private set(change: Partial<ConversationState>): void {
    Object.assign(this.state, change);
    this.state.notifySoon();
  }
}
