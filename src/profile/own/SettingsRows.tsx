/*
 * Lists two settings pages, account backup and translation, as rows of one card. A tap only builds
 * a reference to the page and hands it to onOpenPage, so the holder decides how it opens.
 */
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { type PageRef, pageRef } from "../../navigation/Pages.ts";

/** The ways to settings for as long as there is no page for all of them. */
export function SettingsRows({ onOpenPage }: { onOpenPage: (page: PageRef) => void }) {
  // Each title is a text key, and neither page takes any parameters.
  return (
    <SettingsCard>
      <SettingsRow
        title="accountBackupTitle"
        leading={<AppIcon icon="key" size={22} color="var(--brand)" />}
        onTap={() => onOpenPage(pageRef("accountBackup", {}))}
      />
      <InsetDivider inset={50} />
      <SettingsRow
        title="translationSettingsTitle"
        leading={<AppIcon icon="translate" size={22} color="var(--brand)" />}
        onTap={() => onOpenPage(pageRef("translationSettings", {}))}
      />
    </SettingsCard>
  );
}
