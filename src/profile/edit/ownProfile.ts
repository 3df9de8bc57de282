/*
 * Ties each piece of the signed-in user's profile to the TDLib requests that read and write it.
 * ofUser and ofInfo give the settings their common half: how to load a value, find it in an
 * update, renew it and report a refusal. Each setting adds its own send and may replace parts of
 * that half. Bio and birthday come from the full info, the rest from the user.
 */
import type { birthdate, InputChatPhoto$Input, user, userFullInfo } from "../../../protocol/generated/td.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import type { Account } from "../../models/Account.ts";
import { KeptSettings } from "../../tdlib/choices/KeptSettings.ts";
import { KeptText } from "../../tdlib/choices/KeptText.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdUpdate } from "../../tdlib/TdUpdate.ts";
import { fullName, splitName } from "./splitName.ts";
import { unfinishedProfile } from "./unfinishedProfile.ts";

/** A new photo or film for the profile, in a temporary file. */
export interface AvatarFile {
  /**
   * Decides how the file is sent: as a static photo or as an animation.
   */
  readonly kind: "still" | "moving";
  readonly path: string;
}

/** What others see of the signed-in user. Each piece is changed by itself. */
export const ownProfile = perAccount((account: Account) => {
  const { td, people } = account;
  const getMe = () => td.query({ "@type": "getMe" });
  const getInfo = () => td.query({ "@type": "getUserFullInfo", user_id: people.myId });

  /** TDLib answers with what it knows, and only then asks Telegram for what is older than a minute. */
  const renew = async () => {
    // Nothing is returned from here; newer values reach the settings as updates, through read.
    await td.ask({ "@type": "getUserFullInfo", user_id: people.myId });
    await td.whenUpToDate();
  };
  const onRefused = (error: unknown) => showFailure(error, "editProfileSaveFailed");

  // For what stands in the user object. The select function wraps its value in an object, so an
  // emptied username arrives as { text: "" } and can't be mistaken for the undefined with which
  // read passes over updates that don't concern it.
  const ofUser = <T>(select: (user: user) => T) => ({
    load: async () => select(await getMe()),
    read: (update: TdUpdate) =>
      update["@type"] === "updateUser" && update.user.id === people.myId ? select(update.user) : undefined,
    renew,
    onRefused,
  });
  // The same for what stands in the full info, which has a request and an update of its own.
  const ofInfo = <T>(select: (info: userFullInfo) => T) => ({
    load: async () => select(await getInfo()),
    read: (update: TdUpdate) =>
      update["@type"] === "updateUserFullInfo" && update.user_id === people.myId
        ? select(update.user_full_info)
        : undefined,
    renew,
    onRefused,
  });

  // Holds refused choices, so that the user needn't make them again. Birthday and both colours put
  // theirs in through keepRefused.
  const unfinished = unfinishedProfile(td);

  return {
    name: new KeptText(td, "profile/name", {
      ...ofUser((user) => ({ text: fullName(user) })),
      // Asks for the user just before sending, because the split depends on the present first
      // name: with "Mary Ann" as the first name, "Mary Ann Jones" is sent with the last name
      // "Jones".
      send: async (_, { text }) => td.query({ "@type": "setName", ...splitName(text, await getMe()) }),
    }),

    username: new KeptText(td, "profile/username", {
      ...ofUser(({ usernames }) => ({ text: usernames?.editable_username ?? "" })),
      send: (_, { text }) => td.query({ "@type": "setUsername", username: text }),
      // Has to stand after the spread, or the common message would replace it.
      onRefused: (error) => showFailure(error, "editProfileUsernameUnavailable"),
    }),

    bio: new KeptText(td, "profile/bio", {
      ...ofInfo(({ bio }) => ({ text: bio?.text ?? "" })),
      send: (_, { text }) => td.query({ "@type": "setBio", bio: text }),
    }),

    birthday: new KeptSettings<{ date: birthdate | null }>(td, "profile/birthday", {
      ...ofInfo(({ birthdate = null }) => ({ date: birthdate })),
      // For null the field is left out altogether, which tells TDLib to remove the birthday.
      send: (_, { date }) => td.query({ "@type": "setBirthdate", ...(date && { birthdate: date }) }),
      keepRefused({ date }) {
        // Kept in the form the wheels use, without the type mark. A refused removal has no date to
        // keep.
        if (date) unfinished.birthday.keep({ day: date.day, month: date.month, year: date.year });
      },
    }),

    nameColor: new KeptSettings<{ id: number }>(td, "profile/nameColor", {
      ...ofUser(({ accent_color_id: id }) => ({ id })),
      send: (_, { id }) =>
        td.query({ "@type": "setAccentColor", accent_color_id: id, background_custom_emoji_id: "0" }),
      keepRefused: ({ id }) => unfinished.nameColor.keep(id),
    }),

    profileColor: new KeptSettings<{ id: number }>(td, "profile/profileColor", {
      ...ofUser(({ profile_accent_color_id: id }) => ({ id })),
      send: (_, { id }) =>
        td.query({
          "@type": "setProfileAccentColor",
          profile_accent_color_id: id,
          profile_background_custom_emoji_id: "0",
        }),
      keepRefused: ({ id }) => unfinished.profileColor.keep(id),
    }),

    /** Telegram's number of the present one, or the file that shall take its place. */
    photo: new KeptSettings<{ photo: string | AvatarFile }>(td, "profile/photo", {
      ...ofUser(({ profile_photo }) => ({ photo: profile_photo?.id ?? "" })),
      isTransformed: true,
      // A string is the number of a photo that is already there, so there is nothing to send. For
      // a file the toast comes after the wait: a refusal throws past it, and the user isn't told
      // of a success.
      async send(_, { photo }) {
        if (typeof photo === "string") return;
        await td.query({ "@type": "setProfilePhoto", photo: photoOf(photo), is_public: false });
        showToast("editProfileAvatarUpdated", td);
      },
      onRefused: (error) => showFailure(error, "editProfileAvatarUpdateFailed"),
    }),
  };
});

/**
 * Taken from the object itself, so a new setting is part of the type without a second declaration.
 */
export type OwnProfile = ReturnType<typeof ownProfile>;

/**
 * Wraps the local path in the input that fits its kind; an animation is shown by its first frame
 * where it stands still.
 */
function photoOf({ kind, path }: AvatarFile): InputChatPhoto$Input {
  const file = { "@type": "inputFileLocal", path } as const;
  return kind === "still"
    ? { "@type": "inputChatPhotoStatic", photo: file }
    : { "@type": "inputChatPhotoAnimation", animation: file, main_frame_timestamp: 0 };
}
