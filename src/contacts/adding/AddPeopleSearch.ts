import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { emptyList } from "../../base/emptyList.ts";
import { LatestRun } from "../../base/LatestRun.ts";
import type { Account } from "../../models/Account.ts";
import { usernameOf } from "../../people/usernameOf.ts";
import { TdError } from "../../tdlib/TdError.ts";
import type { TdAnswer, TdFunctionName, TdRequest } from "../../tdlib/TdObject.ts";
import { phoneNumberOf } from "./phoneNumberOf.ts";

export type SearchedKind = "people" | "groups";

const typingPauseMs = 400;
const mostHits = 30;

/** Finds people, or public groups and channels. Only the latest search may show anything. */
export class AddPeopleSearch extends ChangeNotifier {
  kind: SearchedKind = "people";
  text = "";
  /** Users, or chats when below 0. */
  hits: readonly number[] = emptyList;
  isSearching = false;
  /** Nothing was found, and Telegram couldn't be asked for everything. */
  hasFailed = false;
  private readonly searching = new LatestRun();

  constructor(private readonly account: Pick<Account, "td" | "chats">) {
    super();
  }

  override dispose(): void {
    this.searching.cancel();
    super.dispose();
  }

  setText(text: string): void {
    const before = this.query;
    this.text = text;
    if (this.query !== before) this.searchAfter(typingPauseMs);
    this.notifyListeners();
  }

  setKind(kind: SearchedKind): void {
    if (kind === this.kind) return;
    this.kind = kind;
    this.hits = emptyList;
    this.searchAfter(0);
    this.notifyListeners();
  }

  retry(): void {
    this.searchAfter(0);
    this.notifyListeners();
  }

  get query(): string {
    return this.text.trim();
  }

  private searchAfter(ms: number): void {
    this.searching.cancel();
    this.hasFailed = false;
    this.isSearching = this.query !== "";
    if (this.isSearching) this.searching.after(ms, (isLatest) => this.run(isLatest));
    else this.hits = emptyList;
  }

  private async run(isLatest: () => boolean): Promise<void> {
    const search = new Questions(this.account);
    const hits = await (this.kind === "people" ? search.people(this.query) : search.groups(this.query));
    if (!isLatest()) return;
    this.hits = [...new Set(hits)];
    this.hasFailed = hits.length === 0 && search.hasFailed;
    this.isSearching = false;
    this.notifyListeners();
  }
}

/** What one search asks. Answers that find nothing are no failures. */
class Questions {
  hasFailed = false;

  constructor(private readonly account: Pick<Account, "td" | "chats">) {}

  /** Contacts first, then whoever has this username or number. */
  async people(query: string): Promise<readonly number[]> {
    const phone = phoneNumberOf(query);
    const [contacts, named, called] = await Promise.all([
      this.ask({ "@type": "searchContacts", query, limit: mostHits }),
      phone ? undefined : this.named(query),
      phone && this.ask({ "@type": "searchUserByPhoneNumber", phone_number: phone, only_local: false }),
    ]);
    const namedUser = named?.type["@type"] === "chatTypePrivate" ? [named.type.user_id] : [];
    return [...(contacts?.user_ids ?? []), ...namedUser, ...(called ? [called.id] : [])];
  }

  async groups(query: string): Promise<readonly number[]> {
    const [found, named] = await Promise.all([
      this.ask({ "@type": "searchPublicChats", query }),
      this.named(query),
    ]);
    const chatIds = [...(found?.chat_ids ?? []).slice(0, mostHits), ...(named ? [named.id] : [])];
    const chats = await Promise.all(chatIds.map((chatId) => this.account.chats.request(chatId)));
    return chats.flatMap((chat) => (chat?.kind === "group" || chat?.kind === "channel" ? [chat.chatId] : []));
  }

  private async named(query: string) {
    const username = usernameOf(query);
    return username ? this.ask({ "@type": "searchPublicChat", username }) : undefined;
  }

  private async ask<K extends TdFunctionName>(request: TdRequest<K>): Promise<TdAnswer<K> | undefined> {
    try {
      return await this.account.td.query(request);
    } catch (error) {
      // Telegram says in the same way that nobody has a name and that nobody can have it.
      const isAnswer = error instanceof TdError && (error.code === 400 || error.code === 404);
      if (!isAnswer) this.hasFailed = true;
      return undefined;
    }
  }
}
