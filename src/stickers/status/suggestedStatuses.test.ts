import { expect, test } from "vitest";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { suggestedStatuses } from "./suggestedStatuses.ts";

const emoji = (...custom_emoji_ids: string[]) => ({ "@type": "emojiStatusCustomEmojis", custom_emoji_ids });

test.each([
  // Too long for an ordinary number.
  [emoji("5368324170671202286", "0", "7", "5368324170671202286"), emoji("9"), [5368324170671202286n, 7n]],
  [emoji(), emoji("9"), [9n]],
  [undefined, emoji("9"), [9n]],
  [undefined, undefined, []],
])("of themed statuses %o and default ones %o it suggests %o", async (themed, standard, expected) => {
  const answers: Record<string, unknown> = {
    getThemedEmojiStatuses: themed,
    getDefaultEmojiStatuses: standard,
  };
  const ask = async (request: { "@type": string }) => answers[request["@type"]];
  expect(await suggestedStatuses({ ask } as unknown as TdAccount)).toEqual(expected);
});
