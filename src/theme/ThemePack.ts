/*
 * Turns the look held by a theme controller and the icon settings into a compact link, and such a
 * link back into changes to them. Outwards, the values go through JSON, UTF-8 and Base64; inwards,
 * the link is matched first, then the payload is decoded and each known member checked. Parsing
 * has no effect on the theme: only apply writes to it. The table of member types drives the static
 * types, the checks and the order of the output.
 */
import { decodeBase64, encodeBase64Url } from "../../protocol/base64.ts";
import { AppearanceMode } from "./appearanceChoices.ts";
import type { ThemeController } from "./ThemeController.ts";
import { ChatWallpapers } from "./wallpaper/ChatWallpapers.ts";

/** What a theme needs of the launcher icon's settings. */
interface AppIconSelection {
  readonly selected: { readonly key: string };
  /** An unknown key stands for the default icon. */
  selectByKey(key: string): Promise<boolean>;
}

/**
 * A name added here is read and written at once, but capture and apply name their members
 * themselves and need it too.
 */
const memberTypes = {
  v: "number",
  appearanceMode: "string",
  brandColor: "number",
  chatWallpaperId: "string",
  fontScale: "number",
  interfaceScale: "number",
  showMessageMetaIndicators: "boolean",
  showMemberTags: "boolean",
  circularGroupAvatars: "boolean",
  reduceTransparency: "boolean",
  appIconId: "string",
} as const;

interface TypeOf {
  string: string;
  number: number;
  boolean: boolean;
}

type ThemePackValues = {
  readonly [Name in keyof typeof memberTypes]?: TypeOf[(typeof memberTypes)[Name]];
} & { readonly v: number };

const sharedSwitches = [
  "showMessageMetaIndicators",
  "showMemberTags",
  "circularGroupAvatars",
  "reduceTransparency",
] as const;

/** A snapshot of the user's look that can be shared as a link. */
export class ThemePack {
  /**
   * Checks nothing; values from outside have to come through fromJson.
   */
  constructor(readonly values: ThemePackValues) {}

  static capture(theme: ThemeController, appIcons: AppIconSelection): ThemePack {
    return new ThemePack({
      v: 1,
      appearanceMode: theme.mode,
      brandColor: theme.brandColor,
      chatWallpaperId: theme.chatWallpaperId,
      fontScale: theme.fontScale,
      interfaceScale: theme.interfaceScale,
      showMessageMetaIndicators: theme.showMessageMetaIndicators,
      showMemberTags: theme.showMemberTags,
      circularGroupAvatars: theme.circularGroupAvatars,
      reduceTransparency: theme.reduceTransparency,
      appIconId: appIcons.selected.key,
    });
  }

  /** Unknown members are ignored; a known one of the wrong type is an error. */
  static fromJson(json: Readonly<Record<string, unknown>>): ThemePack {
    // A payload without a version counts as 1. So v is present in each result, which
    // tryParsePayload relies on when it counts the keys.
    const values: Record<string, unknown> = { v: 1 };
    for (const [name, type] of Object.entries(memberTypes)) {
      // Treats null like an absent member instead of a wrong type.
      const value = json[name] ?? undefined;
      if (value === undefined) continue;
      if (typeof value !== type) throw new TypeError(`"${name}" of a theme must be a ${type}`);
      // JSON.parse turns 1e999 into Infinity, which typeof still calls a number.
      if (typeof value === "number" && !Number.isFinite(value))
        throw new RangeError(`"${name}" of a theme is out of range`);
      if (name === "brandColor" && !isOpaque(Number(value)))
        throw new RangeError("The colour of a theme could not be seen");
      // Version and colour are whole numbers, so 4278221567.9 becomes 4278221567; the scales keep
      // their fractions.
      values[name] = name === "v" || name === "brandColor" ? Math.trunc(Number(value)) : value;
    }
    return new ThemePack(values as ThemePackValues);
  }

