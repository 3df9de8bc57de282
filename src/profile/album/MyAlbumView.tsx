/*
 * Shows a user's profile photos as a grid under a header. Album asks for them once, up to the
 * limit, and chooses between the grid, a failure with a retry, an empty state and a progress ring.
 */
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import type { Pages } from "../../navigation/Pages.ts";
import styles from "./MyAlbumView.module.css";
import { PhotoTile } from "./PhotoTile.tsx";
import { useProfilePhotos } from "./useProfilePhotos.ts";

/** As many as Telegram gives at once. */
const limit = 100;

/** The profile photos of a user, side by side. */
export function MyAlbumView({ userId, showsBack }: Pages["profileAlbum"]["input"]) {
  return (
    <div className={styles.page}>
      <NavHeader title="chatInfoAlbum" showBack={showsBack} />
      <Album userId={userId} />
    </div>
  );
}

function Album({ userId }: { userId: number }) {
  const { value: photos, hasFailed, error, reload } = useProfilePhotos(userId, limit);
  // Photos in hand win over a failure: when both are there, the grid stays. An empty list goes on
  // to the checks below.
  if (photos && photos.length > 0) {
    return (
      <div className={styles.photos}>
        {photos.map((photo, index) => (
          <PhotoTile key={photo.id} photos={photos} index={index} />
        ))}
      </div>
    );
  }
  // Comes before the empty state, so that a failure isn't passed off as a user without photos.
  if (hasFailed) return <LoadFailure error={error} onRetry={() => void reload()} />;
  // Only an empty list gets here; undefined means that nothing has come yet, and falls through to
  // the ring.
  if (photos) return <NoPhotos />;
  return (
    <div className={styles.loading}>
      <ProgressRing size={28} />
    </div>
  );
}

function NoPhotos() {
  return <EmptyState icon="photos" title="myAlbumNoPhotos" />;
}
