import { classNames } from "../base/classNames.ts";
import { LoadFailure } from "../components/labels/LoadFailure.tsx";
import { SettingsCard } from "../components/settings/SettingsCard.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import text from "../theme/text.module.css";
import { PhotoTile } from "./album/PhotoTile.tsx";
import { useProfilePhotos } from "./album/useProfilePhotos.ts";
import styles from "./PhotosCard.module.css";
import type { Profile } from "./useProfile.ts";

const limit = 12;

/** The latest profile photos in one row. */
export function PhotosCard({ profile: { userId, person } }: { profile: Profile }) {
  const { l10n } = useL10n();
  const { value: photos = [], isLoading, hasFailed, error, reload } = useProfilePhotos(userId, limit);
  const isExpected = isLoading && person?.photo !== undefined;
  if (photos.length === 0 && !hasFailed && !isExpected) return null;
  return (
    <SettingsCard>
      <h2 className={classNames(styles.title, text.body)}>
        {l10n("profileDetailFeaturedPhotos")}
        {photos.length > 0 && <span className={text.footnote}>{photos.length}</span>}
      </h2>
      {photos.length === 0 && !isExpected ? (
        <LoadFailure error={error} onRetry={() => void reload()} />
      ) : (
        <div className={styles.photos}>
          {photos.length === 0 && <span className={styles.blank} />}
          {photos.map((photo, index) => (
            <PhotoTile key={photo.id} photos={photos} index={index} />
          ))}
        </div>
      )}
    </SettingsCard>
  );
}
