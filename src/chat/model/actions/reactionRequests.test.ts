import { expect, it, vi } from "vitest";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import { giveReaction } from "./reactionRequests.ts";

it.each([false, true])(
  "gives a reaction in Telegram's spelling; only for Premium users: %s",
  async (needs_premium) => {
    const type = { "@type": "reactionTypeEmoji", emoji: "🕊" } as const;
    const answer = { top_reactions: [{ type, needs_premium }], recent_reactions: [], popular_reactions: [] };
    const query = vi.fn();
    const td = { ask: async () => answer, query } as unknown as TdAccount;
    await giveReaction(td, 1, 2, { ...type, emoji: "🕊\ufe0f" });
    expect(query).toHaveBeenCalledWith(expect.objectContaining({ reaction_type: type }));
  },
);

it("isn't misled by what TDLib still shows of a reaction that it gave up on", async () => {
  const type = { "@type": "reactionTypeEmoji", emoji: "👍" } as const;
  const answers: Record<string, object> = {
    getMessage: {
      "@type": "message",
      interaction_info: { reactions: { reactions: [{ type, total_count: 1, is_chosen: true }] } },
    },
    getMessageAddedReactions: { reactions: [], next_offset: "" },
  };
  const query = async (request: { "@type": string }) => {
    const answer = answers[request["@type"]];
    if (!answer) throw new TdError(429, "Too Many Requests: retry after 32");
    return answer;
  };
  await expect(giveReaction({ query } as unknown as TdAccount, 1, 2, type)).rejects.toThrow("retry after");
});
