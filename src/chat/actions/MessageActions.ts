import { LatestRun } from "../../base/LatestRun.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { unlessRefused } from "../../components/overlay/unlessRefused.ts";
import type { AnyKey } from "../../l10n/AppLocalizations.ts";
import { telegramText } from "../../l10n/telegramText.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import type { Navigator } from "../../navigation/Navigator.ts";
import type { ReadLaterStore } from "../../readLater/ReadLaterStore.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import { TDParse } from "../../records/TDParse.ts";
import type { MessageActionSource } from "../bubbles/BubbleInteractions.ts";
import { copyFormatted } from "../composer/field/formattedClipboard.ts";
import { askSendDate } from "../composer/schedule/askSendDate.tsx";
import { forwardToChosenChat } from "../forwardToChosenChat.ts";
import { maySend } from "../maySend.ts";
import { type AvailableReactions, availableReactions } from "../model/actions/availableReactions.ts";
import { isForwardProtectedError } from "../model/actions/forwardMessages.ts";
import type { ChatViewModel } from "../model/ChatViewModel.ts";
import { sendRefusalText } from "../sendRefusalText.ts";
import { wordsOf } from "./copiedText.ts";
import { askDeleteOptions, type MessageDeleteOptions } from "./delete/askDeleteOptions.tsx";
import { askReportReason } from "./delete/askReportReason.tsx";
import { planDeletion } from "./delete/planDeletion.ts";
import type { MessageAction } from "./MessageAction.ts";
import { type ActionCircumstances, offeredActions } from "./offeredActions.ts";

/** `album` is the message alone, or all that it is shown with. */
type Handler = (message: ChatMessage, album: readonly ChatMessage[]) => void | Promise<void>;

/** What can't be done once the message is gone; its words can still be copied. */
const aboutMessage: ReadonlySet<MessageAction> = new Set([
  "edit",
  "reply",
  "replies",
  "forward",
  "pinTodo",
  "unpinTodo",
  "multiSelect",
  "readLater",
  "save",
  "delete",
]);

/**
 * Carries out what the user does with the messages of one conversation, and says what became of it. The menu
 * offers only what has a handler here or in `more`.
 */
export class MessageActions {
  private readonly opening = new LatestRun();
  private readonly handlers: Partial<Record<MessageAction, Handler>>;

  constructor(
    readonly vm: ChatViewModel,
    private readonly navigator: Navigator,
    private readonly readLaterStore: ReadLaterStore,
    /** What other parts of the screen do. */
    more: Partial<Record<MessageAction, Handler>> = {},
  ) {
    const retry = async (message: ChatMessage) => {
      const { id } = message;
      const isForLater = vm.isForLater(id);
      if (!(await maySend(vm, { count: vm.sentAgainWith(id).length, answered: message, isForLater }))) return;
      // It leaves the chat until its time comes.
      const success = isForLater ? "composerScheduleSet" : undefined;
      await this.attempt(() => vm.retryMessage(id), "chatMessageNotSent", success);
    };
    this.handlers = {
      retry,
      sendNow: retry,
      schedule: ({ id }) =>
        askSendDate(
          vm,
          async (date) => {
            if (vm.isDisposed) return true;
            const scheduling = vm.scheduleAgain(id, date).then((isTaken) => {
              if (isTaken) this.say("composerScheduleSet");
              return isTaken;
            });
            return unlessRefused(scheduling, showFailure);
          },
          id,
        ),
      copy: (_, album) => wordsOf(vm.account.td, album).then(copyFormatted, showFailure),
      edit: (message) => vm.setEdit(message),
      reply: (message) => {
        const hurdle = vm.hurdle(message);
        if (hurdle) this.say(hurdle);
        else vm.setReply(message);
      },
      forward: async (_, album) => void (await this.forwardMany(idsOf(album), false)),
      pinTodo: (message) =>
        this.attempt(() => vm.pinTodo(message), "chatTodoSetFailed", "chatTodoSetSuccess"),
      unpinTodo: (message) =>
        this.attempt(() => vm.unpinTodo(message), "chatTodoUnsetFailed", "chatTodoUnsetSuccess"),
      readLater: (message) => this.readLater(message),
      save: (_, album) =>
        this.attempt(
          () => vm.saveToFavoritesMany(idsOf(album)),
          "chatSaveFailed",
          "chatSavedToSavedMessages",
        ),
      saveSticker: ({ stickerFileId, animatedSticker }) => {
        const fileId = stickerFileId ?? animatedSticker?.id;
        if (fileId === undefined) return;
        return this.attempt(() => vm.saveFavoriteSticker(fileId), "chatSaveFailed", "chatStickerAddSuccess");
      },
      delete: (message, album) => this.delete(message, idsOf(album)),
      ...more,
    };
  }

