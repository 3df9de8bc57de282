import type { AppIconName } from "../../components/icons/AppIcon.tsx";
import { type PageRef, pageRef } from "../../navigation/Pages.ts";

interface SettingsEntry {
  readonly title: string;
  readonly icon: AppIconName;
  readonly color: string;
  readonly page: PageRef;
}

const blue = "#3c8cf0";
const sky = "#34a2df";
const grey = "#8e8e93";

/** What the settings list leads to, in its cards. */
export const settingsEntries: readonly (readonly SettingsEntry[])[] = [
  [{ title: "editProfileTitle", icon: "personSolid", color: blue, page: pageRef("editProfile", {}) }],
  [
    {
      title: "notificationTitle",
      icon: "bellSolid",
      color: "#f5a623",
      page: pageRef("notificationSettings", {}),
    },
    {
      title: "privacySecurityTitle",
      icon: "lockSolid",
      color: "#16b05a",
      page: pageRef("privacySecurity", {}),
    },
  ],
  [
    { title: "generalTitle", icon: "gearSolid", color: grey, page: pageRef("generalSettings", {}) },
    { title: "languageTitle", icon: "translate", color: sky, page: pageRef("languageSettings", {}) },
    { title: "featureTitle", icon: "puzzle", color: blue, page: pageRef("featureSettings", {}) },
    { title: "appearanceTitle", icon: "sparkleSolid", color: "#8e7bff", page: pageRef("appearance", {}) },
    { title: "appearanceDisplay", icon: "eye", color: sky, page: pageRef("displaySettings", {}) },
    {
      title: "messageActionTranslate",
      icon: "translate",
      color: sky,
      page: pageRef("translationSettings", {}),
    },
    {
      title: "summarySettingsTitle",
      icon: "sparkleSolid",
      color: "#af52de",
      page: pageRef("summarySettings", {}),
    },
    { title: "proxyTitle", icon: "proxy", color: sky, page: pageRef("proxySettings", {}) },
    { title: "settingsAboutZelk", icon: "info", color: grey, page: pageRef("about", {}) },
  ],
];
