import { AppStrings } from "../../../l10n/AppStrings.ts";
import { TDParse } from "../../../records/TDParse.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import type { MessageRemoval } from "../actions/MessageRemoval.ts";
import type { MessageDetails } from "../details/MessageDetails.ts";
import { mayWrite } from "../header/applyChat.ts";
import { applyMemberStatus } from "../header/applyMemberStatus.ts";
import { applySecretChat } from "../header/applySecretChat.ts";
import type { ChatActions } from "../header/ChatActions.ts";
import type { ChatHeader } from "../header/ChatHeader.ts";
import type { PinnedMessages } from "../header/PinnedMessages.ts";
import type { PostingIdentities } from "../header/PostingIdentities.ts";
import { paidMessageStars } from "../header/starCount.ts";
import type { HistoryLoader } from "../history/HistoryLoader.ts";
import type { ReadMarker } from "../history/ReadMarker.ts";
import type { Transcript } from "../history/Transcript.ts";
import type { Drafts } from "../sending/Drafts.ts";
import type { Outbox } from "../sending/Outbox.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { applyUploadProgress } from "./applyUploadProgress.ts";

type Handler = (update: TdObject) => void;

interface UpdateTargets {
  readonly transcript: Transcript;
  readonly history: HistoryLoader;
  readonly details: MessageDetails;
  readonly removal: MessageRemoval;
  readonly reading: ReadMarker;
  readonly header: ChatHeader;
  readonly actions: ChatActions;
  readonly pinned: PinnedMessages;
  readonly identities: PostingIdentities;
  readonly drafts: Drafts;
  readonly outbox: Outbox;
}

/** Brings every update that concerns the chat into the model. */
export class UpdateHandler {
  constructor(
    private readonly state: ConversationState,
    private readonly to: UpdateTargets,
  ) {}

  handle(update: TdObject): void {
    const type = update["@type"] as string;
    const ofChat = Object.hasOwn(this.ofChat, type) ? this.ofChat[type] : undefined;
    if (ofChat) {
      if (TdJson.integer(update, "chat_id") === this.state.chatId) ofChat(update);
      return;
    }
    if (Object.hasOwn(this.others, type)) this.others[type]!(update);
  }

  /** Updates that name the chat in "chat_id". */
  private readonly ofChat: Readonly<Record<string, Handler>> = {
    updateMessageContent: (update) => {
      const content = TdJson.obj(update, "new_content");
      if (content) this.changeMessage(update, (message) => TDParse.applyContent(message, content));
      const id = TdJson.integer(update, "message_id");
      if (this.state.pinnedMessages.some((pinned) => pinned.id === id)) void this.to.pinned.load();
    },
    updateMessageEdited: (update) => {
      const markup = TdJson.obj(update, "reply_markup");
      this.changeMessage(update, (message) => ({
        ...TDParse.applyReplyMarkup(message, markup),
        isEdited: (TdJson.integer(update, "edit_date") ?? 1) > 0,
      }));
    },
    // Only some versions of TDLib tell this one and `updateChatPaidMessageStarCount`.
    updateMessageReplyMarkup: (update) => {
      const markup = TdJson.obj(update, "reply_markup");
      this.changeMessage(update, (message) => TDParse.applyReplyMarkup(message, markup));
    },
    updateMessageInteractionInfo: (update) => {
      // Without any: the last reaction was taken back.
      const info = TdJson.obj(update, "interaction_info") ?? {};
      this.changeMessage(update, (message) => TDParse.applyInteractionInfo(message, info));
    },
    updateMessageIsPinned: () => void this.to.pinned.load(),
    updateDeleteMessages: (update) => {
      // Messages that only leave TDLib's memory still exist.
      if (TdJson.boolean(update, "from_cache")) return;
      this.to.removal.forget(TdJson.integerArray(update, "message_ids") ?? []);
    },
    updateChatLastMessage: (update) => this.noteLatest(TdJson.obj(update, "last_message")),
    zelkChatHistoryCleared: () => {
      this.to.transcript.clear();
      this.state.notifySoon();
    },

    updateChatReadInbox: (update) =>
      this.set({
        lastReadInboxMessageId: TdJson.integer(update, "last_read_inbox_message_id"),
        unreadCount: TdJson.integer(update, "unread_count"),
      }),
    updateChatReadOutbox: (update) =>
      this.set({ lastReadOutboxMessageId: TdJson.integer(update, "last_read_outbox_message_id") }),
    updateChatIsMarkedAsUnread: (update) =>
      this.set({ isMarkedAsUnread: TdJson.boolean(update, "is_marked_as_unread") ?? false }),

    updateChatDraftMessage: (update) => this.to.drafts.receive(TdJson.obj(update, "draft_message")),
    updateChatAction: (update) => this.to.actions.handle(update),
    updateChatMessageSender: (update) => this.to.identities.note(TdJson.obj(update, "message_sender_id")),

    updateChatPermissions: (update) => {
      this.state.canSendBasicMessages = mayWrite(TdJson.obj(update, "permissions")) ?? true;
      void this.to.header.loadDetails();
    },
    updateChatNotificationSettings: (update) => {
      this.state.isMuted = TDParse.isMuted(update);
      this.state.notifySoon();
    },
    updateChatMessageAutoDeleteTime: (update) =>
      this.set({ messageAutoDeleteSeconds: TdJson.integer(update, "message_auto_delete_time") ?? 0 }),
    updateChatPaidMessageStarCount: (update) => this.set({ paidMessageStarCount: paidMessageStars(update) }),
    zelkChatLeft: () => {
      applyMemberStatus(this.state, { "@type": "chatMemberStatusLeft" });
      const notice = this.state.isChannel ? "topicChatLeaveChannel" : "chatYouWereRemovedFromGroup";
      this.set({ composerNotice: AppStrings.t(notice) });
    },
  };

