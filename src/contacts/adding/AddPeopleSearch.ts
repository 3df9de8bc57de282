import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { emptyList } from "../../base/emptyList.ts";
import { LatestRun } from "../../base/LatestRun.ts";
import type { Account } from "../../models/Account.ts";
import { PeopleQuery } from "../../people/PeopleQuery.ts";
import { usernameOf } from "../../people/usernameOf.ts";
import { Questions } from "../../tdlib/Questions.ts";
import { findContacts } from "../picker/findContacts.ts";
import { phoneNumberOf } from "./phoneNumberOf.ts";

export type SearchedKind = "people" | "groups";

const typingPauseMs = 400;
const mostHits = 30;

type SearchedAccount = Pick<Account, "chats" | "contacts" | "people" | "td">;

/** Finds people, or public groups and channels. Only the latest search may show anything. */
export class AddPeopleSearch extends ChangeNotifier {
  kind: SearchedKind = "people";
  text = "";
  /** Users, or chats when below 0. */
  hits: readonly number[] = emptyList;
  isSearching = false;
  /** Nothing was found, and Telegram couldn't be asked for everything. */
  hasFailed = false;
  error: unknown;
  private readonly searching = new LatestRun();

  constructor(private readonly account: SearchedAccount) {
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
    const search = new Finder(this.account);
    const hits = await (this.kind === "people" ? search.people(this.query) : search.groups(this.query));
    if (!isLatest()) return;
    this.hits = [...new Set(hits)];
    this.hasFailed = hits.length === 0 && search.questions.hasFailed;
    this.error = search.questions.error;
    this.isSearching = false;
    this.notifyListeners();
  }
}

/** Those who fit what was typed. */
class Finder {
  readonly questions: Questions;

  constructor(private readonly account: SearchedAccount) {
    this.questions = new Questions(account.td);
  }

  /** Contacts first, then whoever has this username or number. */
  async people(query: string): Promise<readonly number[]> {
    const { contacts, people } = this.account;
    const phone = phoneNumberOf(query);
    const [, known, named, called] = await Promise.all([
      contacts.load(),
      this.questions.ask({ "@type": "searchContacts", query, limit: mostHits }),
      phone ? undefined : this.named(query),
      phone &&
        this.questions.ask({ "@type": "searchUserByPhoneNumber", phone_number: phone, only_local: false }),
    ]);
    const namedUser = named?.type["@type"] === "chatTypePrivate" ? [named.type.user_id] : [];
    return [
      ...findContacts(contacts.ids, query, people),
      ...(known?.user_ids ?? []),
      ...namedUser,
      ...(called ? [called.id] : []),
    ];
  }

  /** Those of others first: the user's own are no news, but they do exist. */
  async groups(text: string): Promise<readonly number[]> {
    const { chats: store, people } = this.account;
    const [found, named] = await Promise.all([
      this.questions.ask({ "@type": "searchPublicChats", query: text }),
      this.named(text),
    ]);
    const chatIds = [...(found?.chat_ids ?? []).slice(0, mostHits), ...(named ? [named.id] : [])];
    const chats = await Promise.all(chatIds.map((chatId) => store.request(chatId)));
    const query = new PeopleQuery(text);
    const own = query.find([...store.list("main"), ...store.list("archive")], (chat) =>
      query.likeness(chat.title, people.group(chat.chatId)),
    );
    return [...chats, ...own].flatMap((chat) =>
      chat?.kind === "group" || chat?.kind === "channel" ? [chat.chatId] : [],
    );
  }

  private async named(query: string) {
    const username = usernameOf(query);
    return username ? this.questions.ask({ "@type": "searchPublicChat", username }) : undefined;
  }
}
