import type { chatMember } from "../../../protocol/generated/td.ts";
import { PagedList } from "../../base/PagedList.ts";
import type { People } from "../../people/People.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

const mostShown = 20;

/** The first members of a group or channel, by their ids. */
export class MemberPreview extends PagedList<number> {
  constructor(
    private readonly chatId: number,
    private readonly td: Pick<TdAccount, "query">,
    private readonly people: People,
  ) {
    super();
    this.connections.add(people.watchMembers(chatId, () => this.renew()));
  }

  /** How many there will be, as long as nobody is here. */
  get expected(): number {
    return Math.min(this.people.memberCount(this.chatId), mostShown);
  }

  protected async loadPage() {
    return { items: usersOf(await this.ask()), isLast: true };
  }

  private async ask(): Promise<readonly chatMember[]> {
    const group = this.people.group(this.chatId);
    if (group?.["@type"] === "basicGroup") {
      const info = await this.td.query({ "@type": "getBasicGroupFullInfo", basic_group_id: group.id });
      return info.members;
    }
    const { members } = await this.td.query({
      "@type": "getSupergroupMembers",
      supergroup_id: group?.id ?? 0,
      filter: { "@type": "supergroupMembersFilterRecent" },
      offset: 0,
      limit: 30,
    });
    return members;
  }
}

function usersOf(members: readonly chatMember[]): readonly number[] {
  return members
    .slice(0, mostShown)
    .flatMap(({ member_id }) => (member_id["@type"] === "messageSenderUser" ? [member_id.user_id] : []));
}
