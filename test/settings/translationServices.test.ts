import { expect, it } from "vitest";
import { buildSettings } from "../../protocol/BuildSettings.ts";
import { WebServices } from "../../src/platform/WebServices.ts";
import { ThirdPartyTranslationApi } from "../../src/settings/translation/ThirdPartyTranslationApi.ts";
import type { TranslationProvider } from "../../src/settings/translation/TranslationProvider.ts";
import { translationLanguages } from "../../src/settings/translation/translationLanguages.ts";
import { libreTranslateOf } from "../telegram/web/libreTranslate.ts";
import { lingva } from "../telegram/web/lingva.ts";
import { myMemory } from "../telegram/web/myMemory.ts";
import type { WebService } from "../telegram/web/Web.ts";

const codes = translationLanguages.map(({ code }) => code);
const plain = codes.slice(2);

/** Each is cut, quoted and written in an address. */
const texts = {
  "two lines": "¿Dónde? A/B & 50% + “C” #d?\n\nThe end’s near 👩‍👩‍👧",
  "4,000 Chinese letters": "我们星期六下午三点在老桥边见面，别忘了带蛋糕。".repeat(170),
  "4,000 Arabic letters": "نلتقي يوم السبت عند الجسر القديم. ".repeat(115),
  "a long paragraph of emoji": `Yes ${"👩‍👩‍👧".repeat(400)}`,
};

it.each<[string, TranslationProvider, WebService, readonly string[]]>([
  ["MyMemory", "myMemory", myMemory, ["zh-CN", "zh-TW", ...plain]],
  ["Lingva", "lingva", lingva, ["zh", "zh_HANT", ...plain]],
  ["LibreTranslate", "libreTranslate", libreTranslateOf(["zh-Hans", "zh-Hant"]), codes],
  ["an older LibreTranslate", "libreTranslate", libreTranslateOf(["zh", "zt"]), ["zh", "zt", ...plain]],
])("%s takes every language and every text", async (_, provider, service, names) => {
  const http = new WebServices(async ({ url, method = "GET", headers = {}, body = "" }) => {
    const { pathname: path, searchParams: query } = new URL(url);
    const answer = await service({ method, path, query, headers, body: String(body) });
    return { status: answer.status ?? 200, bytes: Buffer.from(JSON.stringify(answer.body ?? "")) };
  });
  const api = new ThirdPartyTranslationApi(http, buildSettings);
  const translate = (text: string, language: string) =>
    api.translate(provider, language, text, {
      lingvaEndpoint: "https://lingva.test",
      libreTranslateEndpoint: "https://libre.test",
      libreTranslateApiKey: "",
    });
  const given = await Promise.all(codes.map((code) => translate("Good morning", code)));
  expect(given).toEqual(names.map((name) => (name === "en" ? "Good morning" : `${name}«Good morning»`)));
  for (const [what, text] of Object.entries(texts)) {
    const whole = (await translate(text, "fr")).replace(/fr«|»/g, "");
    expect(whole, what).toBe(text);
  }
});
