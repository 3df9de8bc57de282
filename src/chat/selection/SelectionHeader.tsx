import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { FrostedBar } from "../../components/frosted/FrostedBar.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { useChatScreen } from "../screen/ChatScreen.ts";
import styles from "./selectionBars.module.css";

/** In place of the conversation's header while messages are being selected. */
export function SelectionHeader() {
  const { l10n, t } = useL10n();
  const { selection } = useChatScreen().state;
  const count = useSelector(selection, (state) => state.count);
  return (
    <FrostedBar className={styles.top}>
      <header className={styles.header}>
        <Pressable className={classNames(text.bodyLarge, styles.cancel)} onTap={() => selection.end()}>
          {l10n("countryPickerCancel")}
        </Pressable>
        <h1 className={classNames(text.title, text.oneLine, styles.count)} aria-live="polite">
          {t("chatSelectedMessagesCount", { value1: count })}
        </h1>
      </header>
    </FrostedBar>
  );
}
