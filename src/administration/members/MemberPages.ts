import type { chatMembers, SupergroupMembersFilter$Input } from "../../../protocol/generated/td.ts";
import { PagedList } from "../../base/PagedList.ts";
import type { Removals } from "../../base/Removals.ts";
import { currentLocalization } from "../../l10n/currentLocalization.ts";
import type { Account } from "../../models/Account.ts";
import type { Group } from "../../people/Group.ts";
import { type GroupMember, parseMembers, sortMembers } from "./GroupMember.ts";

const pageSize = 200;

/** The members of a group or channel whom a search finds, or all of them. */
export class MemberPages extends PagedList<GroupMember> {
  /** 0 until the first page is here. */
  count = 0;

  constructor(
    private readonly account: Pick<Account, "td" | "people">,
    private readonly group: Group | undefined,
    private readonly query = "",
    removals?: Removals,
  ) {
    super(removals);
  }

  override remove(userId: number): void {
    this.count = Math.max(0, this.count - 1);
    super.remove(userId);
  }

  protected override keyOf({ userId }: GroupMember): number {
    return userId;
  }

  protected async loadPage(offset: number) {
    const { group } = this;
    if (!group) return { items: [], isLast: true };
    return group["@type"] === "basicGroup"
      ? this.loadBasicGroup(group.id)
      : this.loadSupergroup(group.id, offset);
  }

  /** Telegram gives all members at once, and doesn't search them. */
  private async loadBasicGroup(basic_group_id: number) {
    const { td, people } = this.account;
    const { members } = await td.query({ "@type": "getBasicGroupFullInfo", basic_group_id });
    const wanted = this.query.toLowerCase();
    const items = parseMembers(members).filter(({ userId }) =>
      `${people.nameOf(userId)} @${people.person(userId)?.username ?? ""}`.toLowerCase().includes(wanted),
    );
    this.count = items.length;
    return { items: this.sort(items), isLast: true };
  }

  /** Who runs the group comes first; the others follow in Telegram's order, unless one page holds them all. */
  private async loadSupergroup(supergroup_id: number, offset: number) {
    const isFirst = offset === 0;
    const ask = (filter: SupergroupMembersFilter$Input, from: number): Promise<chatMembers> =>
      this.account.td.query({
        "@type": "getSupergroupMembers",
        supergroup_id,
        filter,
        offset: from,
        limit: pageSize,
      });
    const filter: SupergroupMembersFilter$Input = this.query
      ? { "@type": "supergroupMembersFilterSearch", query: this.query }
      : { "@type": "supergroupMembersFilterRecent" };
    const [page, leaders] = await Promise.all([
      ask(filter, offset),
      isFirst && !this.query ? ask({ "@type": "supergroupMembersFilterAdministrators" }, 0) : undefined,
    ]);
    const { length } = page.members;
    this.count = page.total_count;
    const isLast = length === 0 || offset + length >= page.total_count;
    const first = this.sort(parseMembers(leaders?.members ?? []));
    const items = [...first, ...parseMembers(page.members)];
    return { items: isFirst && isLast ? this.sort(items) : items, length, isLast };
  }

  private sort(members: readonly GroupMember[]): readonly GroupMember[] {
    return sortMembers(members, this.account.people, currentLocalization.value.tag);
  }
}
