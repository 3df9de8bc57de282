/*
 * Provides ads from a fixed list within the program, without a network or a question to the user.
 * Its consent and start steps finish at once, and `load` hands out the list in order, over and
 * over.
 */
import type { Ad, AdProvider } from "../AdProvider.ts";
import harbour from "./harbour.svg";
import sunrise from "./sunrise.svg";
import tram from "./tram.svg";

const ads: readonly Ad[] = [
  {
    title: "Morning Light",
    text: "One picture a day, before breakfast.",
    action: "Have a look",
    link: "https://t.me/morninglight",
    picture: sunrise,
  },
  {
    title: "Tram Spotters Worldwide",
    text: "You looked up when one went by, too. Come and meet the others.",
    action: "Meet them",
    link: "https://t.me/tramspotters",
    picture: tram,
  },
  {
    title: "Harbour Choir",
    text: "Thursdays at seven, by the old crane. No audition, just a warm coat.",
    action: "Sing along",
    link: "https://t.me/harbourchoir",
    picture: harbour,
  },
];

/** Ads of the simulated Telegram. They learn nothing about anybody, so there is nothing to consent to. */
export class HouseAds implements AdProvider {
  private shown = 0;

  async gatherConsent(): Promise<void> {}

  async isAllowed(): Promise<boolean> {
    return true;
  }

  async start(): Promise<void> {}

  async load(): Promise<Ad> {
    // With three ads, four calls give the indexes 0, 1, 2 and 0. The remainder stays within the
    // list as long as the list isn't empty, which the `!` relies on. Slots may share the same ad
    // object.
    return ads[this.shown++ % ads.length]!;
  }
}
