import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { outboxMemory } from "./ChatOutbox.ts";
import { localPaths } from "./localContent.ts";

/** Whether something that the account still has to send, or may send again, needs the file. */
export function isInOutbox(td: TdAccount, path: string): boolean {
  return outboxMemory
    .conversationsOf(td)
    .flatMap(({ chatId }) => outboxMemory.get(td, chatId)?.entries ?? [])
    .some(({ parts }) => parts.some(({ content }) => localPaths(content).includes(path)));
}
