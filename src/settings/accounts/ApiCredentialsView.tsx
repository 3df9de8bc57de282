/*
 * Edits the user's own API id and hash as a draft and writes them to the preferences on saving.
 * The draft starts from the stored configuration, is held by useUnfinished under the account's
 * key, and changes through small merges from the switch and the two fields. The header button and
 * the hash field share one submit function, which checks the draft before it is saved. With
 * isNeeded the page demands credentials: the switch starts on, and saving with it off is refused.
 */
import { useState } from "react";
import { plainDigits } from "../../base/plainDigits.ts";
import { Reader } from "../../base/Reader.ts";
import { HeaderAction } from "../../components/HeaderAction.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsFieldRow } from "../../components/settings/SettingsFieldRow.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsSection } from "../../components/settings/SettingsSection.tsx";
import { SettingsSwitchRow } from "../../components/settings/SettingsSwitchRow.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { useUnfinished } from "../../navigation/useUnfinished.ts";
import { ApiCredentialsConfig } from "../../tdlib/connection/ApiCredentialsConfig.ts";
import { Unfinished } from "../../tdlib/Unfinished.ts";

/**
 * The id stays text while it is being typed, so that the field can be empty; it becomes a number
 * when it is saved.
 */
interface Draft {
  readonly enabled: boolean;
  readonly id: string;
  readonly hash: string;
}

/**
 * Describes how a kept draft is read back, field by field. A field added to Draft needs its reader
 * here as well.
 */
const unfinishedCredentials = Unfinished.kind(
  "credentials",
  Reader.fields<Draft>({ enabled: Reader.flag, id: Reader.text, hash: Reader.text }),
);

/** TDLib reads it as a 32-bit number. */
const largestId = 2 ** 31 - 1;

/**
 * An empty id counts as Number("") = 0 and fails the first check. 2147483647 still passes,
 * 2147483648 doesn't, and a hash of nothing but spaces is refused.
 */
const isComplete = ({ id, hash }: Draft) => Number(id) > 0 && Number(id) <= largestId && hash.trim() !== "";

/** The user's own Telegram API id and hash. They count from the next start or sign-in on. */
export function ApiCredentialsView({ isNeeded = false }: Pages["apiCredentials"]["input"]) {
  const { l10n } = useL10n();
  const { td } = useAccount();
  const { preferences } = useModels().platform;
  const [isSaving, setSaving] = useState(false);
  const { enabled, apiId, apiHash } = ApiCredentialsConfig.fromPrefs(preferences);
  // A stored id of 0 stands for none and gives an empty field rather than a "0" the user would
  // have to delete.
  const form = useUnfinished<Draft>({
    initial: { enabled: enabled || isNeeded, id: apiId > 0 ? String(apiId) : "", hash: apiHash },
    kept: unfinishedCredentials(td, "own"),
    isBusy: isSaving,
  });
  const draft = form.value;
  // Merges one changed field into the draft of this render, so each field can report just its own
  // part.
  const change = (part: Partial<Draft>) => form.change({ ...draft, ...part });

  const save = async ({ enabled, id, hash }: Draft) => {
    setSaving(true);
    try {
      // With the switch off the fields go unchecked, and an empty id is saved as 0, the number
      // that the initial draft shows as an empty field.
      await ApiCredentialsConfig.save(
        new ApiCredentialsConfig({ enabled, apiId: Number(id), apiHash: hash.trim() }),
        preferences,
      );
      form.finish(true);
    } catch (error) {
      showFailure(error);
      // Reset on failure alone, so the draft stays on the page and can be submitted again.
      setSaving(false);
    }
  };

  // Switched off, there is nothing to check, and saving is how the user turns the credentials off,
  // unless they are needed.
  const canSave = draft.enabled ? isComplete(draft) : !isNeeded;
  const submit = () => {
    // The hash field calls this without passing through the button, so the button's disabled and
    // busy states are no protection here and both conditions are tested again.
    if (canSave && !isSaving) void save(draft);
  };
  return (
    <SettingsPage
      title={isNeeded ? "apiCredentialsCustomClientApi" : "apiCredentialsTitle"}
      trailing={
        <HeaderAction label="accentColorPickerSave" disabled={!canSave} isBusy={isSaving} onTap={submit} />
      }
    >
      <SettingsCard>
        <SettingsSwitchRow
          title="apiCredentialsCustomClientApi"
          value={draft.enabled}
          onChange={(enabled) => change({ enabled })}
        />
      </SettingsCard>
      <SettingsSection
        note={
          isNeeded
            ? l10n("loginTelegramApiSecretsInstructions") + l10n("loginTelegramApiPortalInstructions")
            : "apiCredentialsDescription"
        }
      >
        <SettingsFieldRow
          autoFocus={isNeeded}
          label="api_id"
          placeholder="123456"
          inputMode="numeric"
          disabled={!draft.enabled}
          value={draft.id}
          onChange={(id) => change({ id: plainDigits(id) })}
        />
        <InsetDivider />
        <SettingsFieldRow
          label="api_hash"
          placeholder="0123456789abcdef"
          disabled={!draft.enabled}
          value={draft.hash}
          onChange={(hash) => change({ hash })}
          onSubmit={submit}
        />
      </SettingsSection>
    </SettingsPage>
  );
}
