import { expect, test } from "vitest";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { suggestedStatuses } from "./suggestedStatuses.ts";

const emoji = (...custom_emoji_ids: string[]) => ({ "@type": "emojiStatusCustomEmojis", custom_emoji_ids });

/** Refuses what it has no answer for. */
function telegramWith(themed: object | undefined, standard: object | undefined) {
  const answers: Record<string, unknown> = {
    getThemedEmojiStatuses: themed,
    getDefaultEmojiStatuses: standard,
  };
  // Being async, it turns the throw into a rejected promise, which the catch in suggestedStatuses
  // relies on.
  const query = async (request: { "@type": string }) => {
    const answer = answers[request["@type"]];
    if (!answer) throw new Error("REFUSED");
    return answer;
  };
  return { query } as unknown as TdAccount;
}

// In the first case the repeated id stays once, "0" goes, and "9" is never asked for since the
// themed list isn't empty.
test.each([
  // Too long for an ordinary number.
  [emoji("5368324170671202286", "0", "7", "5368324170671202286"), emoji("9"), [5368324170671202286n, 7n]],
  [emoji(), emoji("9"), [9n]],
  [undefined, emoji("9"), [9n]],
  [emoji(), emoji(), []],
])("of themed statuses %o and default ones %o it suggests %o", async (themed, standard, expected) => {
  expect(await suggestedStatuses(telegramWith(themed, standard))).toEqual(expected);
});

// Whether the themed list is empty or refused, the default one is asked next, and its refusal must
// reach the caller.
test.each([[emoji()], [undefined]])("a refusal isn't taken for no statuses: %o", async (themed) => {
  await expect(suggestedStatuses(telegramWith(themed, undefined))).rejects.toThrow("REFUSED");
});
