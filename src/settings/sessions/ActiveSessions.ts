import type { session } from "../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { emptyList } from "../../base/emptyList.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

/** Where the account is signed in. */
export class ActiveSessions extends ChangeNotifier {
  static readonly of = perAccount((td: TdAccount) => td.resources.add(new ActiveSessions(td)));

  state: "loading" | "failed" | "known" = "loading";
  /** Why they couldn't be loaded. */
  error: unknown;
  current: session | undefined;
  others: readonly session[] = emptyList;
  private latestLoad = 0;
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
    this.latestLoad += 1;
    const load = this.latestLoad;
    if (this.state === "failed") this.setState("loading");
    try {
      const answer = await this.td.query({ "@type": "getActiveSessions" });
      if (load === this.latestLoad) this.show(answer.sessions);
    } catch (error) {
      if (load !== this.latestLoad) return;
      if (this.state === "known") throw error;
      this.error = error;
      this.setState("failed");
    }
  }

  /** Fails when Telegram refuses, as `endOthers` does. */
  async end({ id }: session): Promise<void> {
    await this.td.query({ "@type": "terminateSession", session_id: id });
    this.forget([id]);
  }

  async endOthers(): Promise<void> {
    await this.td.query({ "@type": "terminateAllOtherSessions" });
    this.forget(this.others.map(({ id }) => id));
  }

  private forget(ids: readonly string[]): void {
    for (const id of ids) this.ended.add(id);
    this.show(this.current ? [this.current, ...this.others] : this.others);
  }

  private show(all: readonly session[]): void {
    this.current = all.find(({ is_current }) => is_current);
    this.others = all.filter(({ id, is_current }) => !is_current && !this.ended.has(id));
    this.setState("known");
  }

  private setState(state: typeof this.state): void {
    this.state = state;
    this.notifyListeners();
  }
}
