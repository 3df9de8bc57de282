import type { session } from "../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { emptyList } from "../../base/emptyList.ts";
import { LatestRun } from "../../base/LatestRun.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

/** Where the account is signed in. */
export class ActiveSessions extends ChangeNotifier {
  static readonly of = perAccount((td: TdAccount) => td.resources.add(new ActiveSessions(td)));

  state: "loading" | "failed" | "loaded" = "loading";
  /** Why they couldn't be loaded. */
  error: unknown;
  current: session | undefined;
  others: readonly session[] = emptyList;
  /** The ids of those that Telegram is asked to end. */
  ending: ReadonlySet<string> = new Set();
  private readonly loading = new LatestRun();
  /** An answer that was under way may still name them. */
  private readonly ended = new Set<string>();
  private readonly following;

  constructor(private readonly td: Pick<TdAccount, "query" | "updates">) {
    super();
    this.following = td.updates.listen((update) => {
      if (update["@type"] === "updateUnconfirmedSession") void this.load().catch(() => {});
    });
  }

  override dispose(): void {
    this.following.dispose();
    super.dispose();
  }

  /** What is known stays meanwhile; then it fails when Telegram refuses. */
  async load(): Promise<void> {
    const isLatest = this.loading.next();
    if (this.state === "failed") this.setState("loading");
    try {
      const answer = await this.td.query({ "@type": "getActiveSessions" });
      if (isLatest()) this.show(answer.sessions);
    } catch (error) {
      if (!isLatest()) return;
      if (this.state === "loaded") throw error;
      this.error = error;
      this.setState("failed");
    }
  }

  /** Fails when Telegram refuses, as `endOthers` does. */
  end({ id }: session): Promise<void> {
    return this.forget([id], this.td.query({ "@type": "terminateSession", session_id: id }));
  }

  endOthers(): Promise<void> {
    const ids = this.others.map(({ id }) => id);
    return this.forget(ids, this.td.query({ "@type": "terminateAllOtherSessions" }));
  }

  private async forget(ids: readonly string[], request: Promise<unknown>): Promise<void> {
    this.setEnding([...this.ending, ...ids]);
    try {
      await request;
      for (const id of ids) this.ended.add(id);
      this.show(this.current ? [this.current, ...this.others] : this.others);
    } catch (error) {
      // Telegram refuses also to end what another device has ended.
      await this.load().catch(() => {});
      if (this.others.some(({ id }) => ids.includes(id))) throw error;
    } finally {
      this.setEnding([...this.ending].filter((id) => !ids.includes(id)));
    }
  }

  private setEnding(ids: readonly string[]): void {
    this.ending = new Set(ids);
    this.notifyListeners();
  }

  private show(all: readonly session[]): void {
    this.current = all.find(({ is_current }) => is_current);
    this.others = all.filter(({ id, is_current }) => !is_current && !this.ended.has(id));
    this.setState("loaded");
  }

  private setState(state: typeof this.state): void {
    this.state = state;
    this.notifyListeners();
  }
}
