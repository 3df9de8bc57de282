import { classNames } from "../../base/classNames.ts";
import { AppIcon, type AppIconName } from "../icons/AppIcon.tsx";
import { DesktopClickable } from "../pressable/DesktopClickable.tsx";
import type { PressableProps } from "../pressable/Pressable.tsx";
import reach from "../pressable/reach.module.css";

interface IconButtonProps extends Omit<PressableProps, "children" | "label"> {
  icon: AppIconName;
  /** What it does: read out, and shown when the pointer rests on it. */
  label: string;
  /** Of the drawing. */
  size?: number;
  /** Of the round target around it. */
  target?: number;
  color?: string;
}

/** An icon to tap, with a round target around it. */
export function IconButton(props: IconButtonProps) {
  const { icon, label, size = 22, target = 36, color, style, className, ...rest } = props;
  return (
    <DesktopClickable
      className={classNames(reach.reach, className)}
      cornerRadius={target / 2}
      label={label}
      tooltip={label}
      style={{ flex: "none", width: target, height: target, padding: (target - size) / 2, color, ...style }}
      {...rest}
    >
      <AppIcon icon={icon} size={size} />
    </DesktopClickable>
  );
}
