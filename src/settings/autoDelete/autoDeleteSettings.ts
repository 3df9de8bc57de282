import { showFailure } from "../../components/overlay/showFailure.ts";
import { KeptSettings } from "../../tdlib/choices/KeptSettings.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

/** After how many seconds messages vanish from chats that are begun from now on; 0 for never. */
export const autoDeleteSettings = perAccount(
  (td: TdAccount) =>
    new KeptSettings<{ time: number }>(td, "autoDelete", {
      load: async () => ({ time: (await td.query({ "@type": "getDefaultMessageAutoDeleteTime" })).time }),
      send: ({ time }) =>
        td.query({
          "@type": "setDefaultMessageAutoDeleteTime",
          message_auto_delete_time: { "@type": "messageAutoDeleteTime", time },
        }),
      onRefused: showFailure,
    }),
);
