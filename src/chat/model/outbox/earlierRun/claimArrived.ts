import type { TdAccount } from "../../../../tdlib/TdAccount.ts";
import { messagesOf } from "../messagesOf.ts";
import type { OutboxEntry, OutboxPart } from "../OutboxEntry.ts";
import type { OutboxList } from "../OutboxList.ts";
import { insist } from "./insist.ts";
import { OwnMessages } from "./OwnMessages.ts";
import { SentSearch } from "./SentSearch.ts";

/** By then TDLib asks by itself what it missed. */
const patienceMs = 15 * 60_000;

/**
 * The message that Telegram has though TDLib couldn't send it. No other part is taken for the same one. Fails when the
 * library dies before anybody knows.
 */
export async function claimArrived(
  td: TdAccount,
  chatId: number,
  list: OutboxList,
  entry: OutboxEntry,
  part: OutboxPart,
): Promise<number | undefined> {
  const sought = [{ ...entry, parts: [part] }];
  const own = new OwnMessages(td, chatId, true);
  own.ruleOut([...list.arrived, ...list.entries.flatMap(messagesOf)]);
  const search = new SentSearch(td, chatId, own, patienceMs);
  const find = () => search.match(sought).get(part);
  try {
    await insist(() => search.readDisk(sought));
    if (!find()) await insist(() => search.askTelegram(sought));
    // Others may have claimed theirs meanwhile.
    own.ruleOut(list.arrived);
    // The user may have deleted it, or sent it once more.
    const found = entry.parts.includes(part) ? find() : undefined;
    if (found) list.noteArrived(found.id);
    return found?.id;
  } finally {
    own.dispose();
  }
}
