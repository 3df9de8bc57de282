import type { Disposable } from "../../base/Disposable.ts";
import { LatestList } from "../../base/LatestList.ts";
import { LatestRun } from "../../base/LatestRun.ts";
import { delay } from "../../base/timing.ts";
import type { Account } from "../../models/Account.ts";
import { FoundChats, type WhenWanted } from "./FoundChats.ts";
import { FoundMessages } from "./FoundMessages.ts";
import type { SearchHit } from "./SearchHit.ts";
import type { SearchTab } from "./SearchTab.ts";

/** Whoever types faster than Telegram answers makes it wait for a pause: it limits how often one may search. */
const typingPauseMs = 150;

/** What the search screen looks for, in each of its tabs. */
export class SearchViewModel implements Disposable {
  private readonly lists = new Map<SearchTab, LatestList<SearchHit>>();
  private readonly searching = new LatestRun();
  /** Searches that Telegram hasn't answered. */
  private unanswered = 0;

  constructor(private readonly account: Pick<Account, "chats" | "contacts" | "people" | "td" | "unwanted">) {}

  dispose(): void {
    this.searching.cancel();
    for (const list of this.lists.values()) list.dispose();
  }

  found(tab: SearchTab): LatestList<SearchHit> {
    const known = this.lists.get(tab);
    if (known) return known;
    const list = new LatestList<SearchHit>();
    this.lists.set(tab, list);
    return list;
  }

  search(text: string, tab: SearchTab): void {
    const query = text.trim();
    const isWanted = this.searching.next();
    const whenWanted: WhenWanted = async (ask) => {
      if (this.unanswered > 0) await delay(typingPauseMs);
      if (!isWanted()) return;
      this.unanswered += 1;
      await ask(isWanted);
      this.unanswered -= 1;
    };
    const found = this.found(tab);
    if (tab !== "chats") {
      found.leave();
      void whenWanted(() => found.ask(new FoundMessages(this.account, query, tab)));
    } else if (query === "") found.clear();
    else void found.ask(new FoundChats(this.account, query, whenWanted));
  }
}
