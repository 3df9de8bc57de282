import { type ReactNode, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import styles from "./MapArea.module.css";
import { type MapPoint, TileMap } from "./TileMap.tsx";

interface MapAreaProps {
  center: MapPoint;
  label: string;
  /** What is to be seen until the map is, or when it can't be had. */
  still?: ReactNode;
  onMove?: (center: MapPoint) => void;
  /** What lies over the map. */
  children?: ReactNode;
}

/** A map that fills its place, and says when it can't be loaded. */
export function MapArea({ center, label, still, onMove, children }: MapAreaProps) {
  const { l10n } = useL10n();
  const { mapTileUrl, mapAttribution } = useModels().platform.settings;
  const [attempt, setAttempt] = useState(0);
  const [isShown, setIsShown] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const retry = () => {
    setHasFailed(false);
    setAttempt(attempt + 1);
  };
  const isHidden = still !== undefined && !isShown;
  return (
    <div className={styles.ground}>
      {still && !isShown && <div key={attempt}>{still}</div>}
      {(mapTileUrl !== "" || !still) && (
        <TileMap
          className={classNames(styles.map, isHidden && styles.hidden)}
          center={center}
          label={label}
          attempt={attempt}
          onLoaded={(hasTiles) => {
            if (hasTiles) setIsShown(true);
            setHasFailed(!hasTiles);
          }}
          onMove={onMove}
        />
      )}
      {isShown && <span className={styles.attribution}>{mapAttribution}</span>}
      {children}
      {hasFailed && (
        <div className={styles.failure} role="alert">
          {l10n("locationMapFailed")}
          <Pressable className={styles.retry} onTap={retry}>
            {l10n("commonTryAgain")}
          </Pressable>
        </div>
      )}
    </div>
  );
}
