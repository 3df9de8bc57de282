import { Removals } from "../../base/Removals.ts";
import { TypedSearch } from "../../base/TypedSearch.ts";
import type { Account } from "../../models/Account.ts";
import { isJoinedMemberStatus } from "../../people/Group.ts";
import { ownRights } from "../../people/ownRights.ts";
import { allTold } from "../../tdlib/choices/allTold.ts";
import { orDone } from "../../tdlib/choices/orDone.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { GroupMember } from "./GroupMember.ts";
import { MemberPages } from "./MemberPages.ts";

const removalsFrom = perAccount((_: TdAccount, __: number) => new Removals());

/** Who belongs to a group or channel, as the user reads and searches it. */
export class ChatMembers extends TypedSearch<GroupMember, MemberPages> {
  declare readonly all: MemberPages;
  readonly removals: Removals;

  constructor(
    private readonly account: Pick<Account, "td" | "people">,
    private readonly chatId: number,
  ) {
    const removals = removalsFrom(account.td, chatId);
    const find = (query: string) => new MemberPages(account, chatId, query, removals);
    super(find, find(""));
    this.removals = removals;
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
    const { td } = this.account;
    const member = {
      chat_id: this.chatId,
      member_id: { "@type": "messageSenderUser", user_id: userId },
    } as const;
    const request = td.query({
      "@type": "setChatMemberStatus",
      ...member,
      status: { "@type": "chatMemberStatusBanned" },
    });
    const isOut = async () => {
      const { status } = await td.query({ "@type": "getChatMember", ...member });
      return !isJoinedMemberStatus(status);
    };
    return this.removals.remove(userId, allTold([orDone(request, isOut)]));
  }
}
