import { type KeyboardEvent, useEffect, useRef } from "react";
import { flushSync } from "react-dom";
import { classNames } from "../../../../base/classNames.ts";
import { useSelector } from "../../../../base/useSelector.ts";
import { AppIcon } from "../../../../components/icons/AppIcon.tsx";
import { giveFocusTo } from "../../../../components/overlay/focus.ts";
import { Pressable } from "../../../../components/pressable/Pressable.tsx";
import { labelled } from "../../../../l10n/labelled.ts";
import { useL10n } from "../../../../l10n/useL10n.ts";
import { addressOf, type BatchItem, isPicture, type MediaBatch } from "./MediaBatch.ts";
import { ThumbnailDrag } from "./ThumbnailDrag.ts";
import styles from "./ThumbnailStrip.module.css";
import { useDrawnPhoto } from "./useDrawnPhoto.ts";

interface ThumbnailStripProps {
  batch: MediaBatch;
  items: readonly BatchItem[];
}

/** All files in the order in which they go out: tap to see one, drag it to another place. */
export function ThumbnailStrip({ batch, items }: ThumbnailStripProps) {
  const strip = useRef<HTMLUListElement>(null);
  useEffect(() => {
    const drag = new ThumbnailDrag(strip.current!, (from, to) => {
      const now = batch.items;
      if (now[from]) batch.move(now[from], now[to]);
    });
    return () => drag.dispose();
  }, [batch]);
  return (
    <ul ref={strip} className={styles.strip}>
      {items.map((item) => (
        <Thumbnail key={item.file.key} batch={batch} item={item} />
      ))}
    </ul>
  );
}

function Thumbnail({ batch, item }: { batch: MediaBatch; item: BatchItem }) {
  const { l10n } = useL10n();
  const element = useRef<HTMLLIElement>(null);
  const isCurrent = useSelector(batch, (model) => model.current === item);
  const { name } = item.file;
  useEffect(() => {
    if (isCurrent) element.current!.scrollIntoView({ block: "nearest", inline: "nearest" });
  }, [isCurrent]);
  const onKeyDown = (event: KeyboardEvent) => {
    const step = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    if (!step || !event.ctrlKey) return;
    event.preventDefault();
    flushSync(() => batch.move(item, batch.items[batch.items.indexOf(item) + step]));
    // Taken out and put in again, it has lost the keyboard. Later it would take that from whoever goes on to the next one.
    (event.target as HTMLElement).focus();
  };
  const remove = () => {
    const strip = element.current!.parentElement!;
    const sheet = strip.closest("[tabindex]")!;
    batch.remove(item);
    // The button that had the keyboard is gone, and the last but one takes the strip along.
    requestAnimationFrame(() => giveFocusTo([strip.querySelector("[aria-pressed=true]") ?? strip, sheet]));
  };
  return (
    <li ref={element} className={classNames(styles.item, isCurrent && styles.current)} onKeyDown={onKeyDown}>
      <Pressable
        className={styles.picture}
        label={name}
        aria-pressed={isCurrent}
        aria-keyshortcuts="Control+ArrowLeft Control+ArrowRight"
        onTap={() => batch.select(item)}
      >
        <Picture item={item} />
      </Pressable>
      <Pressable className={styles.remove} label={labelled(l10n("chatInfoRemove"), name)} onTap={remove}>
        <AppIcon icon="close" size={10} />
      </Pressable>
    </li>
  );
}

const thumbnailSide = 160;

function Picture({ item }: { item: BatchItem }) {
  const { kind } = item;
  const { address } = useDrawnPhoto(isPicture(item) ? addressOf(item) : undefined, thumbnailSide);
  if (isPicture(item)) return address && <img src={address} alt="" draggable={false} />;
  if (kind === "document") return <AppIcon icon="fileSolid" size={24} />;
  return (
    <>
      {kind === "animation" ? (
        <img src={item.file.address} alt="" draggable={false} />
      ) : (
        <video src={item.file.address} preload="metadata" muted />
      )}
      <span className={styles.badge}>
        <AppIcon icon="videoSolid" size={10} />
      </span>
    </>
  );
}
