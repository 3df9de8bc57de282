import type { chatMembers, SupergroupMembersFilter$Input } from "../../../protocol/generated/td.ts";
import { PagedList, type PageStart } from "../../base/PagedList.ts";
import type { Removals } from "../../base/Removals.ts";
import { currentLocalization } from "../../l10n/currentLocalization.ts";
import type { Account } from "../../models/Account.ts";
import { PeopleQuery } from "../../people/PeopleQuery.ts";
import { type GroupMember, parseMembers, sortMembers } from "./GroupMember.ts";

const pageSize = 200;
/** Up to here it is quick to look through all members for names that Telegram's own search compares in another way. */
const mostCompared = 1000;

const everybody = { "@type": "supergroupMembersFilterRecent" } as const;

/** The members of a group or channel whom a search finds, or all of them. */
export class MemberPages extends PagedList<GroupMember> {
  /** 0 until the first page is here. */
  count = 0;

  constructor(
    private readonly account: Pick<Account, "td" | "people">,
    private readonly chatId: number,
    private readonly query: string,
    removals: Removals,
  ) {
    super(removals);
    const { people } = account;
    this.connections.add(people.watchMembers(chatId, () => this.renew()));
    this.connections.add(people.renamed.listen(() => this.renew()));
  }

  override remove(userId: number): void {
    // Telegram may have told the new count before it answered.
    if (this.items.some((member) => member.userId === userId)) this.count -= 1;
    super.remove(userId);
  }

  protected override keyOf({ userId }: GroupMember): number {
    return userId;
  }

  protected async loadPage({ offset }: PageStart) {
    const group = this.account.people.group(this.chatId);
    if (!group) return { items: [], isLast: true };
    return group["@type"] === "basicGroup"
      ? this.loadBasicGroup(group.id)
      : this.loadSupergroup(group.id, offset);
  }

  /** Telegram gives all members at once, and doesn't search them. */
  private async loadBasicGroup(basic_group_id: number) {
    const { td } = this.account;
    const { members } = await td.query({ "@type": "getBasicGroupFullInfo", basic_group_id });
    const items = this.find(this.sort(parseMembers(members)));
    this.count = items.length;
    return { items, isLast: true };
  }

  /** Who runs the group comes first; the others follow in Telegram's order, unless one page holds them all. */
  private async loadSupergroup(supergroup_id: number, offset: number) {
    const isFirst = offset === 0;
    const filter: SupergroupMembersFilter$Input = this.query
      ? { "@type": "supergroupMembersFilterSearch", query: this.query }
      : everybody;
    const [page, leaders] = await Promise.all([
      this.ask(supergroup_id, filter, offset),
      isFirst && !this.query
        ? this.ask(supergroup_id, { "@type": "supergroupMembersFilterAdministrators" }, 0)
        : undefined,
    ]);
    const { length } = page.members;
    this.count = page.total_count;
    const isLast = length === 0 || offset + length >= page.total_count;
    const first = this.sort(parseMembers(leaders?.members ?? []));
    const items = [...first, ...parseMembers(page.members)];
    const others = this.query && isLast ? await this.findAmongAll(supergroup_id) : [];
    return { items: [...(isFirst && isLast ? this.sort(items) : items), ...others], length, isLast };
  }

  private ask(
    supergroup_id: number,
    filter: SupergroupMembersFilter$Input,
    offset: number,
  ): Promise<chatMembers> {
    const request = { supergroup_id, filter, offset, limit: pageSize };
    return this.account.td.query({ "@type": "getSupergroupMembers", ...request });
  }

  /** In a larger group only among those who came last. */
  private async findAmongAll(supergroup_id: number): Promise<readonly GroupMember[]> {
    const members: GroupMember[] = [];
    let offset = 0;
    let total = 0;
    do {
      const page = await this.ask(supergroup_id, everybody, offset);
      if (page.members.length === 0) break;
      members.push(...parseMembers(page.members));
      offset += page.members.length;
      total = page.total_count;
    } while (offset < total && total <= mostCompared && !this.isDisposed);
    return this.find(members);
  }

  private find(members: readonly GroupMember[]): readonly GroupMember[] {
    const { people } = this.account;
    const query = new PeopleQuery(this.query);
    return query.find(members, ({ userId }) =>
      query.likeness(people.nameOf(userId), people.person(userId)?.user),
    );
  }

  private sort(members: readonly GroupMember[]): readonly GroupMember[] {
    return sortMembers(members, this.account.people, currentLocalization.value.tag);
  }
}
