import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import type { Disposable } from "../base/Disposable.ts";
import { emptyList } from "../base/emptyList.ts";
import { FrameTask } from "../base/FrameTask.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";
import { NameOrder } from "./NameOrder.ts";
import type { People, PeopleChange } from "./People.ts";

/**
 * An account's contacts, bots among them. One request brings all of them; TDLib tells of every change. Listeners are
 * told at most once a frame.
 */
export class Contacts extends ChangeNotifier {
  private readonly names = new Map<number, string>();
  /** The names as they are sorted; undefined after a change. */
  private sortedNames: ReadonlyMap<number, string> | undefined;
  private readonly order = new NameOrder();
  private readonly publishing = new FrameTask(() => this.notifyListeners());
  private readonly subscription: Disposable;
  /** Why they can't be had. */
  error: unknown;
  private state: "unasked" | "loading" | "loaded" | "failed" = "unasked";
  private loading = Promise.resolve();

  constructor(
    private readonly td: Pick<TdAccount, "query">,
    private readonly people: People,
  ) {
    super();
    this.subscription = people.changes.listen((change) => this.follow(change));
  }

  override dispose(): void {
    this.subscription.dispose();
    this.publishing.dispose();
    super.dispose();
  }

  /** User ids in the order of the names. Nobody until all are known: the others would move under the user's finger. */
  get ids(): readonly number[] {
    if (this.isLoading) return emptyList;
    this.sortedNames ??= new Map(this.names);
    return this.order.sort(this.sortedNames);
  }

  get isLoading(): boolean {
    return this.state === "unasked" || this.state === "loading";
  }

  get hasFailed(): boolean {
    return this.state === "failed";
  }

  /** Resolves when all are known, or can't be had; after a failure it tries again. */
  load(): Promise<void> {
    if (this.state === "unasked" || this.state === "failed") this.loading = this.ask();
    return this.loading;
  }

  private async ask(): Promise<void> {
    this.state = "loading";
    this.error = undefined;
    this.publishing.schedule();
    try {
      // Each of them is announced before the answer comes.
      await this.td.query({ "@type": "getContacts" });
      this.state = "loaded";
    } catch (error) {
      this.error = error;
      this.state = "failed";
    }
    this.publishing.schedule();
  }

  private follow({ id, what }: PeopleChange): void {
    if (what !== "look" || id < 0) return;
    const person = this.people.person(id);
    const name = person?.isContact ? person.name : undefined;
    if (name === this.names.get(id)) return;
    if (name === undefined) this.names.delete(id);
    else this.names.set(id, name);
    this.sortedNames = undefined;
    this.publishing.schedule();
  }
}
