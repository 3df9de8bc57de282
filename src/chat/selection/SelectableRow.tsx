import type { ReactNode } from "react";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { useChatScreen } from "../screen/ChatScreen.ts";
import styles from "./SelectableRow.module.css";

/** Shows whether a row of messages is ticked while the user selects. */
export function SelectableRow({
  messages,
  children,
}: {
  messages: readonly ChatMessage[];
  children: ReactNode;
}) {
  const { selection } = useChatScreen().state;
  const isActive = useSelector(selection, (state) => state.isActive);
  const isChosen = useSelector(selection, (state) => messages.every(({ id }) => state.has(id)));
  return (
    <div className={isActive ? styles.row : undefined}>
      {isActive && (
        <span className={classNames(styles.circle, isChosen && styles.chosen)} aria-hidden>
          {isChosen && <AppIcon icon="check" size={17} />}
        </span>
      )}
      <div className={styles.content} inert={isActive}>
        {children}
      </div>
    </div>
  );
}
