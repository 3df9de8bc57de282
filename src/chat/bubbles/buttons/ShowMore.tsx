import { useLayoutEffect, useRef } from "react";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import styles from "./buttons.module.css";

/** Below the beginning of a message that is too much to be drawn at once. */
export function ShowMore({ onTap }: { onTap: () => void }) {
  const { l10n } = useL10n();
  const frame = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const element = frame.current!;
    return () => {
      // The keyboard stays with the message once all of it is there.
      if (element.contains(document.activeElement))
        element.parentElement!.closest<HTMLElement>("[tabindex]")?.focus({ preventScroll: true });
    };
  }, []);
  return (
    <div ref={frame} className={styles.more} data-aside>
      <Pressable className={styles.button} onTap={onTap}>
        {l10n("topicChatExpand")}
      </Pressable>
    </div>
  );
}
