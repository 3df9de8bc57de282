import { useEffect, useState } from "react";
import type { file } from "../../../protocol/generated/td.ts";
import { classNames } from "../../base/classNames.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { TDImage } from "../../components/pictures/TDImage.tsx";
import { useAccount } from "../../models/useAccount.ts";
import type { MessageLocation } from "../../records/MessageMedia.ts";
import { TDParse } from "../../records/TDParse.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { untilAnswered } from "../../tdlib/untilAnswered.ts";
import styles from "./MapPicture.module.css";

interface MapPictureProps {
  location: MessageLocation;
  /** What part of the map to ask for, in layout pixels. */
  width: number;
  height: number;
  /** Gives it its size on the screen. */
  className?: string;
  /** Telegram mustn't learn of the location: the ground stays plain. */
  isSecret: boolean;
}

/** What Telegram has drawn already: whoever scrolls back doesn't wait for it again. */
const mapOf = perAccount((_: TdAccount, ..._place: number[]): { picture?: TdFileRef } => ({}));

/** A still map around a location, as Telegram draws it: a plain ground until it is there. */
export function MapPicture({ location, width, height, className, isSecret }: MapPictureProps) {
  const { latitude, longitude } = location;
  const { td } = useAccount();
  const map = mapOf(td, latitude, longitude, width, height);
  const [, setArrived] = useState<unknown>();
  useEffect(() => {
    if (map.picture || isSecret) return;
    let isWanted = true;
    const location = { "@type": "location", latitude, longitude, horizontal_accuracy: 0 } as const;
    const look = { zoom: 16, width, height, scale: 2, chat_id: 0 };
    const ask = () => td.query({ "@type": "getMapThumbnailFile", location, ...look });
    const show = (file: file) => {
      map.picture = TDParse.fileRef(file);
      if (isWanted) setArrived(map);
    };
    untilAnswered(ask, () => isWanted).then(show, () => {});
    return () => {
      isWanted = false;
    };
  }, [td, map, latitude, longitude, width, height, isSecret]);
  return (
    <span className={classNames(styles.map, className)}>
      <TDImage image={map.picture} />
      <AppIcon icon="mapPinSolid" size={32} className={styles.pin} />
    </span>
  );
}
