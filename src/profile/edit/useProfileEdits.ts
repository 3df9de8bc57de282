/*
 * Turns the fields of the own profile into tap handlers, one for each editable row. Name, username
 * and bio go through the shared text editor, while the birthday and both colors open a picker and
 * pass its answer to the function that beginChange gave them. The pickers also receive the
 * account's unfinished choices.
 */
import { useAccount } from "../../models/useAccount.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { useTextEdit } from "../../navigation/useTextEdit.ts";
import { askBirthday } from "./askBirthday.tsx";
import type { OwnProfile } from "./ownProfile.ts";
import { unfinishedProfile } from "./unfinishedProfile.ts";

const bioLength = 70;

/** What a tap on each row of the profile does. */
export function useProfileEdits(profile: OwnProfile) {
  const { name, username, bio, birthday, nameColor, profileColor } = profile;
  const unfinished = unfinishedProfile(useAccount().td);
  const navigator = useNavigator();
  const edit = useTextEdit();
  return {
    name: () => edit(name, { title: "editProfileChangeName", hint: "editProfileName", isRequired: true }),

    username: () =>
      edit(username, {
        title: "editProfileChangeUsername",
        hint: "editProfileSetUsername",
        prefix: "@",
        isVerbatim: true,
      }),

    bio: () =>
      edit(bio, {
        title: "editProfileChangeBio",
        hint: "editProfileBioPlaceholder",
        isMultiline: true,
        maxLength: bioLength,
      }),

    async birthday() {
      // The change begins before the picker opens, and finish is called only once there is an
      // answer.
      const finish = birthday.beginChange();
      const date = await askBirthday(birthday.shown?.date ?? undefined, unfinished.birthday);
      // Only undefined means that nothing was chosen.
      if (date !== undefined) finish({ date });
    },

    async nameColor() {
      const finish = nameColor.beginChange();
      const id = await navigator.push("accentColorPicker", {
        title: "editProfileNameColor",
        description: "editProfileNameColorDescription",
        selectedId: nameColor.shown?.id,
        kept: unfinished.nameColor,
        allowDefault: false,
      });
      // The default isn't on offer here, so a negative id is dropped: -1 changes nothing, while 0
      // is a color.
      if (id !== undefined && id >= 0) finish({ id });
    },

    async profileColor() {
      const finish = profileColor.beginChange();
      const id = await navigator.push("accentColorPicker", {
        title: "editProfileProfileColor",
        description: "editProfileProfileColorDescription",
        selectedId: profileColor.shown?.id,
        kept: unfinished.profileColor,
        allowDefault: true,
      });
      // Unlike for the name, a negative id passes, because this picker allows the default.
      if (id !== undefined) finish({ id });
    },
  };
}
