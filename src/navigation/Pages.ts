/**
 * Every page that one feature opens of another: what it takes and what it gives back when it closes.
 * Features open pages by name (`navigator.push("chat", { … })`) and never import each other's views;
 * `src/app/pageLoaders.ts` says where each page lives. Adding a page means a line here and one there.
 */
export interface Pages {
  countryPicker: Page<object, { readonly isoCode: string; readonly dialCode: string }>;
  proxySettings: Page<{ fromLogin?: boolean; showRescueGuide?: boolean }>;
  /** True once a proxy was found and turned on. */
  networkRescue: Page<object, boolean>;
  /** Saved sessions; from the login screen only those of accounts that aren't signed in. */
  accountBackup: Page<{ fromLogin?: boolean }>;
  /** True once they were saved. */
  apiCredentials: Page<object, boolean>;
  legalDocument: Page<{ document: "privacy" | "terms" | "licenses" }>;
  /** True once another device was let in. */
  qrLoginScanner: Page<object, boolean>;
}

export interface Page<Input extends object = object, Result = void> {
  input: Input;
  result: Result;
}

export type PageName = keyof Pages;

/** A page to be opened: what callers hand on who let somebody else decide where it appears. */
export type PageRef = { [K in PageName]: { readonly name: K; readonly input: Pages[K]["input"] } }[PageName];

export function pageRef<K extends PageName>(name: K, input: Pages[K]["input"]): PageRef {
  return { name, input } as PageRef;
}
