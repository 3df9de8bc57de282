import type * as td from "../../protocol/generated/td.ts";
import { Refusal } from "../core/requests.ts";

/**
 * Phone numbers that lead through each road of signing in. Any other plausible number gets an SMS.
 *
 *   code      12345 (a word: lantern; a phrase: quiet lantern harbour; by e-mail: 123456)
 *   password  lighthouse (recovery code 123456)
 */
export const codes = {
  digits: "12345",
  word: "lantern",
  phrase: "quiet lantern harbour",
  email: "123456",
  password: "lighthouse",
} as const;

export interface TestNumber {
  readonly delivery?: td.AuthenticationCodeType;
  /** Steps after the code, in this order. */
  readonly asks?: readonly ("password" | "registration")[];
  /** Steps before the code. */
  readonly email?: "address" | "code";
  readonly asksPremium?: boolean;
  readonly refusal?: Refusal;
}

/** Of the account that a simulator starts with. */
export const firstPhone = "12025550100";

const digits = codes.digits.length;

const numbers: Readonly<Record<string, TestNumber>> = {
  [firstPhone]: { delivery: { "@type": "authenticationCodeTypeTelegramMessage", length: digits } },
  "12025550101": { delivery: { "@type": "authenticationCodeTypeSms", length: digits } },
  "12025550102": { delivery: { "@type": "authenticationCodeTypeCall", length: digits } },
  "12025550103": { delivery: { "@type": "authenticationCodeTypeFlashCall", pattern: "+1 202 55*" } },
  "12025550104": {
    delivery: {
      "@type": "authenticationCodeTypeMissedCall",
      phone_number_prefix: "+1202555",
      length: digits,
    },
  },
  "12025550105": {
    delivery: {
      "@type": "authenticationCodeTypeFragment",
      url: "https://fragment.com/login",
      length: digits,
    },
  },
  "12025550106": { delivery: { "@type": "authenticationCodeTypeSmsWord", first_letter: "l" } },
  "12025550107": { delivery: { "@type": "authenticationCodeTypeSmsPhrase", first_word: "quiet" } },
  "12025550110": { asks: ["password"] },
  "12025550120": { asks: ["registration"] },
  "12025550130": { email: "address" },
  "12025550131": { email: "code" },
  "12025550132": { asksPremium: true },
  "12025550140": { refusal: new Refusal(429, "Too Many Requests: retry after 86") },
  "12025550141": { refusal: new Refusal(400, "PHONE_NUMBER_BANNED") },
  "12025550142": { refusal: new Refusal(400, "API_ID_INVALID") },
};

export function testNumber(phone: string): TestNumber {
  if (phone.length < 7) return { refusal: new Refusal(400, "PHONE_NUMBER_INVALID") };
  return numbers[phone] ?? {};
}
