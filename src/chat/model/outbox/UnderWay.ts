import type { Message } from "../../../../protocol/generated/td.ts";
import { Broadcast } from "../../../base/Broadcast.ts";
import type { Disposable } from "../../../base/Disposable.ts";
import { reportError } from "../../../base/reportError.ts";
import { delay } from "../../../base/timing.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import { handle, type TdHandlers } from "../../../tdlib/TdHandlers.ts";
import { TdLostError } from "../../../tdlib/TdLostError.ts";
import type { TdUpdate } from "../../../tdlib/TdUpdate.ts";
import type { Answers } from "./Answers.ts";
import { AskedParts } from "./AskedParts.ts";
import { deleteMessages } from "./deleteMessages.ts";
import { claimArrived } from "./earlierRun/claimArrived.ts";
import { insist } from "./earlierRun/insist.ts";
import { isSpareCopy } from "./earlierRun/isSpareCopy.ts";
import type { TextEdits } from "./edits/TextEdits.ts";
import { fileNotFound } from "./fileNotFound.ts";
import { isOriginalDeleted } from "./isOriginalDeleted.ts";
import type { MovedGroup } from "./movedGroup/MovedGroup.ts";
import type { OutboxEntry, OutboxPart } from "./OutboxEntry.ts";
import type { OutboxList } from "./OutboxList.ts";
import { refusalOf } from "./refusalOf.ts";
import { replaceMessages } from "./replaceMessages.ts";

/** Longer than TDLib needs to write something down. */
const writingMs = 1000;

/** Longer than Telegram needs to take in a message and to delete it again. */
const deletingMs = 20_000;

/** Whoever was put out of a group is no member any more. */
const putOut = "CHAT_WRITE_FORBIDDEN";

/** Follows the messages that TDLib makes of what it was asked to send, until Telegram has them or refuses. */
export class UnderWay {
  /** What TDLib made of a part, which its updates may not have told yet. */
  readonly named = new Broadcast<{ readonly part: OutboxPart; readonly message: Message }>();
  readonly asked = new AskedParts((part, messageId) => {
    part.id = messageId;
    if (part.takenBackAt) void this.deleteMessage(messageId);
  });
  private news: Disposable | undefined;
  /** Messages that TDLib gave up on, while nobody knows yet whether Telegram has them. */
  private readonly doubtful = new Set<number>();

  constructor(
    private readonly td: TdAccount,
    private readonly chatId: number,
    private readonly list: OutboxList,
    private readonly edits: TextEdits,
    private readonly answers: Answers,
    private readonly movedGroup: MovedGroup,
    /** Something waits again. */
    private readonly goOn: () => void,
  ) {
    this.follow();
    list.changes.listen(() => this.follow());
  }

  /** Hears TDLib only while there is something to hear of. */
  private follow(): void {
    if (this.list.isEmpty) {
      this.news?.dispose();
      this.news = undefined;
    } else this.news ??= this.td.updates.listen((update) => handle(this.handlers, update));
  }

  /** False when the library died before it answered. */
  deleteMessage(id: number): Promise<boolean> {
    return insist(() => deleteMessages(this.td, this.chatId, [id])).then(
      () => true,
      (error) => !(error instanceof TdLostError),
    );
  }

  /** Until it is gone, the next run may have to delete it. */
  private async deleteArrived(part: OutboxPart, messageId: number): Promise<void> {
    part.id = messageId;
    this.list.changed();
    if (await this.deleteMessage(messageId)) this.finish(messageId, messageId);
  }

  /** Its message has arrived, and has another id now; or it is deleted. */
  finish(messageId: number, finalId?: number): void {
    const { entry, part } = this.find(messageId);
    if (!entry || !part) return;
    if (entry.sendDate === undefined && finalId !== undefined)
      for (const later of this.list.entries.slice(this.list.entries.indexOf(entry) + 1))
        if (later.state === "refused") later.after = Math.max(later.after ?? 0, finalId);
    this.list.removePart(entry, part);
    if (finalId !== undefined) this.list.noteArrived(finalId);
    if (finalId === undefined) this.answers.fates.settleDeleted(part);
    else this.answers.fates.settle(part, { messageId: finalId });
    this.conclude(entry);
  }

