import { useEffect, useRef } from "react";
import { useLoaded } from "../../base/useLoaded.ts";
import { useAccount } from "../../models/useAccount.ts";
import { usePerson } from "../../people/usePeople.ts";
import { TDParse } from "../../records/TDParse.ts";

/** A user's profile photos, the newest first. They are asked for anew when the user shows another one. */
export function useProfilePhotos(userId: number, limit: number) {
  const { td } = useAccount();
  const shown = usePerson(userId)?.user.profile_photo?.id;
  const photos = useLoaded(async () => {
    const list = await td.query({ "@type": "getUserProfilePhotos", user_id: userId, offset: 0, limit });
    return list.photos.flatMap((photo) => TDParse.photoAttachment(photo).image ?? []);
  });
  const { reload } = photos;
  const loaded = useRef(shown);
  useEffect(() => {
    if (loaded.current === shown) return;
    loaded.current = shown;
    void reload();
  }, [shown, reload]);
  return photos;
}
