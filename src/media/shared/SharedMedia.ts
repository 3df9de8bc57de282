import type { message } from "../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { Disposable } from "../../base/Disposable.ts";
import { emptyList } from "../../base/emptyList.ts";
import { LatestRun } from "../../base/LatestRun.ts";
import type { Account } from "../../models/Account.ts";
import type { People } from "../../people/People.ts";
import { writerOf } from "../../people/writerOf.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { MessagePages } from "../../records/MessagePages.ts";
import { type FoundPage, searchChat } from "../../tdlib/searchChat.ts";
import { searchMessages } from "../../tdlib/searchMessages.ts";
import { SharedFileState } from "./SharedFileState.ts";
import { type FileFilter, shownItems } from "./shownItems.ts";
import { hasFileFilter, tabs } from "./tabs.ts";

const typingPauseMs = 260;
const pageSize = 80;

interface SharedMediaAccount extends Pick<Account, "td" | "unwanted"> {
  readonly people: Pick<People, "chat" | "myId" | "nameOf" | "secretChatState">;
}

interface SharedMediaOptions {
  readonly account: SharedMediaAccount;
  /** 0 for all chats. */
  readonly chatId: number;
  readonly title: string;
  readonly tab: number;
}

/** The media of one chat or of all chats, as the user looks through them. */
export class SharedMedia extends ChangeNotifier {
  tab: number;
  fileFilter: FileFilter = "all";
  private query = "";
  /** By tab, without a query: it stays while the user searches, and can be searched by what only this device knows. */
  private readonly all = new Map<number, MessagePages>();
  private readonly found = new Map<number, MessagePages>();
  private readonly files = new Map<number, SharedFileState>();
  /** Undefined when something changed that it depends on. */
  private shown: readonly ChatMessage[] | undefined;
  private readonly typing = new LatestRun();
  /** What stands in the field isn't looked for yet. */
  private isTyping = false;
  /** How many pages came, of whatever search. */
  pageCount = 0;
  private readonly updates: Disposable;

  constructor(private readonly options: SharedMediaOptions) {
    super();
    this.tab = options.tab;
    this.updates = options.account.td.updates.listen((update) => {
      if (update["@type"] === "updateFile" && this.files.has(update.file.id))
        this.setFile(update.file.id, SharedFileState.of(update.file));
    });
    void this.retry();
  }

  override dispose(): void {
    this.typing.cancel();
    this.updates.dispose();
    for (const list of [...this.all.values(), ...this.found.values()]) list.dispose();
    super.dispose();
  }

  get isGlobal(): boolean {
    return this.options.chatId === 0;
  }

  /** Another one for each tab and each text. */
  get search(): MessagePages {
    return this.query === "" ? this.openedIn(this.all, "") : this.openedIn(this.found, this.query);
  }

  /** Of the pages that come next. */
  get state(): MessagePages["state"] {
    return this.isTyping ? "loading" : this.next.state;
  }

  /** Why they can't be had. */
  get error(): unknown {
    return this.next.error;
  }

  /** Whether there is anything before the user narrows it. */
  get isEmpty(): boolean {
    return this.search.items.length === 0 && this.query === "";
  }

  /** What the tab shows; the same list object until that changes. */
  get items(): readonly ChatMessage[] {
    if (this.shown) return this.shown;
    const found = new Set(this.query === "" ? emptyList : this.search.items);
    this.shown = shownItems({
      kind: tabs[this.tab]!.kind,
      messages: this.candidates,
      query: this.query,
      isFound: (message) => found.has(message),
      fileFilter: hasFileFilter(this.tab) ? this.fileFilter : "all",
      stateOf: (message) => this.fileState(message),
      sourceOf: (message) => `${this.senderName(message)} ${this.sourceTitle(message)}`,
    });
    return this.shown;
  }

  select(tab: number): void {
    this.tab = tab;
    this.change();
    this.begin();
  }

  setFileFilter(filter: FileFilter): void {
    this.fileFilter = filter;
    this.change();
  }

  /** Waits for a pause in the typing. */
  type(text: string): void {
    this.isTyping = true;
    this.notifyListeners();
    this.typing.after(typingPauseMs, () => {
      this.isTyping = false;
      this.query = text.trim();
      for (const list of this.found.values()) list.dispose();
      this.found.clear();
      this.change();
      this.begin();
    });
  }

