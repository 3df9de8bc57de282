import { sha256Hex } from "../base/sha256Hex.ts";
import type { HttpRequest } from "../platform/Platform.ts";
import { ServiceFailure, type WebServices } from "../platform/WebServices.ts";

interface ReviewRelaySettings {
  /** An HTTPS address, optionally followed by "|" and the SHA-256 digest of one phone's digits. */
  readonly reviewRelay: string;
  /** Phones whose digits begin so are signed in by the relay alone; empty = none. */
  readonly reviewPhonePrefix: string;
}

interface RelayConfig {
  readonly baseUrl: string;
  readonly phoneDigest: string | null;
}

/** The makers' relay that lets store reviewers, who can't receive Telegram's codes, sign in. */
export class ReviewLoginCodeService {
  constructor(
    private readonly http: WebServices,
    private readonly settings: ReviewRelaySettings,
  ) {}

  isMockSessionPhone(phone: string): boolean {
    const prefix = this.settings.reviewPhonePrefix;
    return this.config() !== null && prefix !== "" && digitsOf(phone).startsWith(prefix);
  }

  async isReviewPhone(phone: string): Promise<boolean> {
    const digest = this.config()?.phoneDigest;
    return digest != null && sha256Hex(digitsOf(phone)) === digest;
  }

  /** Null while the relay has no code yet. */
  async fetchCode(): Promise<string | null> {
    const config = this.config();
    if (!config) return null;
    const code = await this.ask("code", { url: `${config.baseUrl}/code`, timeoutMs: 6_000 });
    return code !== null && /^\d{3,8}$/.test(code) ? code : null;
  }

  /** Null for a wrong code or an unknown phone. */
  async fetchSessionString(code: string, phone: string): Promise<string | null> {
    const config = this.config();
    if (!config) return null;
    const session = await this.ask("session_string", {
      url: `${config.baseUrl}/session`,
      method: "POST",
      headers: { "content-type": "application/json; charset=utf-8" },
      body: JSON.stringify({ phone_number: internationalForm(phone), otp: code.trim() }),
      timeoutMs: 10_000,
    });
    return session?.trim() || null;
  }

  /** A field of the relay's answer; null when it has none. */
  private async ask(field: string, request: Omit<HttpRequest, "door" | "maxBytes">): Promise<string | null> {
    const headers = { "cache-control": "no-store", ...request.headers };
    const asking = this.http.json({
      door: "reviews",
      ...request,
      headers,
      bearer: "reviewRelay",
      maxBytes: 64 * 1024,
    });
    const answer = await asking.catch((error) => {
      if (error instanceof ServiceFailure && [403, 404].includes(error.status)) return null;
      throw error;
    });
    const value = answer?.[field];
    return typeof value === "string" ? value : null;
  }

  private config(): RelayConfig | null {
    const text = this.settings.reviewRelay.trim();
    const separator = text.lastIndexOf("|");
    const base = separator > 0 ? text.slice(0, separator).trim() : text;
    if (!base.startsWith("https://")) return null;
    const phoneDigest =
      separator > 0
        ? text
            .slice(separator + 1)
            .trim()
            .toLowerCase()
        : null;
    if (phoneDigest !== null && !/^[0-9a-f]{64}$/.test(phoneDigest)) return null;
    return { baseUrl: base.replace(/\/+$/, ""), phoneDigest };
  }
}

function digitsOf(phone: string): string {
  return phone.replace(/\D/g, "");
}

function internationalForm(phone: string): string {
  const trimmed = phone.trim();
  const digits = digitsOf(trimmed);
  return trimmed.startsWith("+") || digits === "" ? trimmed : `+${digits}`;
}
