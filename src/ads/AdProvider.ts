/** An ad is only data: the program draws it, and nothing of a provider's runs or loads in the page. */
export interface Ad {
  readonly title: string;
  readonly text: string;
  /** On the button that follows the link. */
  readonly action: string;
  readonly link: string;
  /** An address that the page may load: its own, or the picture itself. */
  readonly picture?: string;
}

/** Where ads come from. Whatever fails here only means that there are none. */
export interface AdProvider {
  /** Asks whether the user wants to see ads, where that has to be asked and they didn't answer before. */
  gatherConsent(): Promise<void>;
  /** Whether the user's answer allows ads. */
  isAllowed(): Promise<boolean>;
  start(): Promise<void>;
  load(): Promise<Ad>;
}
