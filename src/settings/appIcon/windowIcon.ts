import type { NativeChannels } from "../../../protocol/NativeChannels.ts";
import { appIconPictures } from "../../components/icons/appIconPictures.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { appIconKey } from "./AppIconController.ts";
import { AppIconVariant } from "./AppIconVariant.ts";
import { drawBadge } from "./drawBadge.ts";

export type WindowIcon = Pick<NativeChannels, "zelk/app_badge" | "zelk/app_icon">;

const programName = "Zelk";

/**
 * Here the icon is that of the program's window, which the page itself sets, badge and all. The window
 * forgets it when it closes, and gets the stored one back at the start.
 */
export function windowIcon(preferences: Preferences): WindowIcon {
  let variant = AppIconVariant.fromKey(preferences.getString(appIconKey));
  let count = 0;
  const show = async () => {
    const link = document.querySelector<HTMLLinkElement>('link[rel="icon"]');
    if (!link) throw new Error("The window has no icon");
    const plain = appIconPictures[variant.key];
    if (count === 0) link.href = plain;
    else {
      const wanted = { variant, count };
      const drawn = await drawBadge(plain, count);
      // Another icon or count may have come while this one was drawn.
      if (wanted.variant === variant && wanted.count === count) link.href = drawn;
    }
  };
  return {
    "zelk/app_icon": {
      isSupported: async () => true,
      async currentIcon() {
        await show();
        return variant.key;
      },
      setIcon({ name }) {
        variant = AppIconVariant.fromKey(name);
        return show();
      },
    },
    "zelk/app_badge": {
      setBadge(badge) {
        count = badge.count;
        document.title = count > 0 ? `(${count}) ${programName}` : programName;
        return show();
      },
    },
  };
}