  /**
   * TDLib says that a message is gone when Telegram may just be taking it in: it deletes it there afterwards, unless it
   * ends before.
   */
  private async finishDeleted(messageId: number): Promise<void> {
    const { part } = this.find(messageId);
    if (part?.takenBackAt && !part.failedId) {
      this.answers.fates.settleDeleted(part);
      await this.td.whenUpToDate();
      await delay(deletingMs);
      // The line may have been cut before TDLib could.
      await this.td.whenUpToDate();
    }
    this.finish(messageId);
  }

  /** TDLib made a failed message of one that it had under another id. */
  refuse(message: Message, oldId: number): void {
    const refusal = refusalOf(message);
    if (!refusal) return;
    this.fail(message.id, oldId, refusal).catch((error) => {
      // The next run finds out.
      if (!(error instanceof TdLostError)) reportError(error);
    });
  }

  /** No entry knows the failed message. Resolves with whether it was one that Telegram has. */
  async deleteSpare(failed: Message): Promise<boolean> {
    const mayHaveArrived = refusalOf(failed)?.isPassing ?? false;
    return mayHaveArrived && (await isSpareCopy(this.td, failed)) && this.deleteMessage(failed.id);
  }

  /** TDLib has it as a failed message, but tells so before that is written down. */
  private async fail(failedId: number, oldId: number, error: TdError): Promise<void> {
    const { entry, part } = this.find(oldId);
    if (!entry || !part) return;
    part.failedId = failedId;
    entry.reason = error.message;
    this.list.changed();
    // After a minute of errors that say nothing of the message, TDLib gives up: Telegram may have it all the same.
    const messageId = error.isPassing ? await this.claim(failedId, entry, part) : undefined;
    if (messageId !== undefined || isOriginalDeleted(part, error)) {
      if (messageId !== undefined) this.rename(oldId, messageId);
      this.answers.fates.settle(part, messageId === undefined ? { refusal: error } : { messageId });
      // If the library dies before it is gone, the next run finds out once more.
      if (await this.deleteMessage(failedId)) this.finish(failedId);
      return;
    }
    if (!this.isOutOfSight(entry)) await delay(writingMs);
    this.conclude(entry);
  }

  private async claim(failedId: number, entry: OutboxEntry, part: OutboxPart): Promise<number | undefined> {
    this.doubtful.add(failedId);
    const messageId = await claimArrived(this.td, this.chatId, this.list, entry, part);
    this.doubtful.delete(failedId);
    return messageId;
  }

  /** What Telegram may have of a failed message stands behind this one. Undefined once it is known that it has nothing. */
  doubtSince(failedId: number): number | undefined {
    return this.doubtful.has(failedId) ? this.find(failedId).entry?.after : undefined;
  }

  /** Where TDLib shows it, nobody would see that it was refused, or its writer has it elsewhere. */
  private isOutOfSight(entry: OutboxEntry): boolean {
    return entry.sendDate !== undefined || this.movedGroup.next !== undefined || this.answers.isLent(entry);
  }

  /** If the library dies before TDLib's messages are gone, the next run finds them there. */
  private async takeAway(entry: OutboxEntry, reason: string): Promise<void> {
    replaceMessages(entry);
    this.list.changed();
    for (const part of entry.parts) {
      if (!(await this.deleteMessage(part.replaces!))) return;
      part.replaces = undefined;
    }
    this.answers.refuseLate(entry, reason);
  }

  /** The outbox knows where the files are now. Should they be gone, TDLib refuses them at once. */
  private sendAnew(entry: OutboxEntry): void {
    replaceMessages(entry);
    entry.state = "waiting";
    entry.after = undefined;
    entry.reason = undefined;
    this.goOn();
  }

