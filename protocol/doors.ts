interface Door {
  /** Who is asked there, or told something. */
  readonly who: string;
  readonly why: string;
  /** Which paragraph on what leaves the device tells of it in the privacy policy; none where the user sends it off by hand. */
  readonly told?: number;
}

/** Every door through which something leaves this machine. A new one needs its words in the privacy policy. */
const all = {
  telegram: { who: "Telegram's servers", why: "accounts, chats and their files", told: 1 },
  maps: { who: "the provider of maps", why: "pictures of the area around a place", told: 2 },
  addresses: { who: "the provider of maps", why: "what a place is called", told: 2 },
  fonts: { who: "providers of fonts", why: "fonts that the user chose", told: 2 },
  proxyLists: { who: "whoever publishes proxies", why: "a way to Telegram", told: 2 },
  wordLists: { who: "whoever publishes the user's list", why: "words that hide messages", told: 2 },
  translations: { who: "the translator that was chosen", why: "texts in another language", told: 3 },
  summaries: { who: "the service that was chosen", why: "chats in a few sentences", told: 3 },
  calls: { who: "whoever one speaks with, or a relay", why: "sound and pictures", told: 4 },
  miniApps: { who: "the operators of mini apps", why: "their pages", told: 5 },
  browser: { who: "the maker of the window's browser", why: "where the device is, spelling", told: 6 },
  updates: { who: "the publisher of the build", why: "whether there is a new version", told: 7 },
  errorReports: { who: "the publisher of the build", why: "errors of the program", told: 7 },
  reviews: { who: "the publisher of the build", why: "codes for those who review it for a store" },
  links: { who: "other programs on the machine", why: "what the user opens in them" },
} as const satisfies Record<string, Door>;

export type DoorName = keyof typeof all;

export const doors: Readonly<Record<DoorName, Door>> = all;
