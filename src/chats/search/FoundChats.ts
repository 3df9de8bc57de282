import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../base/Disposable.ts";
import { emptyList } from "../../base/emptyList.ts";
import type { ListedItems } from "../../base/PagedList.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { Account } from "../../models/Account.ts";
import { PeopleQuery } from "../../people/PeopleQuery.ts";
import { usernameOf } from "../../people/usernameOf.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import { Questions } from "../../tdlib/Questions.ts";
import { chatLikeness } from "../model/chatLikeness.ts";
import { SearchHit } from "./SearchHit.ts";

/** Asks once it may; not at all when something else is looked for by then. */
export type WhenWanted = (ask: (isWanted: () => boolean) => Promise<void>) => Promise<void>;

const mostChats = 50;
const mostPublicChats = 30;
const lists = ["main", "archive"] as const;
/** Several chats may change at once. */
const changePauseMs = 300;

/**
 * The chats and people that one search finds, each once. What was found first keeps its place; who fits only later comes
 * after it, and a chat that the user has left goes.
 */
export class FoundChats extends ChangeNotifier implements ListedItems<SearchHit> {
  state: ListedItems<SearchHit>["state"] = "idle";
  error: unknown;
  items: readonly SearchHit[] = emptyList;
  private readonly known = new Set<string>();
  /** Who is there with a chat in which they can be written to. */
  private readonly users = new Set<number>();
  private readonly query: PeopleQuery;
  private readonly connections = new DisposableStore();
  private change: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly account: Pick<Account, "chats" | "contacts" | "people" | "td">,
    private readonly text: string,
    private readonly whenWanted: WhenWanted,
  ) {
    super();
    this.query = new PeopleQuery(text);
    const { chats, people } = account;
    this.connections.add(
      people.changes.listen(({ id, what }) => {
        const isKnown = this.users.has(id) || this.known.has(`chat ${id}`);
        if (what === "look" && !isKnown && this.query.likeness(people.nameOf(id)) > 0) this.followSoon();
      }),
    );
    this.connections.add(
      chats.addListener(() => {
        if (this.items.some((hit) => this.isLeft(hit))) this.followSoon();
      }),
    );
  }

  override dispose(): void {
    clearTimeout(this.change);
    this.connections.dispose();
    super.dispose();
  }

  async loadMore(): Promise<void> {
    if (this.state === "idle") await this.retry();
  }

  async retry(): Promise<void> {
    const { chats, contacts, td } = this.account;
    const questions = new Questions(td);
    this.state = "loading";
    this.lookHere();
    await this.askLibrary(questions);
    await this.whenWanted(async (isWanted) => {
      await this.askTelegram(questions, isWanted);
      // Not everybody could be asked, so there may be more.
      const hasFailed =
        questions.hasFailed || contacts.hasFailed || !lists.every((list) => chats.isComplete(list));
      this.error = [questions.error, contacts.error, ...lists.map((list) => chats.errorOf(list))].find(
        Boolean,
      );
      this.state = hasFailed ? "failed" : "complete";
      this.notifyListeners();
    });
  }

  private followSoon(): void {
    this.change ??= setTimeout(() => {
      this.change = undefined;
      for (const hit of this.items.filter((hit) => this.isLeft(hit))) this.remove(hit);
      this.lookHere();
    }, changePauseMs);
  }

  /** It was among the user's chats. */
  private isLeft(hit: SearchHit): boolean {
    return hit.kind === "chat" && isListed(hit.chat) && !isListed(this.account.chats.find(hit.chat.chatId));
  }

  private remove(hit: SearchHit): void {
    this.items = this.items.filter((other) => other !== hit);
    this.known.delete(hit.key);
    const userId = userOf(hit);
    if (userId) this.users.delete(userId);
  }

  /** Among the names that the program knows, the best first. */
  private lookHere(): void {
    const { query } = this;
    const { chats: store, contacts, people } = this.account;
    const chats = [
      ...(store.savedMessages ? [store.savedMessages] : []),
      ...lists.flatMap((list) => store.list(list)),
    ].map((chat) => ({ hit: SearchHit.chat(chat), likeness: chatLikeness(query, chat, people) }));
    const archive =
      store.list("archive").length > 0 ? [{ hit: SearchHit.archive, likeness: this.archive }] : [];
    const users = contacts.ids.flatMap((id) => {
      const person = people.person(id);
      if (!person) return [];
      return [{ hit: SearchHit.user(person), likeness: query.likeness(person.name, person.user) }];
    });
    const known = query.find([...chats, ...archive, ...users], ({ likeness }) => likeness);
    this.add(known.map(({ hit }) => hit));
  }

  /** What TDLib knows by other names than the program. */
  private async askLibrary(questions: Questions): Promise<void> {
    const { text: query } = this;
    const [chats, contacts] = await Promise.all([
      questions.ask({ "@type": "searchChats", query, limit: mostChats }),
      questions.ask({ "@type": "searchContacts", query, limit: mostChats }),
    ]);
    await this.addChats((chats?.chat_ids ?? []).slice(0, mostChats));
    this.add(
      (contacts?.user_ids ?? []).flatMap((userId) => {
        const person = this.account.people.person(userId);
        return person ? [SearchHit.user(person)] : [];
      }),
    );
  }

  /** What only Telegram knows, and chats that weren't loaded yet. */
  private async askTelegram(questions: Questions, isWanted: () => boolean): Promise<void> {
    const { text: query } = this;
    const username = usernameOf(query);
    const [, own, strangers, named] = await Promise.all([
      this.loadNames(isWanted),
      questions.ask({ "@type": "searchChatsOnServer", query, limit: mostChats }),
      questions.ask({ "@type": "searchPublicChats", query }),
      username ? questions.ask({ "@type": "searchPublicChat", username }) : undefined,
    ]);
    this.lookHere();
    await this.addChats([
      ...(own?.chat_ids ?? []),
      ...(strangers?.chat_ids ?? []).slice(0, mostPublicChats),
      ...(named ? [named.id] : []),
    ]);
  }

  private async loadNames(isWanted: () => boolean): Promise<void> {
    const { chats: store, contacts } = this.account;
    // That the user's own chat can't be had is said by the other questions.
    const saved = store.openSavedMessages().catch(() => {});
    for (const list of lists) await store.loadAll(list, isWanted);
    await Promise.all([saved, contacts.load()]);
  }

  /** How well the archive's row fits; it has a name of the program's own. */
  private get archive(): number {
    const names = [AppStrings.t("archivedChatsGroupAssistant"), "Archived Chats"];
    const likeness = Math.max(...names.map((name) => this.query.likeness(name)));
    return likeness > 1 ? likeness : 0;
  }

  private async addChats(chatIds: readonly number[]): Promise<void> {
    const chats = await Promise.all(chatIds.map((chatId) => this.account.chats.request(chatId)));
    this.add(chats.flatMap((chat) => (chat ? [SearchHit.chat(chat)] : [])));
  }

  private add(hits: readonly SearchHit[]): void {
    const added = hits.filter((hit) => {
      const userId = userOf(hit);
      if (this.known.has(hit.key) || (userId && this.users.has(userId))) return false;
      this.known.add(hit.key);
      if (userId) this.users.add(userId);
      return true;
    });
    if (added.length > 0) this.items = [...this.items, ...added];
    this.notifyListeners();
  }
}

const isListed = (chat: ChatSummary | undefined) =>
  chat !== undefined && (chat.mainOrder > 0n || chat.archiveOrder > 0n);

/** With whom one can write there. Whoever has only a secret chat with the user still can in an ordinary one. */
function userOf(hit: SearchHit): number | undefined {
  if (hit.kind === "user") return hit.user.id;
  return hit.kind === "chat" && hit.chat.kind !== "secret" ? hit.chat.userId : undefined;
}