  /** Of what failed in an earlier run TDLib doesn't tell that it is gone with the group. */
  async checkFailed(): Promise<void> {
    const failed = this.list.entries.filter(({ state }) => state === "failed");
    for (const { failedId = 0 } of failed.flatMap(({ parts }) => parts)) {
      const request = { "@type": "getMessage", chat_id: this.chatId, message_id: failedId } as const;
      const answer = await this.td.query(request).catch((error: unknown) => error);
      if (TdError.saysGone(answer)) this.lose(failedId);
    }
  }

  /** The user can't read the chat any more, and TDLib forgets what it had there, sent or not. */
  private lose(messageId: number): void {
    const { entry, part } = this.find(messageId);
    if (!entry || !part) return;
    part.id = undefined;
    part.failedId = undefined;
    entry.reason ??= putOut;
    this.conclude(entry);
  }

  /** Telegram answers for the messages of an album one by one: what it refused stays together. */
  private conclude(entry: OutboxEntry): void {
    const { parts, reason } = entry;
    const isOpen = parts.some(({ failedId = 0 }) => this.doubtful.has(failedId));
    if (reason !== undefined && !isOpen && this.list.entries.includes(entry)) {
      if (parts.every(({ id, replaces }) => (id ?? replaces) === undefined))
        this.answers.refuse(entry, reason);
      else if (parts.every(({ failedId }) => failedId !== undefined)) {
        if (reason === fileNotFound) this.sendAnew(entry);
        else if (this.isOutOfSight(entry)) void this.takeAway(entry, reason);
        else {
          entry.state = "failed";
          for (const part of parts) this.answers.fates.settleRefused(part, reason);
        }
      }
    }
    this.list.changed();
  }

  /** What a message of TDLib was made of. */
  find(messageId: number): { readonly entry?: OutboxEntry; readonly part?: OutboxPart } {
    for (const entry of this.list.entries) {
      if (entry.state !== "asked" && entry.state !== "failed") continue;
      const part = entry.parts.find(({ id, failedId }) => (failedId ?? id) === messageId);
      if (part) return { entry, part };
    }
    return {};
  }

  /** Answers and edits stay with their messages. */
  private rename(oldId: number, id: number): void {
    for (const entry of this.list.entries)
      if (entry.replyTo === oldId && !this.list.olderAnswers.has(entry)) entry.replyTo = id;
    this.edits.rename(oldId, id);
  }

  private readonly handlers: TdHandlers<TdUpdate> = {
    updateNewMessage: ({ message }) => {
      if (message.chat_id !== this.chatId) return;
      this.asked.partOf(message);
      if (!message.scheduling_state) this.list.noteNewest(message.id);
    },
    updateMessageSendSucceeded: ({ message, old_message_id }) => {
      if (message.chat_id !== this.chatId) return;
      if (!message.scheduling_state) this.list.noteNewest(message.id);
      this.rename(old_message_id, message.id);
      const { part } = this.find(old_message_id);
      if (part?.takenBackAt) this.deleteArrived(part, message.id).catch(reportError);
      else this.finish(old_message_id, message.id);
    },
    updateMessageSendFailed: ({ message, old_message_id }) => {
      if (message.chat_id !== this.chatId) return;
      if (!message.scheduling_state) this.list.noteNewest(message.id);
      this.refuse(message, old_message_id);
    },
    // The user may have been put out.
    updateChatRemovedFromList: ({ chat_id }) => {
      if (chat_id === this.chatId) void this.checkFailed();
    },
    updateDeleteMessages: ({ chat_id, message_ids, is_permanent, from_cache }) => {
      if (chat_id !== this.chatId || from_cache) return;
      // If the library dies before, the next run looks for it.
      for (const id of message_ids.toSorted((one, other) => one - other))
        if (is_permanent) this.finishDeleted(id).catch(() => {});
        else this.lose(id);
    },
  };
}
