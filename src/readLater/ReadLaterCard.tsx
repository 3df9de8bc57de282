import { useLayoutEffect, useRef, useState } from "react";
import { classNames } from "../base/classNames.ts";
import { useSelector } from "../base/useSelector.ts";
import { AppIcon } from "../components/icons/AppIcon.tsx";
import { ChatName } from "../components/labels/ChatName.tsx";
import { Pressable } from "../components/pressable/Pressable.tsx";
import { useSidewaysPull } from "../components/pressable/useSidewaysPull.ts";
import { DateText } from "../l10n/DateText.ts";
import { useL10n } from "../l10n/useL10n.ts";
import { useAccount } from "../models/useAccount.ts";
import text from "../theme/text.module.css";
import styles from "./ReadLaterCard.module.css";
import type { ReadLaterItem } from "./ReadLaterItem.ts";

const flingVelocity = -700;

interface ReadLaterCardProps {
  item: ReadLaterItem;
  onOpen: () => void;
  onRemove: () => void;
}

/** One message that was put aside. Pulled off to the left, or with the Delete key, it goes. */
export function ReadLaterCard({ item, onOpen, onRemove }: ReadLaterCardProps) {
  const { l10n } = useL10n();
  const isUnwanted = useSelector(useAccount().unwanted, (rules) => rules.silences({ text: item.preview }));
  const holder = useRef<HTMLLIElement>(null);
  const slide = useRef<HTMLDivElement>(null);
  const [offset, setOffset] = useState(0);
  const [isPulled, setPulled] = useState(false);
  const [isThrownOut, setThrownOut] = useState(false);
  const pull = useSidewaysPull({
    onMove: (delta) => {
      setPulled(true);
      setOffset((old) => Math.min(0, old + delta));
    },
    onEnd: (velocity, isWanted) => {
      const width = holder.current!.offsetWidth;
      const isOut = isWanted && (velocity < flingVelocity || offset < -0.4 * width);
      setPulled(false);
      setOffset(isOut ? -width : 0);
      setThrownOut(isOut);
    },
  });
  useLayoutEffect(() => {
    if (!isThrownOut) return;
    // Where nothing moves, or no longer because of the lock, it goes at once.
    const movements = slide.current!.getAnimations().map(({ finished }) => finished);
    void Promise.allSettled(movements).then(onRemove);
  }, [isThrownOut]);
  return (
    <li ref={holder} className={styles.holder} {...pull}>
      {offset < 0 && (
        <span className={styles.band}>
          <AppIcon icon="trashSolid" size={22} />
        </span>
      )}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only hears what the button in it leaves over */}
      <div
        ref={slide}
        className={classNames(styles.slide, !isPulled && styles.gliding)}
        style={{ transform: offset === 0 ? undefined : `translateX(${offset}px)` }}
        onKeyDown={(event) => event.key === "Delete" && onRemove()}
      >
        <Pressable className={styles.card} onTap={onOpen}>
          <span className={styles.head}>
            {!item.read && <span className={styles.dot} />}
            <span className={classNames(styles.title, text.body)}>
              <ChatName chatId={item.chatId} name={item.chatTitle || l10n("readLaterUnknownChat")} />
            </span>
            <time className={text.caption}>{DateText.listLabel(item.date)}</time>
          </span>
          <span dir="auto" className={classNames(styles.preview, text.footnote, text.twoLines, text.toRead)}>
            {isUnwanted ? l10n("chatListBlockedPlaceholder") : item.preview || l10n("readLaterNoPreview")}
          </span>
        </Pressable>
      </div>
    </li>
  );
}
