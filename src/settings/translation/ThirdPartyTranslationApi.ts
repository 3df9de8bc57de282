import { isObject } from "../../base/isObject.ts";
import { keepingBlanks } from "../../base/keepingBlanks.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import type { BuildSettings, HttpRequest } from "../../platform/Platform.ts";
import type { ServiceFailure, WebServices } from "../../platform/WebServices.ts";
import { TranslationApiException } from "./TranslationApiException.ts";
import { TranslationController } from "./TranslationController.ts";
import type { TranslationProvider } from "./TranslationProvider.ts";

const timeoutMs = 15_000;
/** The most that the services take at once. Lingva gets it in its address, of which many servers read 8 KB. */
const most = { myMemoryBytes: 480, lingvaAddress: 7000, libreTranslateCharacters: 2000 };

/** For Chinese, the services have names of their own. */
const lingvaNames: Readonly<Record<string, string>> = { "zh-CN": "zh", "zh-TW": "zh_HANT" };
/** These changed with its versions. */
const libreTranslateNames: Readonly<Record<string, readonly string[]>> = {
  "zh-CN": ["zh-Hans", "zh"],
  "zh-TW": ["zh-Hant", "zt"],
};

interface TranslationAddresses {
  readonly lingvaEndpoint: string;
  readonly libreTranslateEndpoint: string;
  readonly libreTranslateApiKey: string;
}

/** Web services that translate texts. The text goes to the service that the user chose, and nowhere else. */
export class ThirdPartyTranslationApi {
  /** What each LibreTranslate server said of its languages. Of one message it may be asked for many parts. */
  private readonly languages = new Map<string, string>();

  constructor(
    private readonly http: WebServices,
    private readonly settings: Pick<BuildSettings, "lingvaUrl" | "myMemoryUrl">,
  ) {}

  async translate(
    provider: TranslationProvider,
    target: string,
    text: string,
    addresses: TranslationAddresses,
  ): Promise<string> {
    const language = languageCode(target);
    switch (provider) {
      case "myMemory":
        return this.translateMyMemory(language, text);
      case "lingva":
        return this.translateLingva(language, text, addresses.lingvaEndpoint || this.settings.lingvaUrl);
      case "libreTranslate":
        return this.translateLibreTranslate(language, text, addresses);
      case "tdlib":
        return fail("translationInternalNoExternalApi");
      default:
        return fail("translationNativeNoExternalApi");
    }
  }

  private translateMyMemory(target: string, text: string): Promise<string> {
    const bytes = (character: string) => new TextEncoder().encode(character).length;
    return inPieces(text, most.myMemoryBytes, bytes, async (q) => {
      const url = endpoint(this.settings.myMemoryUrl, "get");
      url.search = new URLSearchParams({ q, langpair: `autodetect|${target}` }).toString();
      const { responseStatus, responseDetails, responseData } = await this.ask({ url: url.href });
      const translated = isObject(responseData) ? responseData.translatedText : undefined;
      // It tells of its own troubles in place of the translation.
      if (/DISTINCT LANGUAGES/i.test(String(responseDetails))) return q;
      if (/^MYMEMORY WARNING/i.test(String(translated))) refuse(429);
      if (Number(responseStatus ?? 200) !== 200) refuse(Number(responseStatus));
      return textOr(translated, q, "translationMyMemoryNoResult");
    });
  }

  private translateLingva(target: string, text: string, address: string): Promise<string> {
    const encoded = (character: string) => encodeURIComponent(character).length;
    return inPieces(text, most.lingvaAddress, encoded, async (piece) => {
      const segments = ["api", "v1", "auto", lingvaNames[target] ?? target, piece];
      const { translation } = await this.ask({ url: endpoint(address, ...segments).href });
      return textOr(translation, piece, "translationLingvaNoResult");
    });
  }

  private async translateLibreTranslate(
    language: string,
    text: string,
    { libreTranslateEndpoint: address, libreTranslateApiKey }: TranslationAddresses,
  ): Promise<string> {
    if (address.trim() === "") fail("translationLibreTranslateUrlRequired");
    const api_key = libreTranslateApiKey.trim();
    const target = await this.libreTranslateName(language, address);
    const one = () => 1;
    return inPieces(text, most.libreTranslateCharacters, one, async (q) => {
      const { translatedText } = await this.ask({
        url: endpoint(address, "translate").href,
        method: "POST",
        headers: { "content-type": "application/json; charset=utf-8" },
        body: JSON.stringify({ q, source: "auto", target, format: "text", ...(api_key && { api_key }) }),
      });
      return textOr(translatedText, q, "translationLibreTranslateNoResult");
    });
  }

