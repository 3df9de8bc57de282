import type { TdAccount } from "../../../../tdlib/TdAccount.ts";
import { messagesOf } from "../messagesOf.ts";
import type { OutboxEntry, OutboxPart } from "../OutboxEntry.ts";
import type { OutboxList } from "../OutboxList.ts";
import type { UnderWay } from "../UnderWay.ts";
import { OwnMessages } from "./OwnMessages.ts";
import { SentSearch } from "./SentSearch.ts";

/** Whether Telegram has a message that TDLib couldn't send. If so, no other one is taken for the same. */
export async function claimArrived(
  td: TdAccount,
  chatId: number,
  list: OutboxList,
  underWay: UnderWay,
  entry: OutboxEntry,
  part: OutboxPart,
): Promise<boolean> {
  const sought = [{ ...entry, parts: [part] }];
  const own = new OwnMessages(td, chatId);
  own.ruleOut([...list.arrived, ...list.entries.flatMap(messagesOf)]);
  const search = new SentSearch(td, chatId, own, underWay);
  const find = () => {
    own.ruleOut(own.candidates.flatMap(({ id, sending_state }) => (sending_state ? id : [])));
    return search.match(sought).get(part);
  };
  try {
    await search.readDisk(sought);
    if (!find()) await search.askTelegram(sought);
    const found = find();
    if (found) list.noteArrived(found.id);
    return found !== undefined;
  } catch {
    // It stays as not sent.
    return false;
  } finally {
    own.dispose();
  }
}
