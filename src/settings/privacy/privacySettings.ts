/*
 * Connects one of Telegram's privacy settings with the kept settings that the pages show and
 * change. Rules become a visibility with exceptions on the way in, both from loading and from
 * updates, and become a list of rules again on the way out.
 */
import type { UserPrivacySetting } from "../../../protocol/generated/td.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { KeptSettings } from "../../tdlib/choices/KeptSettings.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { type PrivacyChoice, PrivacyVisibilityOption } from "./PrivacyVisibilityOption.ts";

/** Whom one of Telegram's privacy settings lets in. */
export const privacySettings = perAccount((td: TdAccount, name: UserPrivacySetting["@type"]) => {
  const setting = { "@type": name };
  return new KeptSettings<PrivacyChoice>(td, `privacy/${name}`, {
    async load() {
      const { rules } = await td.query({ "@type": "getUserPrivacySettingRules", setting });
      return PrivacyVisibilityOption.fromRules(rules);
    },
    // Uses the whole choice and not just the change, because the list of rules is sent complete:
    // built from the visibility alone it would lose the exceptions.
    send: (_, choice) =>
      td.query({
        "@type": "setUserPrivacySettingRules",
        setting,
        rules: { "@type": "userPrivacySettingRules", rules: PrivacyVisibilityOption.toRules(choice) },
      }),
    // Updates for other privacy settings give undefined and leave this one as it is.
    read: (update) =>
      update["@type"] === "updateUserPrivacySettingRules" && update.setting["@type"] === name
        ? PrivacyVisibilityOption.fromRules(update.rules.rules)
        : undefined,
    onRefused: showFailure,
  });
});
