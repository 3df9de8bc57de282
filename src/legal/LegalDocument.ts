interface LegalText {
  readonly titleKey: string;
  readonly load: () => Promise<{ default: string }>;
}

/** The documents that come with the program. */
export const legalDocuments = {
  privacy: {
    titleKey: "aboutPrivacyPolicy",
    load: () => import("./documents/privacy_policy.md?raw"),
  },
  terms: {
    titleKey: "aboutTermsOfService",
    load: () => import("./documents/terms_of_service.md?raw"),
  },
  licenses: {
    titleKey: "aboutOpenSourceLicenses",
    load: () => import("./documents/open_source_licenses.md?raw"),
  },
} as const satisfies Record<string, LegalText>;
