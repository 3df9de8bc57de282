import type { Read, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";

/** What is marked in a text that the user wrote, as everybody is told. The library dies of anything else. */
export function entitiesOfInput(
  account: TelegramAccount,
  entities: readonly Read<"MessageEntity">[] | undefined,
): Written<"Vector<MessageEntity>"> | undefined {
  return entities?.map((entity) =>
    entity._ === "inputMessageEntityMentionName"
      ? { ...entity, _: "messageEntityMentionName", user_id: account.chatOf(entity.user_id).id }
      : entity,
  );
}
