import type * as td from "../../../protocol/generated/td.ts";
import { reportError } from "../../base/reportError.ts";
import { deleteForgotten } from "../../platform/deleteForgotten.ts";
import { deleteTemporary } from "../../platform/deleteTemporary.ts";
import { isRemembered } from "../../platform/isRemembered.ts";
import type { Platform } from "../../platform/Platform.ts";
import { remember } from "../../platform/remember.ts";
import type { TdAccount } from "../TdAccount.ts";

/** A retry is a new message with the same file, and is told of after the old one is gone. */
const graceMs = 10_000;
/** Of each account: paths of what has been sent and is about to go. Should the program crash first, its next run does it. */
const spentKey = "spentFiles";

type Machine = Pick<Platform, "files" | "preferences">;

/**
 * TDLib uploads from the path that it was given, also after a restart. So what the program prepared for sending stays
 * until no message waits for it any more, or the account ends. What preferences name will be sent again.
 */
export function deleteSentFiles(account: TdAccount, machine: Machine): void {
  const sent = new SentFiles(account, machine);
  sent.deleteSpent();
  const leave = () => sent.deleteSpent();
  globalThis.addEventListener?.("pagehide", leave);
  account.resources.addCallback(() => {
    globalThis.removeEventListener?.("pagehide", leave);
    void sent.giveUp().catch(reportError);
  });
  account.updates.listen((update) => {
    switch (update["@type"]) {
      case "updateNewMessage":
        if (update.message.sending_state) sent.await(update.message);
        break;
      case "updateMessageSendFailed":
        sent.await(update.message);
        sent.release(update.message.chat_id, update.old_message_id);
        break;
      case "updateMessageSendSucceeded":
        sent.release(update.message.chat_id, update.old_message_id);
        break;
      case "updateDeleteMessages":
        if (!update.is_permanent) break;
        for (const id of update.message_ids) sent.release(update.chat_id, id);
    }
  });
}

class SentFiles {
  /** Which files each message waits for. */
  private readonly awaited = new Map<string, readonly td.file[]>();
  private readonly spent = new Set<readonly td.file[]>();

  constructor(
    private readonly account: TdAccount,
    private readonly machine: Machine,
  ) {}

  await(message: td.message): void {
    const files = filesIn(message.content).filter(({ local }) => this.isTemporary(local.path));
    if (files.length === 0) return;
    this.awaited.set(keyOf(message.chat_id, message.id), files);
    this.keepSpent();
  }

  release(chatId: number, messageId: number): void {
    const key = keyOf(chatId, messageId);
    const released = this.awaited.get(key);
    this.awaited.delete(key);
    if (!released) return;
    this.spent.add(released);
    this.keepSpent();
    setTimeout(() => {
      this.spent.delete(released);
      this.keepSpent();
      void this.deleteUnused(released).catch(reportError);
    }, graceMs);
  }

  private keepSpent(): void {
    const used = this.awaitedPaths();
    const paths = [...this.spent].flatMap((files) => files.map(({ local }) => local.path));
    const unused = paths.filter((path) => !used.has(path));
    remember(this.account.preferences, spentKey, unused.length > 0 ? JSON.stringify(unused) : undefined);
  }

  /** Whoever waits for them is gone. */
  deleteSpent(): void {
    const { preferences } = this.account;
    const paths = preferences.getString(spentKey);
    if (!paths) return;
    // What it names counts as needed.
    remember(preferences, spentKey, undefined);
    deleteForgotten([paths], this.machine).catch(reportError);
  }

  /** Nothing more will be sent. */
  giveUp(): Promise<void> {
    return deleteForgotten([...this.awaitedPaths()], this.machine);
  }

  private awaitedPaths(): Set<string> {
    return new Set([...this.awaited.values()].flat().map(({ local }) => local.path));
  }

  private async deleteUnused(released: readonly td.file[]): Promise<void> {
    const { files, preferences } = this.machine;
    const used = this.awaitedPaths();
    for (const { id, size, local } of released) {
      if (used.has(local.path) || isRemembered(local.path, preferences, files)) continue;
      await deleteTemporary(local.path, files);
      // Only when asked for it does TDLib notice that its copy is gone; a view can then have it from Telegram. Behind its end
      // there is nothing to load.
      const nothing = { priority: 1, offset: size, limit: 1, synchronous: false };
      await this.account.ask({ "@type": "downloadFile", file_id: id, ...nothing });
      await this.account.ask({ "@type": "cancelDownloadFile", file_id: id, only_if_pending: false });
    }
  }

  private isTemporary(path: string): boolean {
    return path.startsWith(`${this.machine.files.temporaryDirectory}/`);
  }
}

function keyOf(chatId: number, messageId: number): string {
  return `${chatId} ${messageId}`;
}

/** Every file of a message, its previews too. */
function filesIn(value: unknown): td.file[] {
  if (typeof value !== "object" || value === null) return [];
  if ("@type" in value && value["@type"] === "file") return [value as td.file];
  return Object.values(value).flatMap(filesIn);
}
