import { expect, it } from "vitest";
import { appLocaleOptions } from "../l10n/supportedLocales.ts";
import { legalDocuments } from "./legalDocuments.ts";

it("the terms and the privacy policy can be read in every language of the program", async () => {
  for (const name of ["terms", "privacy"] as const) {
    const texts = await Promise.all(appLocaleOptions.map(({ key }) => legalDocuments[name].load(key)));
    expect(new Set(texts).size).toBe(appLocaleOptions.length);
  }
});
