/**
 * What a build of the program is set to. Each can be changed without touching the code by an environment
 * variable of the host: "ZELK_" and the name in capitals, such as ZELK_API_ID for `apiId`. An empty value
 * means that the build doesn't have it: what needs it then says so on screen.
 */
export const buildSettings = {
  /** Of the program's own registration with Telegram (my.telegram.org). */
  apiId: 0,
  apiHash: "",
  /** Sign-in works with `apiId` and `apiHash`, without credentials of the user's own. */
  allowBuiltInCredentials: false,

  /** Telegram's own web site. */
  telegramDomain: "telegram.org",
  /** The product's own web domain, for links that share a theme and the legal documents. */
  productDomain: "",
  /** The public name of the product's own channel on Telegram. */
  productChannel: "",
  /** Where the program's source code can be read. */
  sourceUrl: "",
  /** Takes mail from users who need help. */
  supportEmail: "",
  /** Release notes of new versions, an appcast document. */
  updateFeedUrl: "",
  /** Where users can rate the program. */
  storeUrl: "",

  /** Takes reports of uncaught errors. A build that sets it must say so in its privacy policy. */
  telemetryUrl: "",
  /** Names the build in those reports. */
  releaseId: "",

  /** The list of emoji fonts that can be downloaded. */
  emojiFontManifestUrl: "",
  /** The web-font catalogue: gives a style sheet for the families named in `family`. */
  webFontUrl: "https://fonts.googleapis.com/css",

  /** Where lists of proxies are published, separated by blanks. */
  proxyCatalogUrls: "",
  /** The public name of a bot that hands out more proxies. */
  proxyBotName: "",

  /** The server of map pictures: "/zoom/x/y.png" follows. It may ask to be named on its maps. */
  mapTileUrl: "https://tile.openstreetmap.org",
  mapAttribution: "© OpenStreetMap contributors",
  /** A Nominatim service, which finds the address of a location. */
  geocodingUrl: "https://nominatim.openstreetmap.org",

  /**
   * A TURN server that relays calls where the two sides can't reach each other: "turn:HOST:PORT|USERNAME|PASSWORD". The
   * page has to know it.
   */
  callRelay: "",

  /** Services that translate texts. */
  lingvaUrl: "https://lingva.ml",
  myMemoryUrl: "https://api.mymemory.translated.net",

  /** Address of the summary service up to and with "/v1". */
  summaryUrl: "",

  /** Shows ads for the simulated Telegram's own channels between posts, where a provider's would be. */
  houseAds: false,

  /** Address of the sign-in relay for store reviews, optionally "|" and the SHA-256 digest of a phone number. */
  reviewRelay: "",
  /** Leading digits of the phone numbers that reviewers sign in with. */
  reviewPhonePrefix: "",
};

export type BuildSettings = Readonly<typeof buildSettings>;

/**
 * Secrets never reach the page. A request names the one it needs, and the host adds it as bearer token
 * when the address lies below that of the service to which it belongs. Environment variables set them:
 * ZELK_REVIEW_RELAY_TOKEN and ZELK_SUMMARY_TOKEN.
 */
export const bearerServices = {
  reviewRelay: "reviewRelay",
  summary: "summaryUrl",
} as const satisfies Record<string, keyof BuildSettings>;

export type BearerService = keyof typeof bearerServices;
