import type { LocaleKey } from "../l10n/supportedLocales.ts";
import type { TextKey } from "../l10n/texts/defineTexts.ts";

interface LegalText {
  readonly titleKey: TextKey;
  readonly load: (language: LocaleKey) => Promise<string>;
}

const files = import.meta.glob<string>("./documents/*.md", { query: "?raw", import: "default" });

/** The documents that come with the program. */
export const legalDocuments = {
  privacy: {
    titleKey: "aboutPrivacyPolicy",
    load: (language) => files[`./documents/privacy_policy.${language}.md`]!(),
  },
  terms: {
    titleKey: "aboutTermsOfService",
    load: (language) => files[`./documents/terms_of_service.${language}.md`]!(),
  },
  // Licences hold in the words in which they were given.
  licenses: {
    titleKey: "aboutOpenSourceLicenses",
    load: () => files["./documents/open_source_licenses.md"]!(),
  },
} as const satisfies Record<string, LegalText>;
