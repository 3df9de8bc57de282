import { Reader } from "../base/Reader.ts";
import { useSelector } from "../base/useSelector.ts";
import { InsetDivider } from "../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../components/settings/SettingsCard.tsx";
import { SettingsDraftRow } from "../components/settings/SettingsDraftRow.tsx";
import { SettingsPage } from "../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../components/settings/SettingsRow.tsx";
import { SettingsSection } from "../components/settings/SettingsSection.tsx";
import { SettingsSwitchRow } from "../components/settings/SettingsSwitchRow.tsx";
import { useAccount } from "../models/useAccount.ts";
import { useModels } from "../models/useModels.ts";
import { Unfinished } from "../tdlib/Unfinished.ts";

const unfinishedValue = Unfinished.kind("summary", Reader.text);

/** The service that summarises chats. */
export function SummarySettingsView() {
  const { summaries, platform } = useModels();
  const { td } = useAccount();
  const isOn = useSelector(summaries, (model) => model.enabled);
  const url = useSelector(summaries, (model) => model.baseUrl);
  const apiKey = useSelector(summaries, (model) => model.apiKey ?? "");
  const model = useSelector(summaries, ({ model: name }) => name);
  const hasBuiltinKey = useSelector(summaries, ({ isUsingBuiltinApiKey }) => isUsingBuiltinApiKey);
  const hasService = platform.settings.summaryUrl !== "";
  return (
    <SettingsPage title="summarySettingsTitle">
      <SettingsCard>
        <SettingsSwitchRow
          title="summarySettingsEnable"
          value={isOn}
          onChange={(value) => {
            summaries.enabled = value;
          }}
        />
      </SettingsCard>
      <SettingsSection note={hasService ? "summarySettingsHint" : "summarySettingsHintOwn"}>
        <SettingsDraftRow
          label="summarySettingsBaseUrl"
          draft={unfinishedValue(td, "summarySettingsBaseUrl")}
          value={url}
          placeholder={platform.settings.summaryUrl || "https://…/v1"}
          inputMode="url"
          onDone={(value) => {
            summaries.baseUrl = value;
          }}
        />
        <InsetDivider />
        <SettingsDraftRow
          label="summarySettingsApiKey"
          draft={unfinishedValue(td, "summarySettingsApiKey")}
          value={apiKey}
          type="password"
          placeholder={hasBuiltinKey ? "summarySettingsBuiltinKey" : "sk-…"}
          onDone={(value) => {
            // An emptied field leaves the key: "Restore defaults" removes it.
            if (value.trim()) summaries.apiKey = value;
          }}
        />
        <InsetDivider />
        <SettingsDraftRow
          label="summarySettingsModel"
          draft={unfinishedValue(td, "summarySettingsModel")}
          value={model}
          placeholder="gemma4"
          onDone={(value) => {
            summaries.model = value;
          }}
        />
      </SettingsSection>
      <SettingsCard>
        <SettingsRow
          title="summarySettingsRestoreDefaults"
          chevron={false}
          onTap={() => summaries.restoreDefaults()}
        />
      </SettingsCard>
    </SettingsPage>
  );
}