  /** The entries of a message's menu; undefined when another was wanted meanwhile, or the conversation is gone. */
  async offered(
    message: ChatMessage,
    source: MessageActionSource,
    canTranslate: boolean,
    pressed?: ChatMessage,
  ): Promise<MessageAction[] | undefined> {
    const isLatest = this.opening.next();
    const isStillHere = this.navigator.markPlace();
    const [rights = {}] = await this.vm.rightsOn([message.id]);
    if (!isLatest() || !isStillHere()) return undefined;
    const circumstances: ActionCircumstances = {
      isPinned: this.vm.isPinned(message),
      canEdit: this.canEdit(message),
      canWrite: !this.vm.hurdle(message),
      canSchedule: this.vm.takesLater,
      mustGoNow: this.vm.mustGoNow(message.id),
      canTranslate,
      source,
      rights,
      picture: pressed,
    };
    return offeredActions(this.present(message), circumstances).filter((action) => this.handlers[action]);
  }

  /** What the user can react with; undefined when nobody can tell, so that Telegram has to. */
  async reactionsTo({
    id,
    isCall,
    isFailed,
    isSending,
  }: ChatMessage): Promise<AvailableReactions | undefined> {
    if (isCall || isFailed || isSending) return { types: [], allowsCustom: false };
    const { td, people } = this.vm.account;
    return availableReactions(td, this.vm.chatId, id, people.me?.isPremium);
  }

  /** Why it wasn't sent. */
  failureOf({ isFailed, failureReason, date }: ChatMessage): string | undefined {
    return (isFailed && failureReason && sendRefusalText(this.vm, failureReason, date)) || undefined;
  }

  /** The message as it is by now. */
  present(message: ChatMessage): ChatMessage {
    return this.vm.message(message.id) ?? message;
  }

  async perform(action: MessageAction, message: ChatMessage): Promise<void> {
    if (!aboutMessage.has(action) || this.isThere(message))
      await this.handlers[action]?.(message, this.albumOf(message));
  }

  /** Others, or the user on another device, may have deleted it under the open menu. Says so. */
  private isThere({ id }: ChatMessage): boolean {
    const isGone = this.vm.wasDeleted(id);
    if (isGone) this.say("refusedDeletedMessage");
    return !isGone;
  }

  async react(message: ChatMessage, reaction: string | bigint): Promise<void> {
    if (!this.isThere(message)) return;
    // Those of an album stand with one of its pictures, at first with the oldest.
    const album = this.albumOf(message);
    const { id } = album.find(({ reactions }) => reactions.length > 0) ?? album[0]!;
    await this.attempt(() => this.vm.addReaction(id, reaction), "chatDeleteActionsFailed");
  }

  /** Copies the words of all these messages, one below the other, without those that have to stay here. */
  async copyMany(messageIds: readonly number[]): Promise<boolean> {
    const { vm } = this;
    const rights = await vm.rightsOn(messageIds);
    const kept = messageIds.filter((_, index) => rights[index]?.can_be_saved);
    const messages = await Promise.all(
      kept.map(async (message_id) => {
        const request = { "@type": "getMessage", chat_id: vm.chatId, message_id } as const;
        return vm.message(message_id) ?? TDParse.message(await vm.account.td.query(request)) ?? [];
      }),
    );
    const words = await wordsOf(vm.account.td, messages.flat());
    if (words.text === "") return false;
    copyFormatted(words);
    this.say("topicPostContentCopied");
    return true;
  }

  /** Forwards messages to a chat that the user chooses. True when they are on their way. */
  forwardMany(messageIds: readonly number[], isSelection = true): Promise<boolean> {
    const { account, chatId } = this.vm;
    return forwardToChosenChat(account, this.navigator, { chatId, messageIds, isSelection });
  }

  /** Deletes messages if the user is sure. True as soon as they are gone from the screen. */
  async deleteMany(messageIds: readonly number[]): Promise<boolean> {
    if (messageIds.length === 0) return false;
    const isStillHere = this.navigator.markPlace();
    const deletion = await planDeletion(this.vm, messageIds);
    if (!isStillHere()) return false;
    if (deletion.messageIds.length === 0) {
      this.say("refusedWithoutRights");
      return false;
    }
    let isSure = false;
    await askDeleteOptions({
      deletion,
      isSelection: true,
      perform: async ({ forEveryone: revoke }) => {
        isSure = !this.vm.isDisposed;
        const work = () => this.vm.deleteMessages(deletion.messageIds, { revoke });
        if (isSure) void this.attempt(work, "chatDeleteActionsFailed");
        return true;
      },
    });
    return isSure;
  }

