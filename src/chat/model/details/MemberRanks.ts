import { roleOf } from "../../../people/roleOf.ts";
import type { MemberRole } from "../../../records/MemberRole.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { untilAnswered } from "../../../tdlib/untilAnswered.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/** The rank of a member in a chat. */
interface Rank {
  readonly role: MemberRole;
  readonly title?: string;
}

/** The members of one chat by their user id, asked for once each. */
export class MemberRanks {
  private readonly ranks = new Map<number, Rank>();
  private readonly loading = new Map<number, Promise<void>>();

  constructor(
    private readonly state: Pick<ConversationState, "chatId" | "isDisposed">,
    private readonly td: TdAccount,
  ) {}

  get(userId: number): Rank | undefined {
    return this.ranks.get(userId);
  }

  load(userId: number): Promise<void> {
    const loading = this.loading.get(userId) ?? this.ask(userId);
    this.loading.set(userId, loading);
    return loading;
  }

  private async ask(user_id: number): Promise<void> {
    const { chatId: chat_id } = this.state;
    const member_id = { "@type": "messageSenderUser", user_id } as const;
    const load = () => this.td.query({ "@type": "getChatMember", chat_id, member_id });
    const member = await untilAnswered(load, () => !this.state.isDisposed).catch(() => undefined);
    this.ranks.set(user_id, {
      role: roleOf(member?.status),
      title: member?.tag?.trim() || undefined,
    });
  }
}
