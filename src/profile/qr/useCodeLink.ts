import { useEffect } from "react";
import { startWait } from "../../base/passedTime.ts";
import { useLoaded } from "../../base/useLoaded.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Person } from "../../people/Person.ts";
import { usePeople } from "../../people/usePeople.ts";
import { TDParse } from "../../records/TDParse.ts";
import { telegramLink } from "../../tdlib/telegramLink.ts";

export interface CodeLink {
  /** Undefined until it is known; empty when there is none. */
  readonly url?: string;
  readonly hasFailed: boolean;
  readonly reload: () => void;
}

/** Where others find the signed-in user. Without a public name that is a link for a while, so it is renewed. */
export function useOwnLink(me: Person | undefined): CodeLink {
  const { td } = useAccount();
  const { value, hasFailed, reload } = useLoaded(() => td.query({ "@type": "getUserLink" }));
  const lifeTime = value?.expires_in ?? 0;
  useEffect(() => {
    if (lifeTime === 0) return;
    const wait = startWait(lifeTime * 1000, reload);
    return () => wait.dispose();
  }, [value, lifeTime, reload]);
  const url = me?.username
    ? telegramLink(me.username)
    : (value?.url ?? (hasFailed ? plainLink(me) : undefined));
  return { url: me && url, hasFailed: false, reload: () => void reload() };
}

const plainLink = (me: Person | undefined) => me && `tg://user?id=${me.id}`;

/** The public link of a group or channel, else the one that invites to it. */
export function useGroupLink(chatId: number): CodeLink {
  const { people } = useAccount();
  const group = usePeople(chatId, () => people.group(chatId));
  const info = usePeople(chatId, () => people.groupInfo(chatId));
  const username = group?.["@type"] === "supergroup" ? TDParse.primaryUsername(group) : undefined;
  const { hasFailed, reload } = useLoaded(async () => {
    if (!group || username) return;
    if (!(await people.loadGroupInfo(chatId))) throw new Error("The group can't be had");
  });
  const invitation = info && (info.invite_link?.invite_link ?? "");
  const url = username ? telegramLink(username) : group ? invitation : "";
  return { url, hasFailed: hasFailed && url === undefined, reload: () => void reload() };
}
