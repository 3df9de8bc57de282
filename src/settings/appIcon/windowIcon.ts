import { appIconPictures } from "../../components/icons/appIconPictures.ts";
import type { NativeChannels } from "../../platform/Platform.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { appIconChannel, appIconKey } from "./AppIconController.ts";
import { AppIconVariant } from "./AppIconVariant.ts";

/**
 * Here the icon is that of the program's window, which the page itself sets. The window forgets it when
 * it closes, and gets the stored one back at the start.
 */
export function windowIcon(preferences: Preferences): NativeChannels {
  let shown = AppIconVariant.fromKey(preferences.getString(appIconKey));
  const show = (variant: AppIconVariant) => {
    const link = document.querySelector<HTMLLinkElement>('link[rel="icon"]');
    if (!link) throw new Error("The window has no icon");
    link.href = appIconPictures[variant.key];
    shown = variant;
  };
  const methods: Record<string, (args: unknown) => unknown> = {
    isSupported: () => true,
    currentIcon: () => {
      show(shown);
      return shown.key;
    },
    setIcon: (args) => show(AppIconVariant.fromKey((args as { name?: unknown }).name)),
  };
  return {
    invoke: async (channel, method, args) => {
      if (channel !== appIconChannel || !methods[method]) throw new Error(`No "${method}" on "${channel}"`);
      return methods[method](args);
    },
  };
}
