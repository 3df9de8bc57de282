import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { LatestRun } from "../../base/LatestRun.ts";
import { Removals } from "../../base/Removals.ts";
import type { Account } from "../../models/Account.ts";
import { ownRights } from "../../people/ownRights.ts";
import { allTold } from "../../tdlib/choices/allTold.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { GroupMember } from "./GroupMember.ts";
import { MemberPages } from "./MemberPages.ts";

const typingPauseMs = 260;

const removalsFrom = perAccount((_: TdAccount, __: number) => new Removals());

/** Who belongs to a group or channel, as the user reads and searches it. */
export class ChatMembers extends ChangeNotifier {
  readonly all: MemberPages;
  /** All, or whom the search finds. */
  shown: MemberPages;
  /** What stands in the field isn't looked for yet. */
  isTyping = false;
  readonly removals: Removals;
  private readonly typing = new LatestRun();

  constructor(
    private readonly account: Pick<Account, "td" | "people">,
    private readonly chatId: number,
  ) {
    super();
    this.removals = removalsFrom(account.td, chatId);
    this.all = this.pages("");
    this.shown = this.all;
    void this.all.loadMore();
  }

  override dispose(): void {
    this.typing.cancel();
    this.all.dispose();
    this.shown.dispose();
    super.dispose();
  }

  /** Waits for a pause in the typing. */
  type(text: string): void {
    this.isTyping = true;
    this.notifyListeners();
    this.typing.after(typingPauseMs, () => this.search(text.trim()));
  }

  /** In groups of the old kind people may also remove whom they have brought in. */
  canRemove({ userId, role, isShielded, inviterId }: GroupMember): boolean {
    const { people } = this.account;
    const group = people.group(this.chatId);
    const isHost = group?.["@type"] === "basicGroup" && inviterId === people.myId;
    const mayRemove = ownRights(group?.status).canRestrictMembers || isHost;
    return mayRemove && !isShielded && role !== "owner" && userId !== people.myId;
  }

  /** Fails when Telegram refuses it. */
  remove(userId: number): Promise<void> {
    const request = this.account.td.query({
      "@type": "setChatMemberStatus",
      chat_id: this.chatId,
      member_id: { "@type": "messageSenderUser", user_id: userId },
      status: { "@type": "chatMemberStatusBanned" },
    });
    return this.removals.remove(userId, allTold([request]));
  }

  private search(query: string): void {
    this.isTyping = false;
    if (this.shown !== this.all) this.shown.dispose();
    this.shown = query === "" ? this.all : this.pages(query);
    this.notifyListeners();
    if (this.shown.state === "idle" && this.shown.items.length === 0) void this.shown.loadMore();
  }

  private pages(query: string): MemberPages {
    return new MemberPages(this.account, this.account.people.group(this.chatId), query, this.removals);
  }
}