  /**
   * Goes through the table and not through the values, so equal packs give the same text in
   * whatever order their members were set.
   */
  toJson(): Record<string, string | number | boolean> {
    const names = Object.keys(memberTypes) as (keyof typeof memberTypes)[];
    return Object.fromEntries(
      names.flatMap((name) => {
        const value = this.values[name];
        return value === undefined ? [] : [[name, value]];
      }),
    );
  }

  /** A web link when the product has a domain, else one that only the program itself opens. */
  toShareLink(domain: string): string {
    const payload = encodeBase64Url(new TextEncoder().encode(JSON.stringify(this.toJson())));
    // Browsers don't send the part after "#" to the server, so the web host doesn't see the look.
    return domain ? `https://${domain}/theme#${payload}` : `zelk://theme?d=${payload}`;
  }

  static tryParseLink(text: string, domain: string): ThemePack | undefined {
    // URL gives web hosts in lower case, so the domain has to match that.
    const payload = payloadOfLink(text.trim(), domain.toLowerCase());
    return payload ? ThemePack.tryParsePayload(payload) : undefined;
  }

  /**
   * Whatever fails on the way, be it UTF-8, JSON or a member that fromJson rejects, ends as
   * undefined; callers needn't catch.
   */
  static tryParsePayload(text: string): ThemePack | undefined {
    try {
      const json: unknown = JSON.parse(decodePayload(text.trim()));
      if (typeof json !== "object" || json === null || Array.isArray(json)) return undefined;
      const pack = ThemePack.fromJson(json as Record<string, unknown>);
      // Only v is left when the JSON named nothing of a look, as in {"v":1,"typ":"JWT"}.
      const isEmpty = Object.keys(pack.values).length === 1;
      return isEmpty ? undefined : pack;
    } catch {
      return undefined;
    }
  }

  /** Takes over what the pack holds and the program knows; the rest stays as it is. */
  async apply(theme: ThemeController, appIcons: AppIconSelection): Promise<void> {
    const { values } = this;
    // A name that isn't a mode, such as "sepia", gives undefined and leaves the mode alone.
    const mode = AppearanceMode.byName(values.appearanceMode);
    if (mode) theme.mode = mode;
    if (values.brandColor !== undefined) theme.brandColor = values.brandColor;
    if (ChatWallpapers.all.some(({ id }) => id === values.chatWallpaperId))
      theme.chatWallpaperId = values.chatWallpaperId!;
    if (values.fontScale !== undefined) theme.fontScale = values.fontScale;
    if (values.interfaceScale !== undefined) theme.interfaceScale = values.interfaceScale;
    for (const name of sharedSwitches) {
      const value = values[name];
      if (value !== undefined) theme[name] = value;
    }
    // Comes last, so the theme is already changed while the icon is awaited.
    if (values.appIconId !== undefined) await appIcons.selectByKey(values.appIconId);
  }
}

/** Whether a number is a colour that hides what lies below. */
function isOpaque(color: number): boolean {
  // Exactly the numbers whose top byte is 255. 0x80007aff is 2147515135 and falls below the range,
  // as does a negative number.
  return color >= 0xff000000 && color <= 0xffffffff;
}

function payloadOfLink(text: string, domain: string): string | null {
  if (!URL.canParse(text)) return null;
  const url = new URL(text);
  if (url.protocol === "zelk:" && url.host === "theme") return url.searchParams.get("d");
  const isWeb = url.protocol === "https:" || url.protocol === "http:";
  const isOurs = domain !== "" && (url.hostname === domain || url.hostname.endsWith(`.${domain}`));
  if (!isWeb || !isOurs || !url.pathname.startsWith("/theme")) return null;
  // The fragment wins; an empty one falls back to the parameter "d".
  return url.hash.slice(1) || url.searchParams.get("d");
}

function decodePayload(text: string): string {
  // Without fatal, broken bytes would turn into replacement characters and could pass as part of a
  // string.
  return new TextDecoder("utf-8", { fatal: true }).decode(decodeBase64(text));
}