  retry(): Promise<void> {
    return this.next.retry();
  }

  private begin(): void {
    if (this.search.items.length === 0) void this.search.loadMore();
  }

  sourceChatId({ chatId }: ChatMessage): number {
    return chatId || this.options.chatId;
  }

  sourceTitle(message: ChatMessage): string {
    return this.options.account.people.chat(this.sourceChatId(message))?.name || this.options.title;
  }

  /** Empty for the user's own. */
  senderName(message: ChatMessage): string {
    if (message.isOutgoing) return "";
    const { people } = this.options.account;
    const { id, name = "" } = writerOf(message, people.myId);
    return id === undefined ? name : people.nameOf(id);
  }

  fileState(message: ChatMessage): SharedFileState | undefined {
    return this.files.get(fileIdOf(message) ?? 0);
  }

  /** Frees the space that the message's file takes here. Fails when TDLib refuses. */
  async deleteLocalCopy(message: ChatMessage): Promise<void> {
    const fileId = fileIdOf(message);
    if (fileId === undefined) return;
    await this.options.account.td.query({ "@type": "deleteFile", file_id: fileId });
    const totalSize = this.files.get(fileId)?.totalSize || message.document?.size || 0;
    this.setFile(fileId, { downloadedSize: 0, totalSize, isCompleted: false, isDownloading: false });
  }

  /** Once Telegram has found all it can, names are looked for among everything. */
  private get next(): MessagePages {
    const { search } = this;
    return search.state === "complete" ? this.openedIn(this.all, "") : search;
  }

  private openedIn(searches: Map<number, MessagePages>, query: string): MessagePages {
    const known = searches.get(this.tab);
    if (known) return known;
    const tab = tabs[this.tab]!;
    const question = { query, limit: pageSize, filter: { "@type": tab.filter } } as const;
    const ask = async (start: string) => {
      const page = await this.ask(question, start);
      this.pageCount += 1;
      this.learnFiles(page.messages);
      return page;
    };
    const isNews = (message: message) => {
      const isIt = query === "" && this.isInside(message) && tab.has(message.content);
      if (isIt) this.learnFiles([message]);
      return isIt;
    };
    const list = new MessagePages(this.options.account, ask, { isNews });
    list.addListener(() => this.change());
    searches.set(this.tab, list);
    return list;
  }

  private ask(question: Parameters<typeof searchMessages>[1], start: string): Promise<FoundPage> {
    const { account, chatId } = this.options;
    const { td } = account;
    return chatId === 0
      ? searchMessages(td, question, start)
      : searchChat(td, { ...question, chat_id: chatId }, start);
  }

  /** What is said in secret stands only in its own chat. */
  private isInside({ chat_id }: message): boolean {
    const { account, chatId } = this.options;
    return chatId === 0 ? account.people.secretChatState(chat_id) === undefined : chat_id === chatId;
  }

  /** Telegram finds texts; names and what else this device knows are found among what is loaded. */
  private get candidates(): readonly ChatMessage[] {
    const { items: messages } = this.search;
    const known = this.all.get(this.tab)?.items ?? emptyList;
    if (this.query === "" || known.length === 0) return messages;
    const keyOf = ({ chatId, id }: ChatMessage) => `${chatId}:${id}`;
    const found = new Set(messages.map(keyOf));
    const more = known.filter((message) => !found.has(keyOf(message)));
    return [...messages, ...more].sort((a, b) => b.date - a.date || b.id - a.id);
  }

  private learnFiles(messages: readonly message[]): void {
    for (const message of messages) {
      const file = SharedFileState.fileOf(message);
      if (file) this.files.set(file.id, SharedFileState.of(file));
    }
  }

  private setFile(fileId: number, next: SharedFileState): void {
    this.files.set(fileId, next);
    if (hasFileFilter(this.tab)) this.shown = undefined;
    this.notifyListeners();
  }

  private change(): void {
    this.shown = undefined;
    this.notifyListeners();
  }
}

function fileIdOf({ document, video }: ChatMessage): number | undefined {
  return document?.file?.id ?? video?.id;
}
