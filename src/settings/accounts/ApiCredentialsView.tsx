import { useEffect, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { TextField } from "../../components/controls/TextField.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import { showToast } from "../../components/overlay/showToast.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsSwitchRow } from "../../components/settings/SettingsSwitchRow.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useClosePage } from "../../navigation/NavigatorView.tsx";
import text from "../../theme/text.module.css";
import { useTheme } from "../../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../../theme/wallpaper/ChatWallpaperLayer.tsx";
import { ApiCredentialsConfig } from "../ApiCredentialsConfig.ts";
import styles from "./ApiCredentialsView.module.css";

interface Draft {
  readonly enabled: boolean;
  readonly id: string;
  readonly hash: string;
}

/** TDLib reads it as a 32-bit number. */
const largestId = 2 ** 31 - 1;

const isValid = ({ enabled, id, hash }: Draft) =>
  !enabled || (Number(id) > 0 && Number(id) <= largestId && hash.trim() !== "");

/** The user's own Telegram API id and hash. They count from the next start or sign-in on. */
export function ApiCredentialsView() {
  const { l10n } = useL10n();
  const close = useClosePage();
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  const [draft, setDraft] = useState<Draft | null>(null);
  const [isSaving, setSaving] = useState(false);
  const change = (part: Partial<Draft>) => setDraft((before) => before && { ...before, ...part });

  useEffect(() => {
    ApiCredentialsConfig.load().then(({ enabled, apiId, apiHash }) =>
      setDraft({ enabled, id: apiId > 0 ? String(apiId) : "", hash: apiHash }),
    );
  }, []);

  const save = async ({ enabled, id, hash }: Draft) => {
    setSaving(true);
    try {
      await ApiCredentialsConfig.save(
        new ApiCredentialsConfig({ enabled, apiId: Number(id), apiHash: hash.trim() }),
      );
      close(true);
    } catch (error) {
      showToast((error as Error).message);
      setSaving(false);
    }
  };

  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      <div className={styles.page}>
        <NavHeader
          title="apiCredentialsTitle"
          trailing={
            <Pressable
              className={classNames(styles.save, text.bodyLarge)}
              disabled={!draft || !isValid(draft) || isSaving}
              onTap={() => draft && void save(draft)}
            >
              {l10n("accentColorPickerSave")}
            </Pressable>
          }
        />
        {draft ? (
          <div className={styles.list}>
            <SettingsCard>
              <SettingsSwitchRow
                title="apiCredentialsCustomClientApi"
                value={draft.enabled}
                onChange={(enabled) => change({ enabled })}
              />
            </SettingsCard>
            <SettingsCard>
              <FieldRow
                label="api_id"
                hint="123456"
                inputMode="numeric"
                isEnabled={draft.enabled}
                value={draft.id}
                onChange={(id) => change({ id: id.replace(/[^0-9]/g, "") })}
              />
              <InsetDivider />
              <FieldRow
                label="api_hash"
                hint="0123456789abcdef"
                isEnabled={draft.enabled}
                value={draft.hash}
                onChange={(hash) => change({ hash })}
              />
            </SettingsCard>
            <p className={classNames(styles.description, text.footnote)}>
              {l10n("apiCredentialsDescription")}
            </p>
          </div>
        ) : (
          <div className={styles.loading}>
            <ProgressRing size={24} />
          </div>
        )}
      </div>
    </ChatWallpaperLayer>
  );
}

function FieldRow(props: {
  label: string;
  hint: string;
  inputMode?: "numeric";
  isEnabled: boolean;
  value: string;
  onChange: (value: string) => void;
}) {
  return (
    <div className={classNames(styles.row, text.bodyLarge)} data-disabled={!props.isEnabled || undefined}>
      <span className={styles.label}>{props.label}</span>
      <TextField
        className={styles.field}
        placeholder={props.hint}
        aria-label={props.label}
        inputMode={props.inputMode}
        autoCorrect="off"
        autoCapitalize="off"
        spellCheck={false}
        disabled={!props.isEnabled}
        value={props.value}
        onChange={props.onChange}
      />
    </div>
  );
}
