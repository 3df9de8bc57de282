import { showFailure } from "../../components/overlay/showFailure.ts";
import { KeptSettings } from "../../tdlib/choices/KeptSettings.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

/** After how many days without use a session ends by itself. */
export const inactivitySettings = perAccount(
  (td: TdAccount) =>
    new KeptSettings<{ days: number }>(td, "inactivity", {
      load: async () => ({
        days: (await td.query({ "@type": "getActiveSessions" })).inactive_session_ttl_days,
      }),
      send: ({ days }) => td.query({ "@type": "setInactiveSessionTtl", inactive_session_ttl_days: days }),
      onRefused: showFailure,
    }),
);
