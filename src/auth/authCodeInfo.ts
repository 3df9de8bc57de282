import type * as td from "../../protocol/generated/td.ts";
import { TdJson } from "../tdlib/TdJson.ts";
import type { AuthCodeDeliveryMethod, AuthCodeInfo } from "./AuthStep.ts";

/** The first fragment found in a code type's name tells how the code comes; longer ones go first. */
const methodByFragment: readonly (readonly [string, AuthCodeDeliveryMethod])[] = [
  ["telegram", "telegramMessage"],
  ["sms", "sms"],
  ["missedcall", "missedCall"],
  ["flashcall", "flashCall"],
  ["call", "call"],
  ["fragment", "fragment"],
  ["firebase", "firebase"],
];

export function authCodeInfo(codeInfo: td.authenticationCodeInfo | undefined): AuthCodeInfo {
  const type = TdJson.obj(codeInfo, "type");
  const name = (type?.["@type"] ?? "").toLowerCase();
  const method = methodByFragment.find(([fragment]) => name.includes(fragment))?.[1] ?? "unknown";
  return {
    method,
    length: TdJson.integer(type, "length") ?? 0,
    numericOnly: !name.includes("word") && !name.includes("phrase"),
    phoneNumber: TdJson.str(codeInfo, "phone_number"),
    phoneNumberPrefix: TdJson.str(type, "phone_number_prefix"),
    pattern: TdJson.str(type, "pattern"),
    url: TdJson.str(type, "url"),
    timeout: TdJson.integer(codeInfo, "timeout"),
  };
}

/** A code sent by e-mail comes with a description of its own. */
export function emailCodeInfo(codeInfo: td.emailAddressAuthenticationCodeInfo | undefined): AuthCodeInfo {
  return {
    method: "email",
    length: TdJson.integer(codeInfo, "length") ?? 0,
    numericOnly: false,
    phoneNumber: TdJson.str(codeInfo, "email_address_pattern"),
  };
}
