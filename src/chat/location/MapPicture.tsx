import { useEffect, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { TDImage } from "../../components/pictures/TDImage.tsx";
import { useAccount } from "../../models/useAccount.ts";
import type { MessageLocation } from "../../records/MessageMedia.ts";
import { TDParse } from "../../records/TDParse.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import styles from "./MapPicture.module.css";

interface MapPictureProps {
  location: MessageLocation;
  /** What part of the map to ask for, in layout pixels. */
  width: number;
  height: number;
  /** Gives it its size on the screen. */
  className?: string;
}

/** A still map around a place, as Telegram draws it: a plain ground until it is there. */
export function MapPicture({ location, width, height, className }: MapPictureProps) {
  const { latitude, longitude } = location;
  const { td } = useAccount();
  const [picture, setPicture] = useState<TdFileRef>();
  useEffect(() => {
    let isWanted = true;
    const place = { "@type": "location", latitude, longitude, horizontal_accuracy: 0 } as const;
    const look = { zoom: 16, width, height, scale: 2, chat_id: 0 };
    void td.ask({ "@type": "getMapThumbnailFile", location: place, ...look }).then((file) => {
      if (isWanted) setPicture(TDParse.fileRef(file));
    });
    return () => {
      isWanted = false;
    };
  }, [td, latitude, longitude, width, height]);
  return (
    <span className={classNames(styles.map, className)}>
      <TDImage image={picture} />
      <AppIcon icon="mapPinSolid" size={32} className={styles.pin} />
    </span>
  );
}
