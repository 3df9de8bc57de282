import { TelegramError } from "../line/TelegramSession.ts";
import type { Written } from "../scheme/Tl.ts";
import { newMovingPortrait, newPortrait, uploaded } from "./files.ts";
import type { Methods } from "./Methods.ts";
import { personOf } from "./people.ts";

/** Photos that people have of themselves. */
export const portraits: Methods = {
  "photos.getUserPhotos": (account, { user_id, offset, limit }) => {
    const { photos = [] } = personOf(account, user_id);
    return {
      _: "photos.photosSlice",
      count: photos.length,
      photos: photos.slice(offset, offset + limit) as Written<"Vector<Photo>">,
    };
  },
  "photos.uploadProfilePhoto": (account, { file, video }) => {
    if (!file && !video) throw new TelegramError(400, "PHOTO_FILE_MISSING");
    const me = account.people.get(account.me)!;
    const photo = video
      ? newMovingPortrait(account, uploaded(account, video))
      : newPortrait(account, uploaded(account, file!));
    me.photos = [photo, ...(me.photos ?? [])];
    account.mention({ _: "updateUser", user_id: account.me });
    account.neighbours?.showProfile(account);
    return { _: "photos.photo", photo };
  },
  "photos.deletePhotos": (account, { id: asked }) => {
    const me = account.people.get(account.me)!;
    const ids = asked.flatMap((one) => (one._ === "inputPhoto" ? [one.id] : []));
    me.photos = me.photos?.filter(({ id }) => !ids.includes(id));
    account.mention({ _: "updateUser", user_id: account.me });
    account.neighbours?.showProfile(account);
    return ids;
  },
};
