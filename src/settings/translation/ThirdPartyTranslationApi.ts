import { isObject } from "../../base/isObject.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import type { BuildSettings, HttpRequest } from "../../platform/Platform.ts";
import type { ServiceFailure, WebServices } from "../../platform/WebServices.ts";
import { TranslationApiException } from "./TranslationApiException.ts";
import { TranslationController } from "./TranslationController.ts";
import type { TranslationProvider } from "./TranslationProvider.ts";

const source = "autodetect";
const timeoutMs = 15_000;
/** The most that the services take at once. */
const most = { myMemoryBytes: 480, lingvaCharacters: 1500 };

interface TranslationAddresses {
  readonly lingvaEndpoint: string;
  readonly libreTranslateEndpoint: string;
  readonly libreTranslateApiKey: string;
}

/** Web services that translate texts. The text goes to the service that the user chose, and nowhere else. */
export class ThirdPartyTranslationApi {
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
    const translated = await this.askFor(languageCode(target), text, provider, addresses);
    if (withoutBlanks(translated) === withoutBlanks(text)) fail("translationUnchanged");
    return translated;
  }

  private async askFor(
    language: string,
    text: string,
    provider: TranslationProvider,
    addresses: TranslationAddresses,
  ): Promise<string> {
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
    return inTurn(chunks(text, most.myMemoryBytes, bytes), async (q) => {
      const url = endpoint(this.settings.myMemoryUrl, "get");
      url.search = new URLSearchParams({ q, langpair: `${source}|${target}` }).toString();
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
    return inTurn(
      chunks(text, most.lingvaCharacters, () => 1),
      async (chunk) => {
        const { href: url } = endpoint(address, "api", "v1", source, target, chunk);
        return textOr((await this.ask({ url })).translation, chunk, "translationLingvaNoResult");
      },
    );
  }

  private async translateLibreTranslate(
    target: string,
    q: string,
    { libreTranslateEndpoint, libreTranslateApiKey }: TranslationAddresses,
  ): Promise<string> {
    if (libreTranslateEndpoint.trim() === "") fail("translationLibreTranslateUrlRequired");
    const api_key = libreTranslateApiKey.trim();
    const { translatedText } = await this.ask({
      url: endpoint(libreTranslateEndpoint, "translate").href,
      method: "POST",
      headers: { "content-type": "application/json; charset=utf-8" },
      body: JSON.stringify({ q, source, target, format: "text", ...(api_key && { api_key }) }),
    });
    return textOr(translatedText, q, "translationLibreTranslateNoResult");
  }

  private async ask(request: Omit<HttpRequest, "maxBytes">): Promise<Readonly<Record<string, unknown>>> {
    try {
      return await this.http.json({ ...request, timeoutMs, isLimitedByPhase: true, maxBytes: 1024 * 1024 });
    } catch (error) {
      const { kind, status } = error as ServiceFailure;
      if (kind === "refused") return refuse(status);
      return fail(kind === "unreadable" ? "translationServiceInvalidResponse" : "proxyPingFailed");
    }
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

const withoutBlanks = (text: string) => text.replace(/\s+/g, "");

/** A translation is some times as long as its text; what a broken service sends may be endless. */
function textOr(value: unknown, source: string, key: TextKey): string {
  if (typeof value !== "string" || value === "") return fail(key);
  return value.length <= 200 + 10 * source.length ? value : fail("translationServiceInvalidResponse");
}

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

/** Cuts a text between characters, so that no piece weighs more than `limit`. */
function chunks(text: string, limit: number, weigh: (character: string) => number): string[] {
  const pieces: string[] = [];
  let piece = "";
  let weight = 0;
  for (const character of text) {
    const next = weigh(character);
    if (piece !== "" && weight + next > limit) {
      pieces.push(piece);
      piece = "";
      weight = 0;
    }
    piece += character;
    weight += next;
  }
  return piece === "" ? pieces : [...pieces, piece];
}

async function inTurn(
  pieces: readonly string[],
  translate: (piece: string) => Promise<string>,
): Promise<string> {
  const translated: string[] = [];
  for (const piece of pieces) translated.push(await translate(piece));
  return translated.join("\n");
}
