import type { supergroup } from "../../../protocol/generated/td.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { KeptSettings } from "../../tdlib/choices/KeptSettings.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

type JoiningRules = Pick<supergroup, "join_to_send_messages" | "join_by_request">;

/** How people come into a group of the new kind or a channel. */
export const joiningRules = perAccount((td: TdAccount, supergroup_id: number) => {
  const rulesOf = ({ join_to_send_messages, join_by_request }: supergroup): JoiningRules => ({
    join_to_send_messages,
    join_by_request,
  });
  return new KeptSettings<JoiningRules>(td, `joining/${supergroup_id}`, {
    load: async () => rulesOf(await td.query({ "@type": "getSupergroup", supergroup_id })),
    async send({ join_to_send_messages, join_by_request }) {
      if (join_to_send_messages !== undefined)
        await td.query({
          "@type": "toggleSupergroupJoinToSendMessages",
          supergroup_id,
          join_to_send_messages,
        });
      if (join_by_request === undefined) return;
      // TDLib refuses it without a user, whom it leaves out when the rule is switched off.
      const guard_bot_user_id = join_by_request ? 0 : (await td.query({ "@type": "getMe" })).id;
      const rule = { supergroup_id, join_by_request, guard_bot_user_id };
      await td.query({ "@type": "toggleSupergroupJoinByRequest", ...rule });
    },
    read: (update) =>
      update["@type"] === "updateSupergroup" && update.supergroup.id === supergroup_id
        ? rulesOf(update.supergroup)
        : undefined,
    onRefused: (error) => showFailure(error, "groupManagementSetFailed"),
  });
});
