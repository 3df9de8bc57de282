import type { ReactNode } from "react";
import { classNames } from "../base/classNames.ts";
import { AppIcon, type AppIconName } from "../components/icons/AppIcon.tsx";
import { Pressable } from "../components/pressable/Pressable.tsx";
import text from "../theme/text.module.css";
import styles from "./GridTile.module.css";

interface GridTileProps {
  label: string;
  onTap?: () => void;
  /** The label is the program's own, and may take two lines. */
  isWordy?: boolean;
  /** A round picture, 48 wide. */
  children: ReactNode;
}

/** Something in a grid: a round picture over its name. */
export function GridTile({ label, onTap, isWordy = false, children }: GridTileProps) {
  return (
    <Pressable className={styles.tile} onTap={onTap}>
      {children}
      <span
        dir={isWordy ? undefined : "auto"}
        className={classNames(
          styles.label,
          isWordy ? classNames(styles.wordy, text.twoLines) : text.oneLine,
          text.caption,
        )}
      >
        {label}
      </span>
    </Pressable>
  );
}

/** Keeps the room of a tile that is still to come. */
export function BlankTile() {
  return (
    <span className={styles.tile}>
      <span className={classNames(styles.icon, styles.blank)} />
      <span className={text.caption}>&nbsp;</span>
    </span>
  );
}

export function TileIcon({ icon }: { icon: AppIconName }) {
  return (
    <span className={styles.icon}>
      <AppIcon icon={icon} size={22} />
    </span>
  );
}
