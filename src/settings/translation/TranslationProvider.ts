/** Who translates. The labels are string keys, or names that are shown as they are. */
const providers = {
  tdlib: { storageKey: "tdlib", labelKey: "translationTelegram" },
  iosSystem: { storageKey: "ios_system", labelKey: "translationSystem" },
  androidMlKit: { storageKey: "android_mlkit", labelKey: "translationMlKitLocal" },
  myMemory: { storageKey: "my_memory", labelKey: "MyMemory" },
  lingva: { storageKey: "lingva", labelKey: "Lingva" },
  libreTranslate: { storageKey: "libre_translate", labelKey: "LibreTranslate" },
} as const;

export type TranslationProvider = keyof typeof providers;

/**
 * Keeps the order of the table above, which is also the order in which the settings page lists the
 * services.
 */
const names = Object.keys(providers) as TranslationProvider[];

export const TranslationProvider = {
  values: names as readonly TranslationProvider[],
  // What the preferences hold, apart from the name in code: iosSystem is saved as "ios_system". If
  // a key changes, fromStorage no longer finds the saved one and falls back to tdlib.
  storageKey: (provider: TranslationProvider): string => providers[provider].storageKey,
  labelKey: (provider: TranslationProvider): string => providers[provider].labelKey,

  /** Telegram's own for everything unknown. */
  fromStorage: (text: string | undefined): TranslationProvider =>
    names.find((name) => providers[name].storageKey === text) ?? "tdlib",
};
