import type { ChatList } from "../../../../../protocol/generated/td.ts";
import type { TdAccount } from "../../../../tdlib/TdAccount.ts";
import { TdError } from "../../../../tdlib/TdError.ts";
import { insist } from "./insist.ts";

const lists: readonly ChatList[] = [{ "@type": "chatListMain" }, { "@type": "chatListArchive" }];
const page = 100;

/**
 * A library whose database was damaged begins with an empty one. It knows a chat again once it has loaded the list up to it;
 * until then it would refuse everything that is to be sent there.
 */
export async function findChat(td: TdAccount, chat_id: number): Promise<void> {
  const isMissing = async () =>
    TdError.saysGone(await td.query({ "@type": "getChat", chat_id }).catch((error: unknown) => error));
  for (const chat_list of lists) {
    let end: TdError | undefined;
    // It says by an error that there are no more.
    while (!end && (await isMissing()))
      end = await insist(async () => void (await td.query({ "@type": "loadChats", chat_list, limit: page })));
  }
}
