import type { failedToAddMember } from "../../protocol/generated/td.ts";
import type { Account } from "../models/Account.ts";
import { TdError } from "../tdlib/TdError.ts";
import { TdLostError } from "../tdlib/TdLostError.ts";

/** So many people go into one request; groups of the old kind take one at a time. */
const mostAtOnce = 20;

export interface NotAdded {
  readonly userId: number;
  readonly needsPremium: boolean;
  /** What Telegram answered when it refused the request. */
  readonly refusal?: unknown;
}

/** Adds people to a group or channel. Gives those who couldn't be added; fails when nobody could be asked for. */
export async function addMembers(
  { td, people }: Pick<Account, "td" | "people">,
  chatId: number,
  userIds: readonly number[],
): Promise<readonly NotAdded[]> {
  const isBasic = people.group(chatId)?.["@type"] === "basicGroup";
  const size = isBasic ? 1 : mostAtOnce;
  const notAdded: NotAdded[] = [];
  for (let start = 0; start < userIds.length; start += size) {
    const ids = userIds.slice(start, start + size);
    try {
      const { failed_to_add_members } = isBasic
        ? await td.query({ "@type": "addChatMember", chat_id: chatId, user_id: ids[0]! })
        : await td.query({ "@type": "addChatMembers", chat_id: chatId, user_ids: ids });
      notAdded.push(...failed_to_add_members.map(parse));
    } catch (refusal) {
      // Nobody refused the others: the next run asks for them.
      if (refusal instanceof TdLostError) throw refusal;
      if (TdError.saysDone(refusal)) continue;
      const isOver = refusal instanceof TdError && refusal.isLimit;
      const refused = isOver ? userIds.slice(start) : ids;
      notAdded.push(...refused.map((userId) => ({ userId, needsPremium: false, refusal })));
      if (isOver) break;
    }
  }
  const first = notAdded[0]?.refusal;
  if (notAdded.length === userIds.length && notAdded.every(({ refusal }) => refusal)) throw first;
  return notAdded;
}

function parse({ user_id, premium_would_allow_invite }: failedToAddMember): NotAdded {
  return { userId: user_id, needsPremium: premium_would_allow_invite };
}
