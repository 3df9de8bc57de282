import { useEffect, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import type { Pages } from "../../navigation/Pages.ts";
import type { MessageLocation } from "../../records/MessageMedia.ts";
import { isSecretChat } from "../../tdlib/isSecretChat.ts";
import page from "../../theme/page.module.css";
import text from "../../theme/text.module.css";
import { useMessageNow } from "../useMessageNow.ts";
import { findAddress, shortAddress } from "./findAddress.ts";
import styles from "./LocationDetailView.module.css";
import { MapArea } from "./MapArea.tsx";
import { MapPicture } from "./MapPicture.tsx";

/** A message's location on a large map, with its address. Whoever shares theirs may be under way. */
export function LocationDetailView({ message }: Pages["location"]["input"]) {
  const location = useMessageNow(message).location ?? message.location!;
  // Nobody is told where exactly it is.
  const isSecret = isSecretChat(message.chatId ?? 0);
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
  // Whoever shares where they are tells it again also while they stay there.
  const { latitude, longitude } = location;
  const language = localizations.tag;
  useEffect(() => {
    if (!isAsked) return;
    let isWanted = true;
    setIsLoading(true);
    void findAddress({ latitude, longitude }, language, platform)
      .catch(() => undefined)
      .then((found) => {
        if (!isWanted) return;
        setAddress(found);
        setIsLoading(false);
      });
    return () => {
      isWanted = false;
    };
  }, [isAsked, latitude, longitude, language, platform]);
  return { address, isLoading };
}
