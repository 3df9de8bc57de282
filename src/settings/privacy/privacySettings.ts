import type { UserPrivacySetting } from "../../../protocol/generated/td.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { KeptSettings } from "../kept/KeptSettings.ts";
import { type PrivacyChoice, PrivacyVisibility } from "./PrivacyVisibility.ts";

/** Whom one of Telegram's privacy settings lets in. */
export function privacySettings(
  td: Pick<TdAccount, "query" | "updates">,
  name: UserPrivacySetting["@type"],
): KeptSettings<PrivacyChoice> {
  const setting = { "@type": name };
  return new KeptSettings<PrivacyChoice>(td, {
    async load() {
      const { rules } = await td.query({ "@type": "getUserPrivacySettingRules", setting });
      return PrivacyVisibility.fromRules(rules);
    },
    send: (choice) =>
      td.query({
        "@type": "setUserPrivacySettingRules",
        setting,
        rules: { "@type": "userPrivacySettingRules", rules: PrivacyVisibility.toRules(choice) },
      }),
    read: (update) =>
      update["@type"] === "updateUserPrivacySettingRules" && update.setting["@type"] === name
        ? PrivacyVisibility.fromRules(update.rules.rules)
        : undefined,
  });
}
