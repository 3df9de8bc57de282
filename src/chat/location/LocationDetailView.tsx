import { useEffect, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import type { MessageLocation } from "../../records/MessageMedia.ts";
import page from "../../theme/page.module.css";
import text from "../../theme/text.module.css";
import { findAddress, shortAddress } from "./findAddress.ts";
import styles from "./LocationDetailView.module.css";
import { MapArea } from "./MapArea.tsx";
import { MapPicture } from "./MapPicture.tsx";

interface LocationDetailProps {
  readonly location: MessageLocation;
  /** From a secret chat: nobody is told where exactly it is. */
  readonly isSecret: boolean;
}

/** A location on a large map, with its address. */
export function LocationDetailView({ location, isSecret }: LocationDetailProps) {
  const { l10n } = useL10n();
  const { address, isLoading } = useAddress(location, isSecret);
  const title = location.title?.trim() || (address && shortAddress(address)) || l10n("composerLocation");
  const known = location.address?.trim() || address;
  const coordinates = `${location.latitude.toFixed(6)}, ${location.longitude.toFixed(6)}`;
  return (
    <div className={page.page}>
      <NavHeader title="composerLocation" />
      <MapArea
        center={location}
        label={title}
        still={
          <MapPicture
            className={styles.still}
            location={location}
            width={640}
            height={640}
            isSecret={isSecret}
          />
        }
      />
      <div className={styles.panel}>
        <AppIcon icon="mapPinSolid" size={20} color="var(--brand)" />
        <div className={text.lines}>
          <h2 dir="auto" className={classNames(styles.title, text.oneLine)}>
            {title}
          </h2>
          <span dir="auto" className={classNames(text.twoLines, styles.subtitle)}>
            {known || (isLoading ? l10n("locationDetailFetchingLocation") : coordinates)}
          </span>
        </div>
      </div>
    </div>
  );
}

/** What the location is called, asked for only when its message doesn't say so. */
function useAddress(location: MessageLocation, isSecret: boolean) {
  const { localizations } = useL10n();
  const { platform } = useModels();
  const [address, setAddress] = useState<string>();
  const [isLoading, setIsLoading] = useState(false);
  const isAsked = !isSecret && !(location.title?.trim() && location.address?.trim());
  const language = localizations.tag;
  useEffect(() => {
    if (!isAsked) return;
    let isWanted = true;
    setIsLoading(true);
    void findAddress(location, language, platform)
      .catch(() => undefined)
      .then((found) => {
        if (!isWanted) return;
        setAddress(found);
        setIsLoading(false);
      });
    return () => {
      isWanted = false;
    };
  }, [isAsked, location, language, platform]);
  return { address, isLoading };
}
