import { plainLetters } from "../../base/names/plainLetters.ts";
import type { MessageMusic } from "../../records/MessageMedia.ts";
import { TDParse } from "../../records/TDParse.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

const named = /(?:music|音乐)\s*[:：]\s*(.+)/i;

/** The piece that people name in their own words, as in "Music: Slow Ferry"; empty when they don't. */
export function musicNamedIn(bio: string): string {
  return named.exec(bio)?.[1]?.trim() ?? "";
}

/** The piece of that name in the account's own chats. Another one that only mentions it doesn't count. */
export async function findNamedMusic(
  td: Pick<TdAccount, "ask">,
  name: string,
): Promise<MessageMusic | undefined> {
  const found = await td.ask({
    "@type": "searchMessages",
    query: name,
    limit: 1,
    filter: { "@type": "searchMessagesFilterAudio" },
  });
  const wanted = plainLetters(name);
  return (found ? TDParse.messages(found) : [])
    .map(({ music }) => music)
    .find((music) => music?.file && wanted.includes(plainLetters(music.title)));
}
