import type { message } from "../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../base/Disposable.ts";
import { emptyList } from "../../base/emptyList.ts";
import { LatestRun } from "../../base/LatestRun.ts";
import type { People } from "../../people/People.ts";
import type { UnwantedMessages } from "../../people/UnwantedMessages.ts";
import { writerOf } from "../../people/writerOf.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { followMessages, type Renew } from "../../records/followMessages.ts";
import { TDParse } from "../../records/TDParse.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { MediaSearch } from "./MediaSearch.ts";
import { SharedFileState } from "./SharedFileState.ts";
import { type FileFilter, shownItems } from "./shownItems.ts";
import { hasFileFilter, tabs } from "./tabs.ts";

const typingPauseMs = 260;

interface Found {
  readonly search: MediaSearch;
  messages: readonly ChatMessage[];
}

interface SharedMediaOptions {
  readonly td: Pick<TdAccount, "query" | "updates">;
  readonly people: Pick<People, "chat" | "myId" | "nameOf">;
  readonly unwanted: Pick<UnwantedMessages, "has">;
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
  private readonly all = new Map<number, Found>();
  private readonly found = new Map<number, Found>();
  private readonly files = new Map<number, SharedFileState>();
  /** Undefined when something changed that it depends on. */
  private shown: readonly ChatMessage[] | undefined;
  private readonly typing = new LatestRun();
  /** What stands in the field isn't looked for yet. */
  private isTyping = false;
  private readonly connections = new DisposableStore();

  constructor(private readonly options: SharedMediaOptions) {
    super();
    this.tab = options.tab;
    const { updates } = options.td;
    this.connections.add(followMessages(updates, (renew) => this.renew(renew)));
    this.connections.add(
      updates.listen((update) => {
        if (update["@type"] === "updateFile" && this.files.has(update.file.id))
          this.setFile(update.file.id, SharedFileState.of(update.file));
      }),
    );
    this.load();
  }

  override dispose(): void {
    this.typing.cancel();
    this.connections.dispose();
    super.dispose();
  }

  get isGlobal(): boolean {
    return this.options.chatId === 0;
  }

  /** Another one for each tab and each text. */
  get search(): MediaSearch {
    return this.current.search;
  }

  /** Of the pages that come next. */
  get state(): MediaSearch["state"] {
    return this.isTyping ? "loading" : this.next.state;
  }

  get pageCount(): number {
    const { search, next } = this;
    return search.pageCount + (next === search ? 0 : next.pageCount);
  }

  /** Whether there is anything before the user narrows it. */
  get isEmpty(): boolean {
    return this.current.messages.length === 0 && this.query === "";
  }

  /** What the tab shows; the same list object until that changes. */
  get items(): readonly ChatMessage[] {
    if (this.shown) return this.shown;
    const found = new Set(this.query === "" ? emptyList : this.current.messages);
    this.shown = shownItems({
      kind: tabs[this.tab]!.kind,
      messages: this.candidates,
      query: this.query,
      isFound: (message) => found.has(message),
      fileFilter: hasFileFilter(this.tab) ? this.fileFilter : "all",
      stateOf: (message) => this.fileState(message),
      sourceOf: (message) => this.sourceTitle(message),
    });
    return this.shown;
  }

  select(tab: number): void {
    this.tab = tab;
    this.change();
    if (this.search.pageCount === 0) this.load();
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
      this.found.clear();
      this.change();
      if (this.search.pageCount === 0) this.load();
    });
  }

  load(): void {
    void this.next.loadMore();
  }

  sourceChatId({ chatId }: ChatMessage): number {
    return chatId || this.options.chatId;
  }

  sourceTitle(message: ChatMessage): string {
    return this.options.people.chat(this.sourceChatId(message))?.name || this.options.title;
  }

  fileState(message: ChatMessage): SharedFileState | undefined {
    return this.files.get(fileIdOf(message) ?? 0);
  }

  /** Frees the space that the message's file takes here. Fails when TDLib refuses. */
  async deleteLocalCopy(message: ChatMessage): Promise<void> {
    const fileId = fileIdOf(message);
    if (fileId === undefined) return;
    await this.options.td.query({ "@type": "deleteFile", file_id: fileId });
    const totalSize = this.files.get(fileId)?.totalSize || message.document?.size || 0;
    this.setFile(fileId, { downloadedSize: 0, totalSize, isCompleted: false, isDownloading: false });
  }

  private get current(): Found {
    return this.query === "" ? this.openedIn(this.all, "") : this.openedIn(this.found, this.query);
  }

  /** Once Telegram has found all it can, names are looked for among everything. */
  private get next(): MediaSearch {
    const { search } = this.current;
    return search.state === "complete" ? this.openedIn(this.all, "").search : search;
  }

  private openedIn(searches: Map<number, Found>, query: string): Found {
    const known = searches.get(this.tab);
    if (known) return known;
    const { td, chatId } = this.options;
    const found: Found = {
      search: new MediaSearch(td, chatId, this.tab, query, (messages) => this.add(found, messages)),
      messages: emptyList,
    };
    searches.set(this.tab, found);
    return found;
  }

  /** Telegram finds texts; names and what else this device knows are found among what is loaded. */
  private get candidates(): readonly ChatMessage[] {
    const { messages } = this.current;
    const known = this.all.get(this.tab)?.messages ?? emptyList;
    if (this.query === "" || known.length === 0) return messages;
    const keyOf = ({ chatId, id }: ChatMessage) => `${chatId}:${id}`;
    const found = new Set(messages.map(keyOf));
    const more = known.filter((message) => !found.has(keyOf(message)));
    return [...messages, ...more].sort((a, b) => b.date - a.date || b.id - a.id);
  }

  private add(found: Found, page: readonly message[]): void {
    if (this.isDisposed) return;
    for (const message of page) {
      const file = SharedFileState.fileOf(message);
      if (file) this.files.set(file.id, SharedFileState.of(file));
    }
    if (page.length > 0) found.messages = [...found.messages, ...page.flatMap((raw) => this.parse(raw))];
    this.change();
  }

  private renew(renew: Renew): void {
    for (const found of [...this.all.values(), ...this.found.values()]) {
      const messages = renew(found.messages);
      if (messages === found.messages) continue;
      found.messages = messages;
      this.change();
    }
  }

  private parse(raw: message): ChatMessage[] {
    const parsed = TDParse.message(raw);
    if (!parsed || this.options.unwanted.has(parsed)) return [];
    if (parsed.isOutgoing) return [parsed];
    const { people } = this.options;
    const { id, name } = writerOf(parsed, people.myId);
    return [{ ...parsed, senderName: id === undefined ? name : people.nameOf(id) }];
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
