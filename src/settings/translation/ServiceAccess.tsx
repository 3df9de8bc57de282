import { Fragment } from "react";
import { Reader } from "../../base/Reader.ts";
import { useSelector } from "../../base/useSelector.ts";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsDraftRow } from "../../components/settings/SettingsDraftRow.tsx";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import { Unfinished } from "../../tdlib/Unfinished.ts";
import type { TranslationAccess } from "./TranslationController.ts";
import type { TranslationProvider } from "./TranslationProvider.ts";

interface AccessField {
  readonly name: TranslationAccess;
  readonly label: string;
  readonly isSecret?: boolean;
}

/** Services that anybody can run: the user says where theirs is. */
const fields: Partial<Record<TranslationProvider, readonly AccessField[]>> = {
  lingva: [{ name: "lingvaEndpoint", label: "URL" }],
  libreTranslate: [
    { name: "libreTranslateEndpoint", label: "URL" },
    { name: "libreTranslateApiKey", label: "summarySettingsApiKey", isSecret: true },
  ],
};

const unfinishedAccess = Unfinished.kind("translation", Reader.text);

export function ServiceAccess() {
  const { translation } = useModels();
  const { td } = useAccount();
  const provider = useSelector(translation, (model) => model.provider);
  useSelector(translation, (model) => fields[provider]?.map(({ name }) => model[name]).join("\n"));
  const shown = fields[provider];
  if (!shown) return null;
  return (
    <SettingsCard>
      {shown.map(({ name, label, isSecret }, index) => (
        <Fragment key={name}>
          {index > 0 && <InsetDivider />}
          <SettingsDraftRow
            label={label}
            type={isSecret ? "password" : "url"}
            autoComplete={isSecret ? "new-password" : "off"}
            placeholder={isSecret ? "proxyOptional" : "https://"}
            value={translation[name]}
            draft={unfinishedAccess(td, name)}
            onDone={(text) => translation.setAccess(name, text)}
          />
        </Fragment>
      ))}
    </SettingsCard>
  );
}
