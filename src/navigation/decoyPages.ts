import type { AppIconName } from "../components/icons/AppIcon.tsx";
import type { TextKey } from "../l10n/texts/defineTexts.ts";
import type { PageName } from "./Pages.ts";

interface DecoyPage {
  readonly title: TextKey;
  readonly icon: AppIconName;
  readonly note: TextKey;
}

/**
 * What stands for pages with nothing but people, devices and the like when the program was opened with the decoy PIN.
 * They aren't even drawn then, so they ask Telegram for nothing. Other pages leave out by themselves what they must.
 */
export const decoyPages: { readonly [K in PageName]?: DecoyPage } = {
  activeSessions: { title: "privacyLoggedInDevices", icon: "devices", note: "privacyNoOtherDevices" },
  blockedUsers: { title: "privacyBlockedUsers", icon: "prohibit", note: "privacyBlockedUsersEmpty" },
  editProfile: { title: "editProfileTitle", icon: "person", note: "sharedMediaEmpty" },
  // It would let another device into the account.
  qrLoginScanner: { title: "privacyScanLoginQr", icon: "qrCode", note: "privacyLoginQrNoCamera" },
};