  private async libreTranslateName(language: string, address: string): Promise<string> {
    const names = libreTranslateNames[language];
    if (!names) return language;
    const url = endpoint(address, "languages").href;
    const known = this.languages.get(url) ?? (await explained(this.http.text({ url, ...limits })));
    this.languages.set(url, known);
    return names.find((name) => known.includes(`"${name}"`)) ?? names[0]!;
  }

  private ask(request: Omit<HttpRequest, "door" | "maxBytes">): Promise<Readonly<Record<string, unknown>>> {
    return explained(this.http.json({ ...request, ...limits }));
  }
}

const limits = { door: "translations", timeoutMs, isLimitedByPhase: true, maxBytes: 1024 * 1024 } as const;

async function explained<T>(answer: Promise<T>): Promise<T> {
  try {
    return await answer;
  } catch (error) {
    const { kind, status } = error as ServiceFailure;
    if (kind === "refused") return refuse(status);
    return fail(kind === "unreadable" ? "translationServiceInvalidResponse" : "proxyPingFailed");
  }
}

/** `status` is one of HTTP. */
function refuse(status: number): never {
  if (status === 429) fail("translationServiceUsedUp");
  return fail("translationServiceReturnedStatus", status);
}

function fail(key: TextKey, value1: string | number = ""): never {
  throw new TranslationApiException(AppStrings.t(key, { value1 }));
}

/** A translation is some times as long as its text; what a broken service sends may be endless. */
function textOr(value: unknown, source: string, key: TextKey): string {
  if (typeof value !== "string" || value === "") return fail(key);
  if (value.length > 200 + 10 * source.length) return fail("translationServiceInvalidResponse");
  return value.replace(/&(#39|quot|amp|lt|gt);/g, (mark, name: string) =>
    // Some write for web pages; what the text itself says stays.
    source.includes(mark) ? mark : characters[name]!,
  );
}

const characters: Readonly<Record<string, string>> = { "#39": "'", quot: '"', amp: "&", lt: "<", gt: ">" };

/** As the web services name languages. */
function languageCode(code: string): string {
  const name = code.toLowerCase();
  if (["zh", "zh-hans", "zh-cn"].includes(name)) return "zh-CN";
  if (["zh-hant", "zh-tw", "zh-hk"].includes(name)) return "zh-TW";
  return name.split("-")[0]!;
}

function endpoint(address: string, ...segments: string[]): URL {
  const url = URL.parse(TranslationController.normalizeEndpoint(address));
  if (!url || !/^https?:$/.test(url.protocol) || url.hostname === "")
    return fail("translationServiceUrlInvalid");
  const path = url.pathname.split("/").filter(Boolean);
  url.pathname = [...path, ...segments.map(encodeURIComponent)].join("/");
  return url;
}

/** Has a text translated piece by piece, none of which weighs more than `limit`. */
async function inPieces(
  text: string,
  limit: number,
  weigh: (character: string) => number,
  translate: (piece: string) => Promise<string>,
): Promise<string> {
  let translated = "";
  for (let rest = text; rest !== ""; ) {
    const piece = beginning(rest, limit, weigh);
    translated += await keepingBlanks(piece, translate);
    rest = rest.slice(piece.length);
  }
  return translated;
}

/** Lines, sentences, words. */
const wholes = [/^.*\n/s, /^.*(?:[.!?…]\s|[。！？])/s, /^.*\s/s];

/** As much as fits, cut after a line, a sentence or a word if there is one, and never within a character. */
function beginning(text: string, limit: number, weigh: (character: string) => number): string {
  let fitting = "";
  let weight = 0;
  for (const character of text) {
    weight += weigh(character);
    if (weight > limit && fitting !== "") {
      const ends = wholes.map((whole) => whole.exec(fitting)?.[0] ?? "");
      return ends.find((end) => end.trim() !== "") ?? fitting;
    }
    fitting += character;
  }
  return fitting;
}
