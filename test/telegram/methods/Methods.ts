import type { Answer, MethodName, Query } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";

/** Answers calls. Users and chats that an answer names needn't be added to it. */
export type Methods = {
  readonly [Name in MethodName]?: (
    account: TelegramAccount,
    query: Query<Name>,
  ) => Answer<Name> | Promise<Answer<Name>>;
};
