/** What concerns one account: that account, or the error that a request of it ended with. */
export interface Owned {
  readonly clientId?: number;
}

interface News {
  readonly clientId: number | undefined;
  readonly tell: () => void;
}

/**
 * Whoever looks at what an overlay covers. They are told things once they can see them, and of an account only while
 * that one is shown: under the lock, during a call or behind another account, news wait for their user.
 */
export class Audience {
  isThere = true;
  /** Whose things are shown; whoever there is before that is known. */
  private account: Owned = {};
  private waiting: readonly News[] = [];

  /** Without an owner it concerns the account that is shown. */
  tell(tell: () => void, owner?: Owned): void {
    const clientId = owner?.clientId ?? this.account.clientId;
    // Behind the empty account goes on another one, which this may come from.
    if (owner?.clientId === undefined && clientId === 0) return;
    this.waiting = [...this.waiting, { clientId, tell }];
    this.deliver();
  }

  look(isThere: boolean): void {
    this.isThere = isThere;
    this.deliver();
  }

  show(account: Owned): void {
    this.account = account;
    this.deliver();
  }

  private deliver(): void {
    if (!this.isThere) return;
    const { clientId: shown } = this.account;
    const isDue = ({ clientId }: News) => shown === undefined || clientId === shown;
    const due = this.waiting.filter(isDue);
    this.waiting = this.waiting.filter((news) => !isDue(news));
    for (const { tell } of due) tell();
  }
}
