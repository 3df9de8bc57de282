/*
 * Shows two rows, one for the program's language and one for Telegram's language pack, each with
 * its present state and a way to the page where it is chosen. Both models are read through
 * selectors, and a tap only navigates, so nothing is changed here. The name of the program's
 * language is taken first, because it also stands in for the name of an active pack that isn't
 * listed.
 */
import { useSelector } from "../../base/useSelector.ts";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { glyphInset, RowGlyph } from "../../components/settings/RowGlyph.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { dotted } from "../../l10n/dotted.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { packInUse } from "./packInUse.ts";

/** The program's own language, and whose words some of Telegram's texts have. */
export function LanguageSettingsView() {
  const { locale, telegramLanguage } = useModels();
  const { localizations, t } = useL10n();
  const navigator = useNavigator();
  const label = useSelector(locale, (model) => model.selectedLabel(localizations));
  const isFollowing = useSelector(telegramLanguage, (model) => model.selectedPackId === null);
  const inUse = useSelector(telegramLanguage, (model) => packInUse(model, label));
  // The second part is undefined while no pack is active, so the text is never asked for without a
  // name to put in. These parts serve only when no pack is chosen by hand; otherwise the row shows
  // the pack's name alone.
  const following = [t("languageTelegramFollowZelk"), inUse && t("languageTelegramUsing", { value1: inUse })];
  return (
    <SettingsPage title="languageTitle">
      <SettingsCard>
        <SettingsRow
          title="languageZelkLanguage"
          value={label}
          leading={<RowGlyph icon="globe" />}
          onTap={() => void navigator.push("zelkLanguage", {})}
        />
        <InsetDivider inset={glyphInset} />
        <SettingsRow
          title="languageTelegramLanguage"
          detail={isFollowing ? dotted(...following) : (inUse ?? label)}
          leading={<RowGlyph icon="translate" />}
          onTap={() => void navigator.push("telegramLanguage", {})}
        />
      </SettingsCard>
    </SettingsPage>
  );
}
