import { AppStrings } from "../../l10n/AppStrings.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import type { BuildSettings, HttpRequest, HttpService } from "../../platform/Platform.ts";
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
    private readonly http: Pick<HttpService, "request">,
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
    return inTurn(chunks(text, most.myMemoryBytes, bytes), async (q) => {
      const url = endpoint(this.settings.myMemoryUrl, "get");
      url.search = new URLSearchParams({ q, langpair: `${source}|${target}` }).toString();
      const { responseData } = await this.ask({ url: url.href });
      const translated = isRecord(responseData) ? responseData.translatedText : undefined;
      return textOr(translated, "translationMyMemoryNoResult");
    });
  }

  private translateLingva(target: string, text: string, address: string): Promise<string> {
    return inTurn(
      chunks(text, most.lingvaCharacters, () => 1),
      async (chunk) => {
        const { href: url } = endpoint(address, "api", "v1", source, target, chunk);
        return textOr((await this.ask({ url })).translation, "translationLingvaNoResult");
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
    return textOr(translatedText, "translationLibreTranslateNoResult");
  }

  private async ask(request: HttpRequest): Promise<Record<string, unknown>> {
    const headers = { accept: "application/json", ...request.headers };
    const { status, bytes } = await this.http
      .request({ ...request, headers, timeoutMs, isLimitedByPhase: true })
      .catch(() => fail("proxyPingFailed"));
    if (status < 200 || status > 299) fail("translationServiceReturnedStatus", status);
    let reply: unknown;
    try {
      reply = JSON.parse(new TextDecoder("utf-8", { fatal: true }).decode(bytes));
    } catch {
      return fail("translationServiceInvalidResponse");
    }
    return isRecord(reply) ? reply : fail("translationServiceInvalidResponse");
  }
}

function fail(key: TextKey, value1: string | number = ""): never {
  throw new TranslationApiException(AppStrings.t(key, { value1 }));
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === "object" && value !== null && !Array.isArray(value);

const textOr = (value: unknown, key: TextKey) =>
  typeof value === "string" && value !== "" ? value : fail(key);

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
