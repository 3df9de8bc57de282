import { useSaving } from "../../components/settings/useSaving.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { useTextEdit } from "../../navigation/useTextEdit.ts";
import type { Person } from "../../people/Person.ts";
import { askBirthday } from "./askBirthday.tsx";
import { fullName, splitName } from "./splitName.ts";

const bioLength = 70;
const defaultColor = -1;

type EditedRow = "name" | "username" | "bio" | "birthday" | "nameColor" | "profileColor";

/**
 * What a tap on each row of the profile does, and whether it is being saved. What is shown follows Telegram, so a refused
 * edit changes nothing.
 */
export function useProfileEdits(me: Person) {
  const { td, people } = useAccount();
  const navigator = useNavigator();
  const edit = useTextEdit();
  const saving = useSaving<EditedRow>();

  const save = (row: EditedRow, work: () => Promise<unknown>, failure: TextKey = "editProfileSaveFailed") =>
    saving.save(
      row,
      async () => {
        await work();
        await people.loadUserInfo(me.id);
      },
      failure,
    );

  const editText = (
    row: EditedRow,
    input: Pages["editField"]["input"],
    send: (text: string) => Promise<unknown>,
    failure?: TextKey,
  ) => edit(input, (text) => save(row, () => send(text), failure));

  const edits: Record<EditedRow, () => Promise<void>> = {
    name: () =>
      editText(
        "name",
        { title: "editProfileChangeName", text: fullName(me.user), hint: "loginFirstName" },
        async (name) => name && td.query({ "@type": "setName", ...splitName(name, me.user) }),
      ),

    username: () =>
      editText(
        "username",
        {
          title: "editProfileChangeUsername",
          text: me.user.usernames?.editable_username ?? "",
          hint: "editProfileSetUsername",
          prefix: "@",
          isVerbatim: true,
        },
        (username) => td.query({ "@type": "setUsername", username }),
        "editProfileUsernameUnavailable",
      ),

    bio: () =>
      editText(
        "bio",
        {
          title: "editProfileChangeBio",
          text: people.userInfo(me.id)?.bio?.text ?? "",
          hint: "editProfileBioPlaceholder",
          isMultiline: true,
          maxLength: bioLength,
        },
        (bio) => td.query({ "@type": "setBio", bio }),
      ),

    async birthday() {
      const birthdate = await askBirthday(people.userInfo(me.id)?.birthdate);
      if (birthdate === undefined) return;
      await save("birthday", () => td.query({ "@type": "setBirthdate", ...(birthdate && { birthdate }) }));
    },

    async nameColor() {
      const selectedId = me.accentColorId;
      const accent_color_id = await navigator.push("accentColorPicker", {
        title: "editProfileNameColor",
        description: "editProfileNameColorDescription",
        selectedId,
        allowDefault: false,
      });
      if (accent_color_id === undefined || accent_color_id < 0 || accent_color_id === selectedId) return;
      await save("nameColor", () =>
        td.query({ "@type": "setAccentColor", accent_color_id, background_custom_emoji_id: "0" }),
      );
    },

    async profileColor() {
      const selectedId = me.user.profile_accent_color_id ?? defaultColor;
      const profile_accent_color_id = await navigator.push("accentColorPicker", {
        title: "editProfileProfileColor",
        description: "editProfileProfileColorDescription",
        selectedId,
        allowDefault: true,
      });
      if (profile_accent_color_id === undefined || profile_accent_color_id === selectedId) return;
      await save("profileColor", () =>
        td.query({
          "@type": "setProfileAccentColor",
          profile_accent_color_id,
          profile_background_custom_emoji_id: "0",
        }),
      );
    },
  };
  return (row: EditedRow) => ({ onTap: () => void edits[row](), isSaving: saving.isSaving(row) });
}
