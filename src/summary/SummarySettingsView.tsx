import { useEffect, useRef, useState } from "react";
import { useSelector } from "../base/useSelector.ts";
import { InsetDivider } from "../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../components/settings/SettingsCard.tsx";
import { SettingsFieldRow } from "../components/settings/SettingsFieldRow.tsx";
import { SettingsPage } from "../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../components/settings/SettingsRow.tsx";
import { SettingsSection } from "../components/settings/SettingsSection.tsx";
import { SettingsSwitchRow } from "../components/settings/SettingsSwitchRow.tsx";
import { useModels } from "../models/useModels.ts";

/** The service that summarises chats. */
export function SummarySettingsView() {
  const { summaries, platform } = useModels();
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
        <DraftRow
          label="summarySettingsBaseUrl"
          value={url}
          placeholder={platform.settings.summaryUrl || "https://…/v1"}
          inputMode="url"
          onDone={(value) => {
            summaries.baseUrl = value;
          }}
        />
        <InsetDivider />
        <DraftRow
          label="summarySettingsApiKey"
          value={apiKey}
          type="password"
          placeholder={hasBuiltinKey ? "summarySettingsBuiltinKey" : "sk-…"}
          onDone={(value) => {
            // An emptied field leaves the key: "Restore defaults" removes it.
            if (value.trim()) summaries.apiKey = value;
          }}
        />
        <InsetDivider />
        <DraftRow
          label="summarySettingsModel"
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

interface DraftRowProps extends Omit<Parameters<typeof SettingsFieldRow>[0], "onChange"> {
  onDone: (value: string) => void;
}

/**
 * A field that counts once the user leaves it, or the page: chats must not be sent to half an address, nor a key to
 * the wrong one.
 */
function DraftRow({ value, onDone, ...row }: DraftRowProps) {
  const [draft, setDraft] = useState<string | null>(null);
  const latest = useRef({ draft, onDone });
  latest.current = { draft, onDone };
  const finish = () => {
    const { draft: typed, onDone: tell } = latest.current;
    latest.current.draft = null;
    if (typed !== null) tell(typed);
    setDraft(null);
  };
  useEffect(
    () => () => {
      const { draft: typed, onDone: tell } = latest.current;
      if (typed !== null) tell(typed);
    },
    [],
  );
  return (
    <SettingsFieldRow {...row} value={draft ?? value} onChange={setDraft} onBlur={finish} onSubmit={finish} />
  );
}
