import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { LatestRun } from "../../../base/LatestRun.ts";
import { showToast } from "../../../components/overlay/showToast.ts";
import type { Account } from "../../../models/Account.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { ChatSummary } from "../../../records/ChatSummary.ts";
import { TDParse } from "../../../records/TDParse.ts";

const typingMs = 350;

/** Looks for music in all chats of an account while the user types. */
export class AudioSearch extends ChangeNotifier {
  query = "";
  isLoading = false;
  /** The last search failed; what an earlier one found is still there. */
  hasFailed = false;
  results: readonly ChatMessage[] = [];
  private readonly chats = new Map<number, ChatSummary | undefined>();
  private readonly searching = new LatestRun();

  constructor(private readonly account: Pick<Account, "chats" | "td">) {
    super();
  }

  override dispose(): void {
    this.searching.cancel();
    super.dispose();
  }

  /** The chat that a message was found in, once it is known. */
  chatOf({ chatId = 0 }: ChatMessage): ChatSummary | undefined {
    return this.chats.get(chatId);
  }

  type(query: string): void {
    this.query = query;
    this.searching.cancel();
    if (query.trim() === "") {
      this.isLoading = false;
      this.hasFailed = false;
      this.results = [];
    } else {
      this.isLoading = true;
      this.searching.after(typingMs, () => this.search());
    }
    this.notifyListeners();
  }

  /** Doesn't wait for the user to go on typing. */
  async search(): Promise<void> {
    const query = this.query.trim();
    if (query !== "") await this.searching.begin((isLatest) => this.show(query, isLatest));
  }

  private async show(query: string, isLatest: () => boolean): Promise<void> {
    this.isLoading = true;
    this.hasFailed = false;
    this.notifyListeners();
    const found = await this.find(query).catch(() => undefined);
    if (!isLatest()) return;
    this.isLoading = false;
    this.hasFailed = found === undefined;
    if (found) this.results = found;
    else showToast("audioSearchFailed");
    this.notifyListeners();
    for (const chatId of new Set(found?.map((message) => message.chatId!))) void this.nameChat(chatId);
  }

  private async find(query: string): Promise<ChatMessage[]> {
    const answer = await this.account.td.query({
      "@type": "searchMessages",
      chat_list: { "@type": "chatListMain" },
      query,
      offset: "",
      limit: 50,
      filter: { "@type": "searchMessagesFilterAudio" },
      min_date: 0,
      max_date: 0,
    });
    return TDParse.messages(answer).filter(({ chatId, music }) => chatId !== undefined && music);
  }

  private async nameChat(chatId: number): Promise<void> {
    if (this.chats.has(chatId)) return;
    this.chats.set(chatId, undefined);
    this.chats.set(chatId, await this.account.chats.request(chatId));
    this.notifyListeners();
  }
}
