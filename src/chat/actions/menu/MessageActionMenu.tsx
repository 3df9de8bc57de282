import { Fragment, useLayoutEffect, useRef } from "react";
import { classNames } from "../../../base/classNames.ts";
import { FrostedSurface } from "../../../components/frosted/FrostedSurface.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { isFocusLost } from "../../../components/overlay/focus.ts";
import { DesktopClickable } from "../../../components/pressable/DesktopClickable.tsx";
import { useTelegramText } from "../../../l10n/useTelegramText.ts";
import { type MessageAction, messageActionLooks } from "../MessageAction.ts";
import styles from "./MessageActionMenu.module.css";
import type { MenuShape } from "./menuShape.ts";

interface MessageActionMenuProps {
  actions: readonly MessageAction[];
  /** Said above the actions, on at most two lines. */
  note?: string;
  shape: MenuShape;
  onSelected: (action: MessageAction) => void;
}

/** A panel of actions in rows, each an icon over its label. */
export function MessageActionMenu({ actions, note, shape, onSelected }: MessageActionMenuProps) {
  const text = useTelegramText();
  const { columns, cell, columnWidths, width } = shape;
  const rows = Array.from({ length: Math.ceil(actions.length / columns) }, (_, row) =>
    actions.slice(row * columns, (row + 1) * columns),
  );
  const menu = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    // The action that had the keyboard may be gone, or in another row.
    if (isFocusLost()) menu.current!.querySelector<HTMLElement>("[role=menuitem]")?.focus();
  });
  return (
    <div ref={menu} className={styles.menu}>
      <FrostedSurface
        blur="thick"
        cornerRadius={28}
        padding="12px 10px"
        width={width}
        border
        shadow
        className={styles.actions}
      >
        {note && <p className={styles.note}>{note}</p>}
        {rows.map((row, index) => (
          <Fragment key={row[0]}>
            {index > 0 && <div className={styles.line} />}
            <div
              className={classNames(styles.row, rows.length === 1 && styles.only)}
              style={{ height: cell, gridAutoColumns: columnWidths }}
            >
              {row.map((action) => {
                const look = messageActionLooks[action];
                const label = text(look.label);
                return (
                  <DesktopClickable
                    key={action}
                    role="menuitem"
                    autoFocus={action === actions[0]}
                    tooltip={label}
                    cornerRadius={14}
                    className={styles.cell}
                    style={"isRed" in look ? { color: "var(--tag-red)" } : undefined}
                    onTap={() => onSelected(action)}
                  >
                    <AppIcon icon={look.icon} size={22} />
                    <span className={styles.label}>{label}</span>
                  </DesktopClickable>
                );
              })}
            </div>
          </Fragment>
        ))}
      </FrostedSurface>
    </div>
  );
}
