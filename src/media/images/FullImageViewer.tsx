import { type KeyboardEvent, useEffect, useLayoutEffect, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { useIsWatched } from "../../components/useIsWatched.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import text from "../../theme/text.module.css";
import styles from "./FullImageViewer.module.css";
import { growFrom } from "./growFrom.ts";
import { ImagePage } from "./ImagePage.tsx";
import { saveImage } from "./saveImage.ts";
import { useWindowSize } from "./useWindowSize.ts";
import { ViewerGestures } from "./ViewerGestures.ts";

export interface ViewedImage {
  /** Tells it from the others: more of them may come, and some may go. */
  readonly key: string | number;
  readonly image: TdFileRef;
  /** Whether it may leave the program. */
  readonly mayBeSaved?: () => Promise<boolean>;
}

interface ImageViewerProps {
  images: readonly ViewedImage[];
  /** The one that it opens with. */
  firstKey: ViewedImage["key"] | undefined;
  /** How many others are known of, before these and after them; undefined when there may be more. */
  missing?: readonly [before: number | undefined, after: number | undefined];
  /** The user looks at the one with this index, or looks for one beyond the ends. */
  onLook?: (index: number) => void;
  /** A picture is there, and nothing covers it. */
  onSeen?: () => void;
  /** The view whose picture was tapped. */
  from?: Element;
  onClose: () => void;
}

/** A little longer than pages take to slide. */
const slideMs = 260;
/** So far a picture is pulled until nothing is left around it. */
const pullLength = 260;

/** A row of pictures that fills the window, one at a time. */
export function FullImageViewer(props: ImageViewerProps) {
  const { images, firstKey, missing = [0, 0], from, onLook, onSeen, onClose } = props;
  const { l10n } = useL10n();
  const { files } = useAccount();
  const [current, setCurrent] = useState(firstKey);
  /** The one that was in view before, for as long as it slides away. */
  const [left, setLeft] = useState(firstKey);
  const placeOf = (key: typeof current) => images.findIndex((image) => image.key === key);
  const index = placeOf(current);
  const [isZoomed, setZoomed] = useState(false);
  const viewer = useRef<HTMLDivElement>(null);
  const counter = useRef<HTMLSpanElement>(null);
  const stage = useRef<HTMLDivElement>(null);
  const picture = useRef<HTMLDivElement>(null);
  const gestures = useRef<ViewerGestures>(null);
  const [hasPicture, setHasPicture] = useState(false);
  const [onDrawn] = useState(() => () => setHasPicture(true));
  const isWatched = useIsWatched(viewer);
  const [opening] = useState(() => Promise.withResolvers<void>());
  const [opened] = useState(() => () => opening.promise);
  const [seenAddress] = useState(() => from?.querySelector("img")?.src);
  const windowSize = useWindowSize();
  const canSave = useMayBeSaved(images[index]);
  const [before = 0, after = 0] = missing;
  const place = before + index + 1;
  const count = before + images.length + after;
  const hasCounter = count > 1;

  const turn = (step: number) => {
    if (!images[index + step]) onLook?.(index + step);
    setCurrent((key) => images[placeOf(key) + step]?.key ?? key);
  };
  const hasPage = (step: number) => images[index + step] !== undefined;
  const actions = useRef({ turn, hasPage, onClose });
  actions.current = { turn, hasPage, onClose };

  useLayoutEffect(() => {
    // Also when the button that was pressed last is gone on the next page.
    (counter.current ?? viewer.current!).focus({ preventScroll: true });
  }, [current, hasCounter]);

  useLayoutEffect(() => {
    const page = stage.current!.querySelector("[data-image-page=current]");
    void (page ? growFrom(from, stage.current!, page) : Promise.resolve()).then(() => opening.resolve());
  }, []);

  useEffect(() => {
    const root = viewer.current!;
    const movements = new ViewerGestures(stage.current!, {
      picture: () => picture.current,
      hasPage: (step) => actions.current.hasPage(step),
      onDrag: (x) => {
        root.toggleAttribute("data-dragged", x !== null);
        root.style.setProperty("--drag", `${x ?? 0}px`);
      },
      onTurn: (step) => actions.current.turn(step),
      onPull: (y) => {
        const share = Math.min(1, Math.abs(y) / pullLength);
        root.style.setProperty("--pull", `${y}px`);
        root.style.setProperty("--pulled", String(share));
        root.toggleAttribute("data-pulled-away", share > 0.85);
      },
      onClose: () => actions.current.onClose(),
      onZoom: setZoomed,
    });
    gestures.current = movements;
    return () => movements.dispose();
  }, []);

  useEffect(() => {
    const timer = setTimeout(() => setLeft(current), slideMs);
    return () => clearTimeout(timer);
  }, [current]);

  useEffect(() => {
    // It was deleted.
    if (index < 0 && current !== undefined) onClose();
    else onLook?.(index);
  }, [index, images, current, onLook, onClose]);

  useEffect(() => gestures.current!.reset(), [windowSize]);

  useEffect(() => {
    if (hasPicture && isWatched) onSeen?.();
  }, [hasPicture, isWatched, onSeen]);

  const onKeyDown = (event: KeyboardEvent) => {
    const step = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    if (!step || event.repeat || isZoomed) return;
    event.preventDefault();
    turn(step);
  };
  const save = () => {
    const shown = images[index];
    if (shown) void saveImage(files, shown.image, () => viewer.current !== null).catch(showFailure);
  };
  const leftIndex = images.some(({ key }) => key === left) ? placeOf(left) : index;
  const start = Math.max(0, Math.min(index - 1, leftIndex));
  const pages = images.slice(start, Math.max(index + 1, leftIndex) + 1);
  const placeText = `${place} / ${count}${missing.includes(undefined) ? "+" : ""}`;
  return (
    // biome-ignore lint/a11y/useSemanticElements: it has nothing of a form
    <div
      ref={viewer}
      role="group"
      aria-label={l10n("composerImage")}
      className={styles.viewer}
      data-theme="dark"
      tabIndex={-1}
      onKeyDown={onKeyDown}
    >
      <div className={styles.ground} />
      <div ref={stage} className={styles.stage}>
        <div className={styles.pages}>
          {pages.map(({ key, image }, page) => (
            <ImagePage
              key={key}
              image={image}
              offset={start + page - index}
              isZoomed={key === current && isZoomed}
              opened={opened}
              seenAddress={key === firstKey ? seenAddress : undefined}
              windowSize={windowSize}
              pictureRef={picture}
              onDrawn={onDrawn}
            />
          ))}
        </div>
      </div>
      <div className={styles.bar}>
        <IconButton
          icon="close"
          label={l10n("commonClose")}
          color="#fff"
          target={40}
          className={styles.button}
          onTap={onClose}
        />
        {hasCounter && (
          <span
            ref={counter}
            className={`${styles.counter} ${text.callout}`}
            // Screen readers leave it the arrow keys, and say where these lead.
            role="slider"
            tabIndex={0}
            aria-label={l10n("composerImage")}
            aria-valuemin={1}
            aria-valuemax={count}
            aria-valuenow={place}
            aria-valuetext={placeText}
          >
            {placeText}
          </span>
        )}
        <IconButton
          icon="download"
          label={l10n("messageActionSaveImage")}
          color="#fff"
          target={40}
          className={classNames(styles.button, !canSave && styles.absent)}
          onTap={save}
        />
      </div>
    </div>
  );
}

/** False until it is known. */
function useMayBeSaved({ key, mayBeSaved }: Partial<ViewedImage> = {}): boolean {
  const [answer, setAnswer] = useState<{ key: typeof key; isYes: boolean }>();
  useEffect(() => {
    let isWanted = true;
    void mayBeSaved?.().then((isYes) => isWanted && setAnswer({ key, isYes }));
    return () => {
      isWanted = false;
    };
  }, [key]);
  return !mayBeSaved || (answer !== undefined && answer.key === key && answer.isYes);
}
