import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { DesktopClickable } from "../../components/pressable/DesktopClickable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { useChatScreen } from "../screen/ChatScreen.ts";
import styles from "./SelectToHereButton.module.css";

/** Selects everything from where the selection began to the edge that the reader scrolls towards. */
export function SelectToHereButton() {
  const { l10n } = useL10n();
  const { state } = useChatScreen();
  const isUpward = useSelector(state, (screen) => screen.isMovingUp);
  const select = () => {
    const id = state.messageAtEdge(isUpward ? "top" : "bottom");
    if (id !== undefined) state.selection.extendTo(id);
  };
  return (
    <DesktopClickable
      className={classNames(text.body, styles.button, isUpward ? styles.upper : styles.lower)}
      cornerRadius={18}
      onTap={select}
    >
      <AppIcon icon={isUpward ? "arrowUp" : "arrowDown"} size={18} />
      {l10n("chatSelectUntilHere")}
    </DesktopClickable>
  );
}
