import { plainDigits } from "../../../base/plainDigits.ts";
import type { AuthCodeInfo } from "../../AuthStep.ts";

const usualLength = 5;

/** How many characters the code has; 0 when it may have any number of them. */
export function expectedCodeLength({ length, method, numericOnly }: AuthCodeInfo): number {
  if (length > 0) return length;
  // A word has no fixed length, and a flash call's code is the caller's whole number.
  return numericOnly && method !== "flashCall" ? usualLength : 0;
}

/** What of a typed or pasted text can be the code. */
export function cleanCode(text: string, info: AuthCodeInfo): string {
  const length = expectedCodeLength(info);
  if (info.numericOnly) return plainDigits(text).slice(0, length || undefined);
  return length === 0 ? text : text.replace(/\s/g, "").slice(0, length);
}
