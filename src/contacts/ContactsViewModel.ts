import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import { type Disposable, DisposableStore } from "../base/Disposable.ts";
import { currentLocalization } from "../l10n/currentLocalization.ts";
import type { Account } from "../models/Account.ts";
import { NameOrder } from "../people/NameOrder.ts";
import type { ChatSummary } from "../records/ChatSummary.ts";
import type { ContactsTab } from "./ContactsTab.ts";

type ContactsAccount = Pick<Account, "chats" | "contacts" | "people">;

interface Shown {
  readonly sources: readonly unknown[];
  readonly ids: readonly number[];
}

/**
 * Whom and what the user knows, by name: contacts, joined groups and channels, bots. All of it comes from what the
 * account hears anyway; only what TDLib hasn't told of yet is asked for.
 */
export class ContactsViewModel extends ChangeNotifier {
  private readonly connections = new DisposableStore();
  private readonly orders = { groups: new NameOrder(), channels: new NameOrder(), bots: new NameOrder() };
  private readonly shown = new Map<ContactsTab, Shown>();
  private chatState: "loading" | "loaded" | "failed" = "loading";

  constructor(private readonly account: ContactsAccount) {
    super();
  }

  connect(): Disposable {
    const changed = () => this.notifyListeners();
    this.connections.add(this.account.contacts.addListener(changed));
    this.connections.add(this.account.chats.addListener(changed));
    return this;
  }

  override dispose(): void {
    this.connections.dispose();
    super.dispose();
  }

  /** Loads what a tab needs and nobody has loaded yet; tries again what failed. */
  load(tab: ContactsTab): void {
    if (tab === "friends" || tab === "bots") void this.account.contacts.load();
    if (tab !== "friends") void this.loadChats();
  }

  /** Users for friends and bots, else chats; the same object as long as the list stays as it is. */
  ids(tab: ContactsTab): readonly number[] {
    const sources = this.sourcesOf(tab);
    const old = this.shown.get(tab);
    if (old && sources.every((source, index) => source === old.sources[index])) return old.ids;
    const ids = this.find(tab);
    this.shown.set(tab, { sources, ids });
    return ids;
  }

  isLoading(tab: ContactsTab): boolean {
    const { isLoading } = this.account.contacts;
    if (tab === "friends") return isLoading;
    return this.chatState === "loading" || (tab === "bots" && isLoading);
  }

  hasFailed(tab: ContactsTab): boolean {
    const { hasFailed } = this.account.contacts;
    if (tab === "friends") return hasFailed;
    return this.chatState === "failed" || (tab === "bots" && hasFailed);
  }

  error(tab: ContactsTab): unknown {
    const { chats, contacts } = this.account;
    if (tab === "friends") return contacts.error;
    return chats.errorOf("main") ?? chats.errorOf("archive") ?? (tab === "bots" ? contacts.error : undefined);
  }

  private sourcesOf(tab: ContactsTab): readonly unknown[] {
    const { chats, contacts } = this.account;
    if (tab === "friends") return [contacts.ids];
    const lists = [chats.list("main"), chats.list("archive"), currentLocalization.value.tag];
    return tab === "bots" ? [...lists, contacts.ids] : lists;
  }

  private find(tab: ContactsTab): readonly number[] {
    const { contacts, people } = this.account;
    const isBot = (userId: number) => people.person(userId)?.isBot ?? false;
    if (tab === "friends") return contacts.ids.filter((id) => !isBot(id));
    const names = new Map<number, string>();
    if (tab === "bots") {
      for (const id of contacts.ids) if (isBot(id)) names.set(id, people.nameOf(id));
      for (const { kind, userId = 0 } of this.chats())
        if (kind === "bot") names.set(userId, people.nameOf(userId));
      return this.orders.bots.sort(names);
    }
    const kind = tab === "groups" ? "group" : "channel";
    for (const chat of this.chats()) {
      // A proxy's channel stands among the chats of people who never joined it.
      if (chat.kind === kind && people.isJoined(chat.chatId)) names.set(chat.chatId, chat.title);
    }
    return this.orders[tab].sort(names);
  }

  private *chats(): Iterable<ChatSummary> {
    yield* this.account.chats.list("main");
    yield* this.account.chats.list("archive");
  }

  private async loadChats(): Promise<void> {
    const { chats } = this.account;
    this.chatState = "loading";
    this.notifyListeners();
    const isWanted = () => !this.isDisposed;
    const areAllKnown = await Promise.all([
      chats.loadAll("main", isWanted),
      chats.loadAll("archive", isWanted),
    ]);
    this.chatState = areAllKnown.every(Boolean) ? "loaded" : "failed";
    this.notifyListeners();
  }
}
