import type { chatMember } from "../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { emptyList } from "../../base/emptyList.ts";
import type { People } from "../../people/People.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

const mostShown = 20;

/** The first members of a group or channel. They are asked for anew whenever their number changes. */
export class MemberPreview extends ChangeNotifier {
  userIds: readonly number[] = emptyList;
  hasFailed = false;
  /** Why. */
  error: unknown;
  private countLoaded = -1;
  private isLoading = false;

  constructor(
    private readonly chatId: number,
    private readonly td: Pick<TdAccount, "query">,
    private readonly people: People,
  ) {
    super();
  }

  /** How many there will be, as long as nobody is here. */
  get expected(): number {
    return Math.min(this.people.memberCount(this.chatId), mostShown);
  }

  /** Loads them if somebody came or went since the last time. */
  async follow(): Promise<void> {
    const count = this.people.memberCount(this.chatId);
    if (this.isLoading || count === this.countLoaded) return;
    this.isLoading = true;
    this.countLoaded = count;
    this.hasFailed = false;
    this.notifyListeners();
    try {
      this.userIds = usersOf(await this.ask());
    } catch (error) {
      this.hasFailed = true;
      this.error = error;
    }
    this.isLoading = false;
    this.notifyListeners();
    if (!this.isDisposed && !this.hasFailed) await this.follow();
  }

  async retry(): Promise<void> {
    this.countLoaded = -1;
    await this.follow();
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
