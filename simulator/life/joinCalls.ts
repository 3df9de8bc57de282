/*
 * Connects the line shared with other programs to the calls of the accounts in this host. News of
 * a known call goes to that call, and a ring for an unknown one creates an incoming call.
 */
import type { Account, AccountHost } from "../Account.ts";
import type { CallNews } from "../core/CallLine.ts";
import { PhoneCall } from "../state/PhoneCall.ts";

/** Rings whoever is signed in here when another program calls, and passes on what it tells of a call. */
export function joinCalls({ accounts, options: { calls: line } }: AccountHost): void {
  line?.listen((news) => {
    // Accounts without a world are dropped first, because callOf reads the world's calls.
    const signedIn = [...accounts.values()].filter(({ worldIfAny }) => worldIfAny);
    const called = signedIn.map((account) => callOf(account, news)).find((call) => call);
    if (called) called.hear(news);
    else if (news.what === "rings" && signedIn[0]) {
      // A new call goes to the first signed-in account; with none signed in, the ring gets no
      // reply.
      const { id: uniqueId, userId, isVideo, versions, key } = news;
      const call = new PhoneCall(signedIn[0], {
        uniqueId,
        userId,
        isVideo,
        versions,
        key,
        isOutgoing: false,
      });
      call.ring();
      line.send({ id: uniqueId, what: "heard" });
    }
  });
}

const callOf = (account: Account, { id }: CallNews) =>
  [...account.world.calls.values()].find(({ uniqueId }) => uniqueId === id);
