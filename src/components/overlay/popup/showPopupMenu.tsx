import { classNames } from "../../../base/classNames.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import text from "../../../theme/text.module.css";
import { UnreadBadge } from "../../badge/UnreadBadge.tsx";
import { FrostedSurface } from "../../frosted/FrostedSurface.tsx";
import { AppIcon, type AppIconName } from "../../icons/AppIcon.tsx";
import { DesktopClickable } from "../../pressable/DesktopClickable.tsx";
import type { PressPoint } from "../../pressable/usePressGestures.ts";
import { moveInMenu } from "./moveInMenu.ts";
import { showPopup } from "./showPopup.ts";
import styles from "./showPopupMenu.module.css";

interface PopupMenuItem<T> {
  value: T;
  /** Key or text. */
  label: string;
  icon?: AppIconName;
  isDestructive?: boolean;
  isSelected?: boolean;
  /** Greyed, so that it can be seen what there is. */
  isDisabled?: boolean;
  /** What waits behind the choice. */
  count?: number;
}

/** Offers a list of choices beside an element or the pointer; resolves with the chosen one's value. */
export function showPopupMenu<T>(
  anchor: Element | PressPoint,
  items: readonly PopupMenuItem<T>[],
  /** What the choices are about, where what lies below the menu may move away. */
  title?: string,
): Promise<T | undefined> {
  const build = (close: (value: T) => void) => <PopupMenu title={title} items={items} onChoose={close} />;
  const label = title ?? (anchor instanceof Element ? anchor.ariaLabel : null) ?? undefined;
  return showPopup<T>(anchor, build, { role: "menu", label });
}

function PopupMenu<T>({
  title,
  items,
  onChoose,
}: {
  title?: string;
  items: readonly PopupMenuItem<T>[];
  onChoose: (value: T) => void;
}) {
  const { l10n } = useL10n();
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the menu is the layer around it
    <div onKeyDown={moveInMenu}>
      <FrostedSurface blur="thick" cornerRadius={22} border shadow className={styles.menu}>
        {title && (
          <span dir="auto" className={classNames(styles.title, text.oneLine, text.footnote)}>
            {title}
          </span>
        )}
        {items.map((item, index) => (
          <DesktopClickable
            key={index}
            role={item.isSelected === undefined ? "menuitem" : "menuitemradio"}
            aria-checked={item.isSelected}
            disabled={item.isDisabled}
            className={classNames(styles.item, text.bodyLarge, item.isDestructive && styles.destructive)}
            autoFocus={index === 0}
            onTap={() => onChoose(item.value)}
          >
            {item.icon && <AppIcon icon={item.icon} size={19} />}
            <span className={styles.label}>{l10n(item.label)}</span>
            {item.count !== undefined && <UnreadBadge count={item.count} />}
            {item.isSelected && <AppIcon icon="check" size={18} color="var(--brand)" />}
          </DesktopClickable>
        ))}
      </FrostedSurface>
    </div>
  );
}
