/*
 * Lists Telegram's language packs under a first choice that follows the program's language, and
 * hands a tapped id to the controller. The mark and the details are read back from the controller,
 * not from the tap, so they change only when its fields do. The loading state is shown below the
 * card and shares the same controller.
 */
import { useSelector } from "../../base/useSelector.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsChoices } from "../../components/settings/SettingsChoices.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { dotted } from "../../l10n/dotted.ts";
import type { TelegramLanguagePackOption } from "../../l10n/telegram/TelegramLanguagePackOption.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import { PackLoading } from "./PackLoading.tsx";
import { packInUse } from "./packInUse.ts";

/** Stands for the pack that fits the program's language: no pack's id is like it. */
const ofProgram = "";

/** The language packs of Telegram. The mark is on the one that is in use, which is the chosen one once it is here. */
export function TelegramLanguageSettingsView() {
  const { locale, telegramLanguage } = useModels();
  const { localizations, t } = useL10n();
  const label = useSelector(locale, (model) => model.selectedLabel(localizations));
  const packs = useSelector(telegramLanguage, (model) => model.packs);
  const inUse = useSelector(telegramLanguage, (model) => packInUse(model, label));
  // Three cases: nothing chosen marks the first row, a chosen pack marks the one that is active,
  // and no active pack gives undefined, which is no row's id. If "de" is chosen while "en" is
  // still active, the mark stays on "en" until "de" takes over.
  const marked = useSelector(telegramLanguage, ({ selectedPackId, activePackId }) =>
    selectedPackId === null ? ofProgram : (activePackId ?? undefined),
  );
  // The pack's own name is left out when it equals the displayed one, so that the row doesn't say
  // the same twice. The name is trimmed before it is compared, so spaces around it don't count as
  // a difference.
  const subtitle = ({ isOfficial, name, displayName }: TelegramLanguagePackOption) =>
    dotted(isOfficial && t("languageTelegramOfficial"), name.trim() !== displayName && name.trim());
  return (
    <SettingsPage title="languageTelegramLanguage">
      <SettingsCard>
        <SettingsChoices
          label="languageTelegramLanguage"
          options={[
            {
              id: ofProgram,
              label: "languageTelegramFollowZelk",
              detail: inUse && t("languageTelegramUsing", { value1: inUse }),
            },
            ...packs.map((pack) => ({ id: pack.id, label: pack.displayName, detail: subtitle(pack) })),
          ]}
          chosen={marked}
          onChoose={(id) => void telegramLanguage.setSelectedPack(id).catch(showFailure)}
        />
      </SettingsCard>
      <PackLoading language={telegramLanguage} />
    </SettingsPage>
  );
}
