/*
 * Lets the user sort, remove, add and clear the fonts that texts fall back on. The chain is read
 * from the theme through a selector, and each change goes to the theme's controller, so the page
 * holds no copy. What the controller changes comes back through the selector and redraws the rows.
 */
import { SortableRows } from "../../../components/rows/SortableRows.tsx";
import { InsetDivider } from "../../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../../components/settings/SettingsPage.tsx";
import { SettingsSection } from "../../../components/settings/SettingsSection.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useNavigator } from "../../../navigation/usePage.ts";
import text from "../../../theme/text.module.css";
import { useTheme, useThemeController } from "../../../theme/useTheme.ts";
import { ActionRow } from "../ActionRow.tsx";
import { ChainRow } from "./ChainRow.tsx";
import styles from "./TextFontView.module.css";

/** The fonts of all texts, in the order in which they are tried. */
export function TextFontView() {
  const { l10n } = useL10n();
  const theme = useThemeController();
  const navigator = useNavigator();
  // Stored families in the order of trying. Each also serves as the key of its row, so a row stays
  // the same one when it moves, which relies on no family standing here twice.
  const chain = useTheme(({ fontFallbackChain }) => fontFallbackChain);
  const add = async () => {
    // Resolves when the pushed page is done. Without a family the chain stays as it was.
    const family = await navigator.push("addFont", {});
    if (family) theme.addFontToFallbackChain(family);
  };
  // An empty chain shows the hint in place of rows, and the button that clears is then left out.
  // Rows know their font by index only, so count, keys and rows must all come from the same chain.
  return (
    <SettingsPage title="appearanceTextFont">
      <SettingsCard>
        {chain.length === 0 ? (
          <p className={`${styles.unset} ${text.body}`}>{l10n("appearanceTextFontUnsetHint")}</p>
        ) : (
          <SortableRows
            count={chain.length}
            keyAt={(index) => chain[index]!}
            onMove={(from, to) => theme.moveFontInFallbackChain(from, to)}
          >
            {(index, handle) => (
              <ChainRow
                family={chain[index]!}
                handle={handle}
                isFirst={index === 0}
                onRemove={() => theme.removeFontFromFallbackChainAt(index)}
              />
            )}
          </SortableRows>
        )}
      </SettingsCard>
      <SettingsSection note="appearanceTextFontOrderHint">
        <ActionRow icon="plus" title="appearanceAddTextFont" chevron onTap={() => void add()} />
        {chain.length > 0 && (
          <>
            <InsetDivider inset={50} />
            <ActionRow
              icon="trash"
              title="appearanceClearTextFonts"
              isDestructive
              onTap={() => theme.setFontFallbackChain([])}
            />
          </>
        )}
      </SettingsSection>
    </SettingsPage>
  );
}
