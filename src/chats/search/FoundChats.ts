import { AppStrings } from "../../l10n/AppStrings.ts";
import type { Contacts } from "../../people/Contacts.ts";
import type { People } from "../../people/People.ts";
import { PeopleQuery } from "../../people/PeopleQuery.ts";
import { usernameOf } from "../../people/usernameOf.ts";
import { Questions } from "../../tdlib/Questions.ts";
import { chatLikeness } from "../model/chatLikeness.ts";
import type { ChatStore } from "../store/ChatStore.ts";
import { SearchHit } from "./SearchHit.ts";

const mostChats = 50;
const mostPublicChats = 30;
const lists = ["main", "archive"] as const;

/** The chats and people that one search finds, each once. What was found first keeps its place. */
export class FoundChats {
  private readonly found = new Map<string, SearchHit>();
  /** Who is there with a chat in which they can be written to. */
  private readonly users = new Set<number>();
  private readonly questions: Questions;
  private readonly query: PeopleQuery;
  private areChatsMissing = false;

  constructor(
    private readonly text: string,
    private readonly store: ChatStore,
    private readonly people: People,
    private readonly contacts?: Contacts,
  ) {
    this.questions = new Questions(store);
    this.query = new PeopleQuery(text);
  }

  get hits(): readonly SearchHit[] {
    return [...this.found.values()];
  }

  /** Not everybody could be asked, so there may be more. */
  get hasFailed(): boolean {
    return this.questions.hasFailed || this.areChatsMissing || (this.contacts?.hasFailed ?? false);
  }

  /** Among the names that the program knows, the best first. */
  lookHere(): void {
    const { query, store, people } = this;
    const chats = [
      ...(store.savedMessages ? [store.savedMessages] : []),
      ...lists.flatMap((list) => store.list(list)),
    ].map((chat) => ({ hit: SearchHit.chat(chat), likeness: chatLikeness(query, chat, people) }));
    const archive =
      store.list("archive").length > 0 ? [{ hit: SearchHit.archive, likeness: this.archive }] : [];
    const contacts = (this.contacts?.ids ?? []).flatMap((id) => {
      const person = people.person(id);
      if (!person) return [];
      return [{ hit: SearchHit.user(person), likeness: query.likeness(person.name, person.user) }];
    });
    const known = query.find([...chats, ...archive, ...contacts], ({ likeness }) => likeness);
    this.add(known.map(({ hit }) => hit));
  }

  /** What TDLib knows by other names than the program. */
  async askLibrary(): Promise<void> {
    const { text: query, questions } = this;
    const [chats, contacts] = await Promise.all([
      questions.ask({ "@type": "searchChats", query, limit: mostChats }),
      questions.ask({ "@type": "searchContacts", query, limit: mostChats }),
    ]);
    await this.addChats((chats?.chat_ids ?? []).slice(0, mostChats));
    this.add(
      (contacts?.user_ids ?? []).flatMap((userId) => {
        const person = this.people.person(userId);
        return person ? [SearchHit.user(person)] : [];
      }),
    );
  }

  /** What only Telegram knows, and chats that weren't loaded yet. */
  async askTelegram(isWanted: () => boolean): Promise<void> {
    const { text: query, questions, store } = this;
    const username = usernameOf(query);
    const [, own, strangers, named] = await Promise.all([
      this.loadNames(isWanted),
      questions.ask({ "@type": "searchChatsOnServer", query, limit: mostChats }),
      questions.ask({ "@type": "searchPublicChats", query }),
      username ? questions.ask({ "@type": "searchPublicChat", username }) : undefined,
    ]);
    this.areChatsMissing = !lists.every((list) => store.isComplete(list));
    this.lookHere();
    await this.addChats([
      ...(own?.chat_ids ?? []),
      ...(strangers?.chat_ids ?? []).slice(0, mostPublicChats),
      ...(named ? [named.id] : []),
    ]);
  }

  private async loadNames(isWanted: () => boolean): Promise<void> {
    const { store } = this;
    // That the user's own chat can't be had is said by the other questions.
    const saved = store.openSavedMessages().catch(() => {});
    for (const list of lists) await store.loadAll(list, isWanted);
    await Promise.all([saved, this.contacts?.load()]);
  }

  /** How well the archive's row fits; it has a name of the program's own. */
  private get archive(): number {
    const names = [AppStrings.t("archivedChatsGroupAssistant"), "Archived Chats"];
    const likeness = Math.max(...names.map((name) => this.query.likeness(name)));
    return likeness > 1 ? likeness : 0;
  }

  private async addChats(chatIds: readonly number[]): Promise<void> {
    const chats = await Promise.all(chatIds.map((chatId) => this.store.request(chatId)));
    this.add(chats.flatMap((chat) => (chat ? [SearchHit.chat(chat)] : [])));
  }

  private add(hits: readonly SearchHit[]): void {
    for (const hit of hits) {
      // Whoever has only a secret chat with the user can still be written to in an ordinary one.
      const userId =
        hit.kind === "user"
          ? hit.user.id
          : hit.kind === "chat" && hit.chat.kind !== "secret"
            ? hit.chat.userId
            : undefined;
      if (this.found.has(hit.key) || (userId && this.users.has(userId))) continue;
      this.found.set(hit.key, hit);
      if (userId) this.users.add(userId);
    }
  }
}
