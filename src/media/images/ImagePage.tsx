import { type CSSProperties, type Ref, useEffect, useRef, useState } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { whenWiped } from "../../base/whenWiped.ts";
import { Button } from "../../components/controls/Button.tsx";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { loadedPictures } from "../../components/pictures/LoadedPictures.ts";
import { miniThumbAddress } from "../../components/pictures/miniThumbAddress.ts";
import { usePictureFiles } from "../../components/pictures/PictureFiles.ts";
import { useDownloadProgress } from "../../components/pictures/useDownloadProgress.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import text from "../../theme/text.module.css";
import styles from "./FullImageViewer.module.css";
import { readToFit } from "./readToFit.ts";
import { showBitmap } from "./showBitmap.ts";
import { usePictureAddress } from "./usePictureAddress.ts";

interface ImagePageProps {
  image: TdFileRef;
  /** How many pages after the one in view; below 0 before it. */
  offset: number;
  isZoomed: boolean;
  /** Resolves when the viewer has opened: until then the small picture stays. */
  opened: () => Promise<void>;
  /** What the address of the picture was in the view it was tapped in. */
  seenAddress?: string;
  /** Another number when the window has another size. */
  windowSize: number;
  /** Set to the picture once it can be zoomed. */
  pictureRef?: Ref<HTMLDivElement>;
  onDrawn: () => void;
}

/** One picture, fitted into the window. A large one is only drawn in full while it is zoomed. */
export function ImagePage(props: ImagePageProps) {
  const { image, offset, isZoomed, opened, seenAddress, windowSize, pictureRef, onDrawn } = props;
  const isCurrent = offset === 0;
  const { l10n } = useL10n();
  const files = usePictureFiles();
  const [attempt, setAttempt] = useState(0);
  const comesByItself = useSelector(useModels().autoDownload, (model) => model.loadsLargePhotos);
  const [wasLookedAt, setLookedAt] = useState(isCurrent);
  if (isCurrent && !wasLookedAt) setLookedAt(true);
  const isWanted = comesByItself || wasLookedAt;
  const canvas = useRef<HTMLCanvasElement>(null);
  const { address, hasFailed } = usePictureAddress(image.id, canvas, attempt, isWanted);
  const [drawn, setDrawn] = useState<string>();
  const [broken, setBroken] = useState<string>();

  useEffect(() => {
    if (!address) return;
    const wanted = new AbortController();
    setBroken(undefined);
    const draw = async () => {
      const bitmap = await readToFit(address, wanted.signal);
      await opened();
      if (wanted.signal.aborted) return bitmap.close();
      showBitmap(canvas.current!, bitmap);
      setDrawn(address);
      onDrawn();
    };
    const begin = () => void draw().catch(() => !wanted.signal.aborted && setBroken(address));
    const wipes = whenWiped(canvas.current!, begin);
    begin();
    return () => {
      wipes.dispose();
      wanted.abort();
    };
  }, [address, attempt, opened, windowSize, onDrawn]);

  const smaller = [image.mediumId, image.thumbnail?.id]
    .map((id) => (id ? files.cachedAddress(id) : undefined))
    .find((address) => address !== undefined && loadedPictures.has(address));
  const preview = smaller ?? seenAddress ?? miniThumbAddress(image);
  const isHere = address !== undefined && drawn === address;
  const isLost = hasFailed || (address !== undefined && broken === address);
  return (
    <div
      className={styles.page}
      style={{ "--offset": offset } as CSSProperties}
      aria-hidden={!isCurrent}
      inert={!isCurrent}
      data-image-page={isCurrent ? "current" : ""}
    >
      <div ref={isHere && isCurrent ? pictureRef : undefined} className={styles.picture}>
        {preview && !isHere && <img src={preview} decoding="sync" alt="" draggable={false} />}
        <canvas
          ref={canvas}
          role="img"
          aria-label={l10n("composerImage")}
          style={{ visibility: isHere ? undefined : "hidden" }}
        />
        {isHere && isZoomed && <WholePicture address={address} />}
      </div>
      {!isHere && isWanted && (
        <div className={styles.state} role="status">
          {isLost ? (
            <div className={styles.failure}>
              <p className={text.callout}>{l10n("fileDetailDownloadFailed")}</p>
              <Button onTap={() => setAttempt((count) => count + 1)}>{l10n("commonTryAgain")}</Button>
            </div>
          ) : (
            <Download fileId={image.id} isBare={preview === undefined} />
          )}
        </div>
      )}
    </div>
  );
}

/** A picture that comes at once needs no ring around nothing. */
function Download({ fileId, isBare }: { fileId: number; isBare: boolean }) {
  const { l10n } = useL10n();
  const progress = useDownloadProgress(fileId);
  if (!isBare && !progress?.isActive) return null;
  return (
    <ProgressRing
      fraction={progress?.fraction}
      size={46}
      stroke={3}
      color="#fff"
      trackColor="rgb(255 255 255 / 0.24)"
      label={l10n("topicChatLoading")}
    />
  );
}

/** Lies over the fitted picture once it is decoded. */
function WholePicture({ address }: { address: string }) {
  const picture = useRef<HTMLImageElement>(null);
  const [isReady, setReady] = useState(false);
  useEffect(() => {
    let isWanted = true;
    picture.current!.decode().then(
      () => isWanted && setReady(true),
      () => {},
    );
    return () => {
      isWanted = false;
    };
  }, []);
  return (
    <img
      ref={picture}
      src={address}
      alt=""
      draggable={false}
      data-whole
      style={{ visibility: isReady ? undefined : "hidden" }}
    />
  );
}
