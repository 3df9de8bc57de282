import { expect, it, vi } from "vitest";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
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
