import { classNames } from "../../base/classNames.ts";
import styles from "./SwitchMark.module.css";

/** The drawing of an on/off switch: the row around it is what reacts. */
export function SwitchMark({ isOn, className }: { isOn: boolean; className?: string }) {
  return <span aria-hidden className={classNames(styles.track, isOn && styles.on, className)} />;
}
