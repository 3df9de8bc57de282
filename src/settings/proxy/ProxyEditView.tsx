import { classNames } from "../../base/classNames.ts";
import { plainDigits } from "../../base/plainDigits.ts";
import { useSelector } from "../../base/useSelector.ts";
import { Choices } from "../../components/controls/Choices.tsx";
import { HeaderAction } from "../../components/HeaderAction.tsx";
import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsDangerCard } from "../../components/settings/SettingsDangerCard.tsx";
import { SettingsFieldRow } from "../../components/settings/SettingsFieldRow.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { useClosePage, usePageModel } from "../../navigation/usePage.ts";
import { type ProxyKind, proxyKindNames } from "../../tdlib/connection/ProxyConfig.ts";
import text from "../../theme/text.module.css";
import { ProxyEditState, type ProxyFields } from "./ProxyEditState.ts";
import styles from "./ProxyEditView.module.css";

interface Field {
  readonly name: Exclude<keyof ProxyFields, "kind">;
  readonly label: string;
  readonly hint?: string;
}

const addressFields: readonly Field[] = [
  { name: "server", label: "proxyServer", hint: "proxyHostOrIp" },
  { name: "port", label: "proxyPort", hint: "1080" },
];

const accessFields: Readonly<Record<ProxyKind, readonly Field[]>> = {
  socks5: [
    { name: "username", label: "editProfileUsername", hint: "proxyOptional" },
    { name: "password", label: "proxyPassword", hint: "proxyOptional" },
  ],
  http: [
    { name: "username", label: "editProfileUsername", hint: "proxyOptional" },
    { name: "password", label: "proxyPassword", hint: "proxyOptional" },
  ],
  mtproto: [{ name: "secret", label: "proxySecret" }],
};

/** The form for a new proxy, or for one of the list. */
export function ProxyEditView({ proxy: edited }: Pages["proxyEdit"]["input"]) {
  const { l10n } = useL10n();
  const { proxies } = useModels();
  const close = useClosePage();
  const form = usePageModel("form", () => new ProxyEditState(proxies, edited));
  const fields = useSelector(form, (state) => state.fields);
  const isSaving = useSelector(form, (state) => state.isSaving);
  const finish = async (work: Promise<void>) => {
    try {
      await work;
      close();
    } catch (error) {
      showFailure(error, edited ? "proxyEditFailed" : "proxyAddFailed");
    }
  };
  const save = () => {
    if (form.proxy && !isSaving) void finish(form.save());
  };
  const askToDelete = async () => {
    const isSure = await confirmDialog({
      title: "proxyDeleteProxy",
      message: `${fields.server}:${fields.port}`,
      confirmText: "chatDelete",
      destructive: true,
    });
    if (isSure) await finish(form.delete());
  };
  const renderFields = (list: readonly Field[]) =>
    list.map(({ name, label, hint }, index) => (
      <div key={name}>
        {index > 0 && <InsetDivider />}
        <SettingsFieldRow
          label={label}
          placeholder={hint}
          inputMode={name === "port" ? "numeric" : undefined}
          type={name === "password" ? "password" : "text"}
          autoComplete={name === "password" ? "new-password" : "off"}
          value={fields[name]}
          onChange={(value) => form.set({ [name]: name === "port" ? plainDigits(value) : value })}
          onSubmit={save}
        />
      </div>
    ));

  return (
    <SettingsPage
      title={edited ? "proxyEditProxy" : "proxyAddProxy"}
      trailing={
        <HeaderAction
          label="accentColorPickerSave"
          disabled={form.proxy === null}
          isBusy={isSaving}
          onTap={save}
        />
      }
    >
      <SettingsCard>
        <Choices className={styles.kinds} role="radiogroup" aria-label={l10n("proxyTitle")}>
          {(Object.keys(proxyKindNames) as ProxyKind[]).map((kind) => (
            <Pressable
              key={kind}
              className={classNames(styles.kind, text.callout)}
              role="radio"
              aria-checked={kind === fields.kind}
              onTap={() => form.set({ kind })}
            >
              {proxyKindNames[kind]}
            </Pressable>
          ))}
        </Choices>
      </SettingsCard>
      <SettingsCard>{renderFields(addressFields)}</SettingsCard>
      <SettingsCard>{renderFields(accessFields[fields.kind])}</SettingsCard>
      {edited && (
        <SettingsDangerCard label="proxyDeleteProxy" disabled={isSaving} onTap={() => void askToDelete()} />
      )}
    </SettingsPage>
  );
}