  private canEdit(message: ChatMessage): boolean {
    if (ChatMessage.canEditInComposer(message)) return true;
    const { isChannel, canSendMessages } = this.vm;
    const hasText = ChatMessage.isPlainText(message) || ChatMessage.supportsCaptionEdit(message);
    return isChannel && canSendMessages && hasText;
  }

  /** Pictures of an album have one menu, which is about all of them. Of refused ones, each can be left out. */
  private albumOf(message: ChatMessage): readonly ChatMessage[] {
    const { mediaAlbumId, isFailed } = message;
    if (!mediaAlbumId || isFailed || ChatMessage.isAlbumFileMedia(message)) return [message];
    const album = this.vm.messages.filter((other) => other.mediaAlbumId === mediaAlbumId);
    return album.length > 0 ? album : [message];
  }

  private async readLater(message: ChatMessage): Promise<void> {
    await this.attempt(async () => {
      const isNew = await this.readLaterStore.addMessage(this.vm.chatId, this.vm.title, message);
      this.say(isNew ? "readLaterAdded" : "readLaterAlreadyAdded");
    }, "chatSaveFailed");
  }

  private async delete(message: ChatMessage, messageIds: readonly number[]): Promise<void> {
    const isOthers = !this.vm.isSavedMessages && !message.isOutgoing && message.senderId !== undefined;
    const isStillHere = this.navigator.markPlace();
    const deletion = await planDeletion(this.vm, messageIds);
    if (!isStillHere()) return;
    const { vm } = this;
    // Nobody can tell the nameless administrators apart, and the user may be one of them.
    const isNameless = vm.isGroup && message.senderId === vm.chatId;
    const offered = {
      allowReport: isOthers && vm.canBeReported,
      allowBlock: isOthers && !isNameless,
      allowDeleteAllFromSender: isOthers && !isNameless && vm.canDeleteAllFromSender,
    };
    if (deletion.messageIds.length === 0 && !Object.values(offered).includes(true))
      return this.say("refusedWithoutRights");
    let isAsked = true;
    await askDeleteOptions({
      deletion,
      ...offered,
      senderName: (message.senderName || message.senderTitle || "").trim(),
      perform: (options) => this.deleteAs(message, deletion.messageIds, options, () => isAsked),
    });
    isAsked = false;
  }

  private async deleteAs(
    message: ChatMessage,
    messageIds: readonly number[],
    options: MessageDeleteOptions,
    isAsked: () => boolean,
  ): Promise<boolean> {
    const { vm } = this;
    if (vm.isDisposed) return true;
    if (options.reportSpam) {
      // Telegram may want to know more. Who doesn't wait for that has given it all up.
      const isReported = await this.report(message, isAsked);
      if (!isReported || !isAsked()) return false;
    }
    const block = () => (options.reportSpam ? vm.blockSender(message) : vm.blockAndReportSender(message));
    const remove = () =>
      options.deleteAllFromSender
        ? vm.deleteMessagesFromSender(message)
        : options.deleteMessage && vm.deleteMessages(messageIds, { revoke: options.forEveryone });
    // All at once: the program may end before the first is answered.
    const work = async () => Promise.all([options.blockSender && block(), remove()]);
    void this.attempt(work, "chatDeleteActionsFailed", "chatDeleteActionsDone");
    return true;
  }

  private async report(message: ChatMessage, isAsked: () => boolean): Promise<boolean> {
    try {
      return await this.vm.reportMessage(message, askReportReason(isAsked));
    } catch (error) {
      this.sayFailure(error, "chatDeleteActionsFailed");
      return false;
    }
  }

  private async attempt(work: () => Promise<unknown>, failure: TextKey, success?: AnyKey): Promise<void> {
    try {
      await work();
      if (success) this.say(success);
    } catch (error) {
      this.sayFailure(error, failure);
    }
  }

  private sayFailure(error: unknown, failure: TextKey): void {
    if (isForwardProtectedError(error)) this.say("chatForwardProtected");
    else showFailure(error, failure);
  }

  /** Also when the user has left the conversation meanwhile: they wait for what they did there. */
  private say(key: AnyKey, value1: string | number = ""): void {
    showToast(telegramText(key, { value1 }));
  }
}

const idsOf = (messages: readonly ChatMessage[]) => messages.map(({ id }) => id);
