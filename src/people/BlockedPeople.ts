import type { MessageSender } from "../../protocol/generated/td.ts";
import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import type { Disposable } from "../base/Disposable.ts";
import { LatestRun } from "../base/LatestRun.ts";
import { Reader } from "../base/Reader.ts";
import { reportError } from "../base/reportError.ts";
import { StoredValue } from "../platform/StoredValue.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";
import { TdError } from "../tdlib/TdError.ts";
import type { TdUpdate } from "../tdlib/TdUpdate.ts";
import { untilAnswered } from "../tdlib/untilAnswered.ts";
import { blockingOf } from "./blockingOf.ts";

const pageSize = 100;
const readIds = Reader.list(Reader.number);

/**
 * Whom the user has blocked, people and channels. TDLib tells that only of those with a chat or an open profile, so each run
 * asks for all of them, and until there is an answer the last one holds.
 */
export class BlockedPeople extends ChangeNotifier {
  private readonly ids: StoredValue<ReadonlySet<number>>;
  /** What became known since the list was asked for. */
  private news = new Map<number, boolean>();
  private readonly asking = new LatestRun();
  private readonly following: Disposable;

  constructor(private readonly td: Pick<TdAccount, "preferences" | "query" | "updates">) {
    super();
    this.ids = new StoredValue<ReadonlySet<number>>(
      td.preferences,
      "blockedPeople",
      (json = []) => new Set(readIds(json)),
      (ids) => [...ids],
    );
    this.following = td.updates.listen((update) => this.follow(update));
  }

  override dispose(): void {
    this.asking.cancel();
    this.following.dispose();
    super.dispose();
  }

  /** A user, or a chat when the id is below 0. */
  has(id: number): boolean {
    return this.ids.value.has(id);
  }

  /** TDLib answers before it asks Telegram. When that refuses, it tells what holds. */
  async choose(sender_id: MessageSender, isBlocked: boolean): Promise<void> {
    const block_list = isBlocked ? ({ "@type": "blockListMain" } as const) : undefined;
    await this.td.query({ "@type": "setMessageSenderBlockList", sender_id, block_list });
    this.note(idOf(sender_id), isBlocked);
  }

  private follow(update: TdUpdate): void {
    const told = blockingOf(update);
    if (update["@type"] === "updateChatBlockList") this.note(update.chat_id, told!.isBlocked);
    // A profile may be an old one from TDLib's disk.
    else if (told && told.isBlocked !== this.has(told.id)) this.load();
    else if (
      update["@type"] === "updateAuthorizationState" &&
      update.authorization_state["@type"] === "authorizationStateReady"
    )
      this.load();
  }

  private note(id: number, isBlocked: boolean): void {
    this.news.set(id, isBlocked);
    this.keep(withNews(this.ids.value, [[id, isBlocked]]));
  }

  private load(): void {
    const news = new Map<number, boolean>();
    this.news = news;
    this.asking
      .begin(async (isLatest) => {
        const ids = await this.ask(isLatest);
        if (isLatest()) this.keep(withNews(ids, news));
      })
      .catch((error) => !(error instanceof TdError) && reportError(error));
  }

  private async ask(isWanted: () => boolean): Promise<ReadonlySet<number>> {
    const ids = new Set<number>();
    for (let offset = 0; ; ) {
      const { senders, total_count } = await untilAnswered(
        () =>
          this.td.query({
            "@type": "getBlockedMessageSenders",
            block_list: { "@type": "blockListMain" },
            offset,
            limit: pageSize,
          }),
        isWanted,
      );
      for (const sender of senders) ids.add(idOf(sender));
      offset += senders.length;
      if (senders.length === 0 || offset >= total_count) return ids;
    }
  }

  private keep(ids: ReadonlySet<number>): void {
    const { value: before } = this.ids;
    if (ids.size === before.size && [...ids].every((id) => before.has(id))) return;
    this.ids.set(ids).catch(reportError);
    this.notifyListeners();
  }
}

function withNews(ids: ReadonlySet<number>, news: Iterable<readonly [number, boolean]>): ReadonlySet<number> {
  const changed = new Set(ids);
  for (const [id, isBlocked] of news) {
    if (isBlocked) changed.add(id);
    else changed.delete(id);
  }
  return changed;
}

const idOf = (sender: MessageSender) =>
  sender["@type"] === "messageSenderUser" ? sender.user_id : sender.chat_id;
