import { useEffect, useRef, useState } from "react";
import { Reader } from "../base/Reader.ts";
import { useSelector } from "../base/useSelector.ts";
import { InsetDivider } from "../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../components/settings/SettingsCard.tsx";
import { SettingsFieldRow } from "../components/settings/SettingsFieldRow.tsx";
import { SettingsPage } from "../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../components/settings/SettingsRow.tsx";
import { SettingsSection } from "../components/settings/SettingsSection.tsx";
import { SettingsSwitchRow } from "../components/settings/SettingsSwitchRow.tsx";
import { useAccount } from "../models/useAccount.ts";
import { useModels } from "../models/useModels.ts";
import { Unfinished } from "../tdlib/Unfinished.ts";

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

const unfinishedValue = Unfinished.kind("summary", Reader.text);

interface DraftRowProps extends Omit<Parameters<typeof SettingsFieldRow>[0], "onChange"> {
  onDone: (value: string) => void;
}

/**
 * A field that counts once the user leaves it, or the page: chats must not be sent to half an address, nor a key to
 * the wrong one.
 */
function DraftRow({ value, onDone, ...row }: DraftRowProps) {
  // The program may end in the middle.
  const draft = unfinishedValue(useAccount().td, row.label);
  const [typed, setTyped] = useState(draft.content);
  const tell = useRef(onDone);
  tell.current = onDone;
  const finish = () => {
    const { content } = draft;
    if (content === undefined) return;
    draft.keep(undefined);
    setTyped(undefined);
    tell.current(content);
  };
  useEffect(() => finish, []);
  return (
    <SettingsFieldRow
      {...row}
      value={typed ?? value}
      onChange={(next) => {
        setTyped(next);
        draft.keep(next);
      }}
      onBlur={finish}
      onSubmit={finish}
    />
  );
}
