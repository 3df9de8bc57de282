import { useEffect, useRef } from "react";
import { reportError } from "../../base/reportError.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import type { AnyKey } from "../../l10n/AppLocalizations.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { refusalText } from "../../l10n/refusalText.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import type { Person } from "../../people/Person.ts";
import { askBirthday } from "./askBirthday.tsx";
import { fullName, splitName } from "./splitName.ts";

const bioLength = 70;
const defaultColor = -1;

/** One edit for each row of the profile. What is shown follows Telegram, so a refused edit changes nothing. */
export function useProfileEdits(me: Person) {
  const { td, people } = useAccount();
  const navigator = useNavigator();
  const isShown = useRef(true);
  useEffect(() => {
    isShown.current = true;
    people.loadUserInfo(me.id).catch(reportError);
    return () => {
      isShown.current = false;
    };
  }, [people, me.id]);

  const save = async (work: () => Promise<unknown>, failure: AnyKey = "editProfileSaveFailed") => {
    try {
      await work();
      await people.loadUserInfo(me.id);
    } catch (error) {
      const reason = refusalText(error);
      if (isShown.current) showToast(reason ? `${AppStrings.t(failure)}: ${reason}` : failure);
    }
  };

  return {
    async name() {
      const text = fullName(me.user);
      const edited = await navigator.push("editField", {
        title: "editProfileChangeName",
        text,
        hint: "loginFirstName",
      });
      if (!edited || edited === text) return;
      await save(() => td.query({ "@type": "setName", ...splitName(edited, me.user) }));
    },

    async username() {
      const text = me.username ?? "";
      const username = await navigator.push("editField", {
        title: "editProfileChangeUsername",
        text,
        hint: "editProfileSetUsername",
        prefix: "@",
        isVerbatim: true,
      });
      if (username === undefined || username === text) return;
      await save(() => td.query({ "@type": "setUsername", username }), "editProfileUsernameUnavailable");
    },

    async bio() {
      const text = people.userInfo(me.id)?.bio?.text ?? "";
      const bio = await navigator.push("editField", {
        title: "editProfileChangeBio",
        text,
        hint: "editProfileBioPlaceholder",
        isMultiline: true,
        maxLength: bioLength,
      });
      if (bio === undefined || bio === text) return;
      await save(() => td.query({ "@type": "setBio", bio }));
    },

    async birthday() {
      const birthdate = await askBirthday(people.userInfo(me.id)?.birthdate);
      if (birthdate === undefined) return;
      await save(() => td.query({ "@type": "setBirthdate", ...(birthdate && { birthdate }) }));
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
      await save(() =>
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
      await save(() =>
        td.query({
          "@type": "setProfileAccentColor",
          profile_accent_color_id,
          profile_background_custom_emoji_id: "0",
        }),
      );
    },
  };
}