  /** Updates that name the chat in another way, or not at all. */
  private readonly others: Readonly<Record<string, Handler>> = {
    updateNewMessage: (update) => {
      const message = TdJson.obj(update, "message");
      if (message && this.isHere(message)) this.takeNew(message);
    },
    updateMessageSendSucceeded: (update) => this.takeSent(update),
    updateMessageSendFailed: (update) => this.takeSent(update),
    updateFile: (update) => applyUploadProgress(this.state, TdJson.obj(update, "file")),

    updateSecretChat: (update) => {
      const secretChat = TdJson.obj(update, "secret_chat");
      if (!secretChat || TdJson.integer(secretChat, "id") !== this.state.secretChatId) return;
      applySecretChat(this.state, secretChat);
      if (this.state.secretChatState === "secretChatStateReady") void this.to.history.refreshLatest();
      this.state.notifySoon();
    },
  };

  private isHere(message: TdObject): boolean {
    // What is only scheduled isn't in the chat yet.
    return (
      TdJson.integer(message, "chat_id") === this.state.chatId && !TdJson.obj(message, "scheduling_state")
    );
  }

  private takeNew(message: TdObject): void {
    const { state, to } = this;
    if (to.outbox.receive(message)) {
      state.notifySoon();
      return;
    }
    const parsed = TDParse.message(message);
    if (!parsed) return;
    to.transcript.latestMessageId = Math.max(to.transcript.latestMessageId, parsed.id);
    // In a window that ends earlier, a gap would lie before it: it comes with the pages between.
    if (state.hasNewerMessages) return;
    void to.transcript.merge([parsed]);
    to.reading.view(parsed.id);
    state.notifySoon();
  }

  private takeSent(update: TdObject): void {
    const message = TdJson.obj(update, "message");
    const parsed = message && this.isHere(message) ? TDParse.message(message) : undefined;
    if (!parsed) return;
    const oldId = TdJson.integer(update, "old_message_id") ?? parsed.id;
    if (this.to.transcript.wasRemoved(oldId)) this.to.outbox.takeBack(parsed.id);
    else this.to.transcript.sent(oldId, parsed);
    this.state.notifySoon();
  }

  /** TDLib skips messages when there are too many after a pause: only the newest is told then. */
  private noteLatest(message: TdObject | undefined): void {
    const { state, to } = this;
    to.transcript.noteLatest(message && TDParse.message(message));
    const newest = state.window.newest?.id;
    if (newest === undefined || state.hasNewerMessages || to.transcript.reachesLatest(newest)) return;
    state.hasNewerMessages = true;
    void to.history.loadNewer();
    state.notifySoon();
  }

  private changeMessage(
    update: TdObject,
    change: Parameters<ConversationState["window"]["change"]>[1],
  ): void {
    const id = TdJson.integer(update, "message_id") ?? 0;
    const { window } = this.state;
    if (!window.change(id, (message) => this.to.details.complete(change(message)))) return;
    this.to.transcript.changed();
    this.state.notifySoon();
  }

  /** Fields that the update didn't bring stay as they are. */
  private set(change: Partial<ConversationState>): void {
    for (const [key, value] of Object.entries(change)) {
      if (value !== undefined) Object.assign(this.state, { [key]: value });
    }
    this.state.notifySoon();
  }
}
