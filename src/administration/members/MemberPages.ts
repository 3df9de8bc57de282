import type { chatMembers, SupergroupMembersFilter$Input } from "../../../protocol/generated/td.ts";
import { PagedList } from "../../base/PagedList.ts";
import { currentLocalization } from "../../l10n/currentLocalization.ts";
import type { Account } from "../../models/Account.ts";
import type { Group } from "../../people/Group.ts";
import { type GroupMember, parseMembers, sortMembers } from "./GroupMember.ts";

const pageSize = 200;

/** The members of a group or channel whom a search finds, or all of them. */
export class MemberPages extends PagedList<GroupMember> {
  /** 0 until the first page is here. */
  count = 0;
  private offset = 0;
  private readonly known = new Set<number>();

  constructor(
    private readonly account: Pick<Account, "td" | "people">,
    private readonly group: Group | undefined,
    private readonly query = "",
  ) {
    super();
  }

  /** Somebody is no member any more. */
  remove(userId: number): void {
    if (!this.known.delete(userId)) return;
    this.items = this.items.filter((member) => member.userId !== userId);
    this.count = Math.max(0, this.count - 1);
    // Those who follow move up.
    this.offset -= 1;
    this.notifyListeners();
  }

  protected async loadPage() {
    const { group } = this;
    if (!group) return { items: [], isLast: true };
    return group["@type"] === "basicGroup" ? this.loadBasicGroup(group.id) : this.loadSupergroup(group.id);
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
    return { items: this.sort(this.unknownOf(items)), isLast: true };
  }

  /** Who runs the group comes first; the others follow in Telegram's order, unless one page holds them all. */
  private async loadSupergroup(supergroup_id: number) {
    const isFirst = this.offset === 0;
    const ask = (filter: SupergroupMembersFilter$Input, offset: number): Promise<chatMembers> =>
      this.account.td.query({
        "@type": "getSupergroupMembers",
        supergroup_id,
        filter,
        offset,
        limit: pageSize,
      });
    const filter: SupergroupMembersFilter$Input = this.query
      ? { "@type": "supergroupMembersFilterSearch", query: this.query }
      : { "@type": "supergroupMembersFilterRecent" };
    const [page, leaders] = await Promise.all([
      ask(filter, this.offset),
      isFirst && !this.query ? ask({ "@type": "supergroupMembersFilterAdministrators" }, 0) : undefined,
    ]);
    this.offset += page.members.length;
    this.count = page.total_count;
    const isLast = page.members.length === 0 || this.offset >= page.total_count;
    const first = this.sort(this.unknownOf(parseMembers(leaders?.members ?? [])));
    const items = [...first, ...this.unknownOf(parseMembers(page.members))];
    return { items: isFirst && isLast ? this.sort(items) : items, isLast };
  }

  /** Pages overlap when somebody joins meanwhile. */
  private unknownOf(members: readonly GroupMember[]): readonly GroupMember[] {
    const unknown = members.filter(({ userId }) => !this.known.has(userId));
    for (const { userId } of unknown) this.known.add(userId);
    return unknown;
  }

  private sort(members: readonly GroupMember[]): readonly GroupMember[] {
    return sortMembers(members, this.account.people, currentLocalization.value.tag);
  }
}
