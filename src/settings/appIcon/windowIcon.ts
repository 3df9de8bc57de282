import type { NativeChannels } from "../../../protocol/NativeChannels.ts";
import { delay } from "../../base/timing.ts";
import { appIconPictures } from "../../components/icons/appIconPictures.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { appIconKey } from "./AppIconController.ts";
import { AppIconVariant } from "./AppIconVariant.ts";
import { drawBadge } from "./drawBadge.ts";

export type WindowIcon = Pick<NativeChannels, "zelk/app_badge" | "zelk/app_icon">;

const programName = "Zelk";
/** At the icon's size more than two digits can't be read. */
const mostShown = 99;
/** Messages often come faster than a desktop can follow. */
const restMs = 300;

/**
 * Here the icon is that of the program's window, which the page itself sets, badge and all. The window
 * forgets it when it closes, and gets the stored one back at the start.
 */
export function windowIcon(preferences: Preferences): WindowIcon {
  let variant = AppIconVariant.fromKey(preferences.getString(appIconKey));
  let count = 0;
  let nextShow: Promise<void> | undefined;
  let wanted = "";
  const drawn = new Map<string, string>();

  const show = async () => {
    document.title = count > 0 ? `(${count}) ${programName}` : programName;
    const link = document.querySelector<HTMLLinkElement>('link[rel="icon"]');
    if (!link) throw new Error("The window has no icon");
    const plain = appIconPictures[variant.key];
    const shownCount = Math.min(count, mostShown);
    const name = `${variant.key} ${shownCount}`;
    wanted = name;
    const picture = shownCount === 0 ? plain : (drawn.get(name) ?? (await drawBadge(plain, shownCount)));
    drawn.set(name, picture);
    // Another icon or count may have come while this one was drawn.
    if (name === wanted && link.getAttribute("href") !== picture) link.href = picture;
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
        // Whoever finds the program locked may not even see that there was something.
        if (count === 0) return show();
        nextShow ??= delay(restMs).then(() => {
          nextShow = undefined;
          return show();
        });
        return nextShow;
      },
    },
  };
}
