import { afterAll, expect, it } from "vitest";
import type { messagePhoto } from "../../protocol/generated/td.ts";
import { currentLocalization } from "../l10n/currentLocalization.ts";
import { appLocaleOptions, english } from "../l10n/supportedLocales.ts";
import { dailyCaption } from "./dailyCaption.ts";
import { isDailySummary } from "./isDailySummary.ts";

afterAll(() => currentLocalization.load(english.locale));

it.each(appLocaleOptions)("knows a daily summary in $key again", async ({ locale }) => {
  await currentLocalization.load(locale);
  for (const text of [dailyCaption(), dailyCaption("Oct 20 – 22")]) {
    const content = { "@type": "messagePhoto", caption: { text } } as messagePhoto;
    expect(isDailySummary({ content })).toBe(true);
  }
});
