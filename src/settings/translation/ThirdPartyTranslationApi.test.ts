import { expect, it } from "vitest";
import { buildSettings } from "../../../protocol/BuildSettings.ts";
import { refusalText } from "../../l10n/refusalText.ts";
import type { HttpRequest } from "../../platform/Platform.ts";
import { WebServices } from "../../platform/WebServices.ts";
import { ThirdPartyTranslationApi } from "./ThirdPartyTranslationApi.ts";
import type { TranslationProvider } from "./TranslationProvider.ts";

const addresses = {
  lingvaEndpoint: "https://lingva.test/base/",
  libreTranslateEndpoint: "https://libre.test",
  libreTranslateApiKey: " key ",
};

function service(answer: (request: HttpRequest) => unknown, status = 200) {
  const asked: HttpRequest[] = [];
  const http = new WebServices(async (request) => {
    asked.push(request);
    return { status, bytes: new TextEncoder().encode(JSON.stringify(answer(request))) };
  });
  return { asked, api: new ThirdPartyTranslationApi(http, buildSettings) };
}

it("cuts long texts between characters, and joins what comes back", async () => {
  const { asked, api } = service(({ url }) => ({
    responseData: { translatedText: String(new URL(url).searchParams.get("q")!.length) },
  }));
  // Four bytes and two units each: 120 to a piece.
  expect(await api.translate("myMemory", "zh-Hans", "😀".repeat(250), addresses)).toBe("24024020");
  expect(new URL(asked[0]!.url).searchParams.get("langpair")).toBe("autodetect|zh-CN");
});

it("cuts long texts after whole lines, sentences or words, and keeps the blanks between them", async () => {
  const pieces: string[] = [];
  const { api } = service(({ url }) => {
    const q = new URL(url).searchParams.get("q")!;
    pieces.push(q);
    return { responseData: { translatedText: q.toUpperCase() } };
  });
  const line = `${"la ".repeat(60)}la.`;
  const text = `${line}\n\n${line}\n\n${line} ${line} ${line}\n`;
  expect(await api.translate("myMemory", "de", text, addresses)).toBe(text.toUpperCase());
  expect(pieces).toEqual([`${line}\n\n${line}`, `${line} ${line}`, line]);
});

it("leaves a text that is in the language already as it is", async () => {
  const PLEASE = "PLEASE SELECT TWO DISTINCT LANGUAGES";
  const answer = { responseStatus: "403", responseDetails: PLEASE, responseData: { translatedText: PLEASE } };
  expect(await service(() => answer).api.translate("myMemory", "de", "Ja", addresses)).toBe("Ja");
});

it("reads what was written for a web page, and nothing else", async () => {
  const { api } = service(() => ({ translation: "L&#39;air &amp; &lt;b&gt;" }));
  expect(await api.translate("lingva", "fr", "The air &amp; <b>", addresses)).toBe("L'air &amp; <b>");
});

it("sends texts as one part of the address, whatever they hold", async () => {
  const { asked, api } = service(() => ({ translation: "ja" }));
  await api.translate("lingva", "pt", "a/b?c #50%", addresses);
  expect(asked[0]!.url).toBe("https://lingva.test/base/api/v1/auto/pt/a%2Fb%3Fc%20%2350%25");
});

it("asks a server once what it calls Chinese", async () => {
  const { asked, api } = service(({ method }) => (method ? { translatedText: "是" } : [{ code: "zt" }]));
  for (const text of ["yes", "no"]) await api.translate("libreTranslate", "zh-Hant", text, addresses);
  const targets = asked.map(({ body }) => body && JSON.parse(body).target);
  expect(targets).toEqual([undefined, "zt", "zt"]);
});

it("sends the key only to the service that it belongs to", async () => {
  const { asked, api } = service(() => ({ translatedText: "ja" }));
  await api.translate("libreTranslate", "en-GB", "yes", addresses);
  expect([asked[0]!.url, JSON.parse(asked[0]!.body!)]).toEqual([
    "https://libre.test/translate",
    { q: "yes", source: "auto", target: "en", format: "text", api_key: "key" },
  ]);
});

it.each<[string, TranslationProvider, object, unknown, number, string]>([
  ["a refusal", "lingva", {}, {}, 500, "Translation service returned 500"],
  [
    "something else than an object",
    "lingva",
    {},
    [],
    200,
    "Invalid response format from translation service",
  ],
  ["nothing", "myMemory", {}, { responseData: {} }, 200, "MyMemory returned no translation"],
  [
    "an error in the place of a translation",
    "myMemory",
    {},
    { responseStatus: "403", responseData: { translatedText: "INVALID LANGUAGE PAIR SPECIFIED" } },
    200,
    "Translation service returned 403",
  ],
  [
    "a warning in that place",
    "myMemory",
    {},
    { responseStatus: 200, responseData: { translatedText: "MYMEMORY WARNING: YOU USED ALL AVAILABLE" } },
    200,
    "The translation service has reached its limit for now",
  ],
  [
    "a translation without end",
    "lingva",
    {},
    { translation: "la ".repeat(1000) },
    200,
    "Invalid response format from translation service",
  ],
  ["a wrong address", "lingva", { lingvaEndpoint: "file:///x" }, {}, 200, "Invalid translation service URL"],
  [
    "no address",
    "libreTranslate",
    { libreTranslateEndpoint: " " },
    {},
    200,
    "Set the LibreTranslate URL first",
  ],
])("says what %s means", async (_, provider, change, answer, status, message) => {
  const { api } = service(() => answer, status);
  await expect(api.translate(provider, "de", "text", { ...addresses, ...change })).rejects.toThrow(message);
});

it("tells the user why, also when nothing answers", async () => {
  const http = new WebServices(() => Promise.reject(new TypeError("fetch failed")));
  const api = new ThirdPartyTranslationApi(http, buildSettings);
  const reason = (lingvaEndpoint: string) =>
    api.translate("lingva", "de", "yes", { ...addresses, lingvaEndpoint }).catch(refusalText);
  expect(await reason("https://lingva.test")).toBe("No response");
  expect(await reason("file:///x")).toBe("Invalid translation service URL");
});
