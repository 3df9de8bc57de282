import { type CSSProperties, type KeyboardEvent, useEffect, useLayoutEffect, useRef, useState } from "react";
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

export interface ImageViewerOptions {
  /** Whether the picture at this index may leave the program; all may without it. */
  readonly mayBeSaved?: (index: number) => Promise<boolean>;
  /** A picture is there, and nothing covers it. */
  readonly onSeen?: () => void;
}

interface ImageViewerProps extends ImageViewerOptions {
  images: readonly TdFileRef[];
  initialIndex: number;
  /** How many have come before those that it was opened with. Pages keep their numbers: theirs are below 0. */
  before?: number;
  /** Another page is in view. */
  onTurn?: (page: number) => void;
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
  const { images, initialIndex, before = 0, from, mayBeSaved, onTurn, onSeen, onClose } = props;
  const { l10n } = useL10n();
  const { files } = useAccount();
  const last = Math.max(0, images.length - 1 - before);
  const first = Math.min(last, Math.max(0, initialIndex));
  const [index, setIndex] = useState(first);
  /** The page that was in view before, for as long as it slides away. */
  const [left, setLeft] = useState(first);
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
  const place = index + before;
  const canSave = useMayBeSaved(place, mayBeSaved);

  const turn = (step: number) => setIndex((at) => Math.min(last, Math.max(-before, at + step)));
  const actions = useRef({ index, before, last, turn, onClose });
  actions.current = { index, before, last, turn, onClose };

  useLayoutEffect(() => {
    // Also when the button that was pressed last is gone on the next page.
    (counter.current ?? viewer.current!).focus({ preventScroll: true });
  }, [index]);

  useLayoutEffect(() => {
    const page = stage.current!.querySelector("[data-image-page=current]");
    void (page ? growFrom(from, stage.current!, page) : Promise.resolve()).then(() => opening.resolve());
  }, []);

  useEffect(() => {
    const root = viewer.current!;
    const movements = new ViewerGestures(stage.current!, {
      picture: () => picture.current,
      hasPage: (step) => {
        const next = actions.current.index + step;
        return next >= -actions.current.before && next <= actions.current.last;
      },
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
    const timer = setTimeout(() => setLeft(index), slideMs);
    return () => clearTimeout(timer);
  }, [index]);

  useEffect(() => {
    onTurn?.(index);
  }, [index, onTurn]);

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
    const image = images[place];
    if (image) void saveImage(files, image, () => viewer.current !== null).catch(showFailure);
  };
  const start = Math.max(-before, Math.min(index - 1, left));
  const pages = images.slice(start + before, Math.max(index + 1, left) + 1 + before);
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
        <div className={styles.pages} style={{ "--page": index } as CSSProperties}>
          {pages.map((image, offset) => {
            const pageIndex = start + offset;
            const isCurrent = pageIndex === index;
            return (
              <ImagePage
                key={pageIndex}
                image={image}
                pageIndex={pageIndex}
                isCurrent={isCurrent}
                isZoomed={isCurrent && isZoomed}
                opened={opened}
                seenAddress={pageIndex === first ? seenAddress : undefined}
                windowSize={windowSize}
                pictureRef={picture}
                onDrawn={onDrawn}
              />
            );
          })}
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
        {images.length > 1 && (
          <span
            ref={counter}
            className={`${styles.counter} ${text.callout}`}
            // Screen readers leave it the arrow keys, and say where these lead.
            role="slider"
            tabIndex={0}
            aria-label={l10n("composerImage")}
            aria-valuemin={1}
            aria-valuemax={images.length}
            aria-valuenow={place + 1}
            aria-valuetext={`${place + 1} / ${images.length}`}
          >
            {place + 1} / {images.length}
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
function useMayBeSaved(index: number, ask: ImageViewerOptions["mayBeSaved"]): boolean {
  const [answer, setAnswer] = useState<{ index: number; isYes: boolean }>();
  useEffect(() => {
    let isWanted = true;
    void ask?.(index).then((isYes) => isWanted && setAnswer({ index, isYes }));
    return () => {
      isWanted = false;
    };
  }, [index, ask]);
  return !ask || (answer?.index === index && answer.isYes);
}
