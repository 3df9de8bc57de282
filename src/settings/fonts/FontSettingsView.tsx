/*
 * Shows which fonts are in use for text, code and emoji, and opens the page where each is changed.
 * It changes nothing itself: the labels come finished from the theme controller, each through its
 * own selector, and each tap pushes another page.
 */
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { SettingsSection } from "../../components/settings/SettingsSection.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { useTheme } from "../../theme/useTheme.ts";

/** Leads to the pages for texts, code and emoji, and to what was downloaded for them. */
export function FontSettingsView() {
  // The names of some choices are texts of the program.
  useL10n();
  const navigator = useNavigator();
  // The call of useL10n above has to stay although its result is dropped: it makes the page render
  // again when the language changes, and these labels are then read anew.
  const textFonts = useTheme((theme) => theme.effectiveFontChainLabel);
  // The value of a row can be such a finished label or the key of a text, like appearanceManage in
  // the last row.
  const monospaceFont = useTheme((theme) => theme.effectiveMonospaceFontLabel);
  const emojiFont = useTheme((theme) => theme.emojiFontChoice.label);
  return (
    <SettingsPage title="appearanceFont">
      <SettingsSection note="appearanceFontChainDescription">
        <SettingsRow
          title="appearanceTextFont"
          value={textFonts}
          onTap={() => void navigator.push("textFonts", {})}
        />
        <InsetDivider />
        <SettingsRow
          title="appearanceMonospaceFont"
          value={monospaceFont}
          onTap={() => void navigator.push("monospaceFont", {})}
        />
        <InsetDivider />
        <SettingsRow
          title="appearanceEmojiFont"
          value={emojiFont}
          onTap={() => void navigator.push("emojiFont", {})}
        />
        <InsetDivider />
        <SettingsRow
          title="appearanceFontCache"
          value="appearanceManage"
          onTap={() => void navigator.push("fontCache", {})}
        />
      </SettingsSection>
    </SettingsPage>
  );
}
