import { roleOf } from "../../../people/roleOf.ts";
import type { MemberRole } from "../../../records/MemberRole.ts";
import { perAccount } from "../../../tdlib/perAccount.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { untilAnswered } from "../../../tdlib/untilAnswered.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/** The rank of a member in a chat. */
interface Rank {
  readonly role: MemberRole;
  readonly title?: string;
}

/** As they were when the chat was open last: names don't move aside for them each time. */
const lastRanks = perAccount((_: TdAccount, _chatId: number) => new Map<number, Rank>());

/** The members of one chat by their user id, asked for once each. */
export class MemberRanks {
  private readonly ranks: Map<number, Rank>;
  private readonly answered = new Set<number>();
  private readonly loading = new Map<number, Promise<void>>();

  constructor(
    private readonly state: Pick<ConversationState, "chatId" | "isDisposed">,
    private readonly td: TdAccount,
  ) {
    this.ranks = lastRanks(td, state.chatId);
  }

  /** False as long as the rank may be that of another day. */
  isAnswered(userId: number): boolean {
    return this.answered.has(userId);
  }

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
    this.answered.add(user_id);
    if (!member && this.ranks.has(user_id)) return;
    this.ranks.set(user_id, {
      role: roleOf(member?.status),
      title: member?.tag?.trim() || undefined,
    });
  }
}
