import type { BroadcastView } from "../../base/Broadcast.ts";
import type { TdAccount } from "../TdAccount.ts";

/**
 * Nobody tells TDLib when its connections are dead, as after a journey or a sleep: it would wait on them for minutes.
 * This makes it open new ones.
 */
export function followNetwork(
  networkChanges: BroadcastView<void>,
  client: { readonly openAccounts: readonly Pick<TdAccount, "ask">[] },
): void {
  const type = { "@type": "networkTypeOther" } as const;
  networkChanges.listen(() => {
    for (const account of client.openAccounts) void account.ask({ "@type": "setNetworkType", type });
  });
}
