/*
 * Turns a text that mentions one of a few fixed sites into the link preview for it. `linkPreview`
 * takes the first address out of the text, looks it up in `byUrl` and fills the preview from the
 * entry found. `siteAddress` reads the same list, so whatever it returns has a preview.
 */
import type * as td from "../../protocol/generated/td.ts";
import { make } from "../core/make.ts";
import type { Files } from "../state/Files.ts";
import { plainText } from "../text/plainText.ts";
import { sailing } from "./media.ts";
import { photoOf } from "./pictures.ts";

interface Site {
  readonly url: string;
  readonly site: string;
  readonly title: string;
  readonly description: string;
  readonly picture?: string;
  readonly isLarge?: boolean;
  readonly isVideo?: boolean;
}

const sites: readonly Site[] = [
  {
    url: "https://example.org/run",
    site: "Harbour Run",
    title: "Twelve kilometres along the water",
    description: "Start at the old customs house, finish at the lighthouse. Soup for everybody who arrives.",
    picture: "harbour",
    isLarge: true,
  },
  {
    url: "https://example.org/first-aid",
    site: "Mountain Club",
    title: "First aid on the trail",
    description: "A weekend course for people who walk a lot. Two places left.",
    picture: "mountain",
  },
  {
    url: "https://example.org/exhibition",
    site: "Gallery on the Quay",
    title: "Light before Seven",
    description: "Photographs of the harbour by twelve early risers.",
    picture: "city",
    isLarge: true,
  },
  {
    url: "https://example.org/bread",
    site: "Slow Kitchen",
    title: "The bread that bakes while you sleep",
    description: "Flour, water, salt and eleven hours in which you have nothing to do.",
    picture: "bread",
  },
  {
    url: "https://example.com/film",
    site: "Films of the Coast",
    title: "A boat, a lake, eight seconds",
    description: "",
    picture: "lake",
    isVideo: true,
    isLarge: true,
  },
  {
    url: "https://example.org/plain",
    site: "Notes",
    title: "On leaving things out",
    description: "An essay without pictures.",
  },
];

const byUrl = new Map(sites.map((site) => [site.url, site]));

export const siteAddress = (name: string) =>
  sites.find(({ url }) => url.endsWith(name))?.url ?? (sites[0] as Site).url;

/** What Telegram knows of the first address in a text. */
export function linkPreview(files: Files, text: string): td.linkPreview | undefined {
  const address = /https?:\/\/[^\s)>\]]+/.exec(text)?.[0]?.replace(/[.,;:!?]$/, "");
  const site = address === undefined ? undefined : byUrl.get(address);
  if (!site) return undefined;
  const photo = site.picture ? photoOf(files, site.picture, 3) : undefined;
  // A film's preview carries the video and not the photo, but the photo still decides
  // `has_large_media` below.
  const type: td.LinkPreviewType = site.isVideo
    ? { "@type": "linkPreviewTypeVideo", video: sailing(files), start_timestamp: 0 }
    : { "@type": "linkPreviewTypeArticle", photo };
  return make<td.linkPreview>({
    "@type": "linkPreview",
    url: site.url,
    display_url: site.url.replace("https://", ""),
    site_name: site.site,
    title: site.title,
    description: plainText(site.description),
    type,
    has_large_media: photo !== undefined,
    show_large_media: site.isLarge ?? false,
  });
}
