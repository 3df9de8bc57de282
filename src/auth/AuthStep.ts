/** Where sign-in of the active account stands; the content and the login screens follow its kind. */
export type AuthStep =
  | AuthInitializing
  | AuthMissingCredentials
  | AuthWaitPhoneNumber
  | AuthWaitCode
  | AuthWaitEmailAddress
  | AuthWaitPassword
  | AuthWaitRegistration
  | AuthWaitQrCode
  | AuthWaitPremiumPurchase
  | AuthReady
  | AuthLoggingOut
  | AuthClosed;

/** Before the first authorization state, and while another account's state is being read. */
type AuthInitializing = { readonly kind: "initializing" };
/** There are no usable Telegram API credentials, neither the user's own nor the build's. */
type AuthMissingCredentials = { readonly kind: "missingCredentials" };
type AuthWaitPhoneNumber = { readonly kind: "waitPhoneNumber" };
type AuthWaitCode = { readonly kind: "waitCode"; readonly info: AuthCodeInfo };
/** Telegram wants an e-mail address to send login codes to. */
type AuthWaitEmailAddress = { readonly kind: "waitEmailAddress" };
type AuthWaitPassword = { readonly kind: "waitPassword"; readonly hint: string };
type AuthWaitRegistration = { readonly kind: "waitRegistration" };
/** The link is empty until Telegram gives one. */
type AuthWaitQrCode = { readonly kind: "waitQrCode"; readonly link: string };
/** Telegram asks for a purchase that only official programs can make. */
type AuthWaitPremiumPurchase = { readonly kind: "waitPremiumPurchase" };
type AuthReady = { readonly kind: "ready" };
type AuthLoggingOut = { readonly kind: "loggingOut" };
type AuthClosed = { readonly kind: "closed" };

export type AuthCodeDeliveryMethod =
  | "telegramMessage"
  | "sms"
  | "call"
  | "flashCall"
  | "missedCall"
  | "fragment"
  | "firebase"
  | "email"
  | "unknown";

export interface AuthCodeInfo {
  readonly method: AuthCodeDeliveryMethod;
  /** 0 when unknown. */
  readonly length: number;
  readonly numericOnly: boolean;
  /** The number, or the pattern of the e-mail address, that the code went to. */
  readonly phoneNumber?: string;
  /** Of the caller of a missed-call code. */
  readonly phoneNumberPrefix?: string;
  readonly pattern?: string;
  readonly url?: string;
  /** Seconds until the code may be sent again. */
  readonly timeout?: number;
}
