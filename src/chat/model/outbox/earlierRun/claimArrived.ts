import type { TdAccount } from "../../../../tdlib/TdAccount.ts";
import type { OutboxEntry, OutboxPart } from "../OutboxEntry.ts";
import type { OutboxList } from "../OutboxList.ts";
import { matchSent, serverIdBefore } from "./matchSent.ts";
import { OwnMessages } from "./OwnMessages.ts";
import { sourcesOf } from "./sourcesOf.ts";

/** Whether Telegram has a message that TDLib couldn't send. If so, no other one is taken for the same. */
export async function claimArrived(
  td: TdAccount,
  chatId: number,
  list: OutboxList,
  entry: OutboxEntry,
  part: OutboxPart,
): Promise<boolean> {
  const sought = [{ ...entry, parts: [part] }];
  const own = new OwnMessages(td, chatId);
  try {
    const sources = await sourcesOf(td, sought);
    const after = serverIdBefore(entry);
    if (!(await own.readLocal(after))) await own.readRemote(after);
    const arrived = own.except(list.arrived).filter(({ sending_state }) => !sending_state);
    const found = matchSent(td.clock, sought, sources, arrived, own.waited).get(part);
    if (found) list.noteArrived(found.id);
    return found !== undefined;
  } catch {
    // It stays as not sent.
    return false;
  } finally {
    own.dispose();
  }
}
