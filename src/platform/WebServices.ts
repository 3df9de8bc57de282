import type { BearerService } from "../../protocol/BuildSettings.ts";
import type { HttpOptions, HttpRequest, HttpResponse } from "../../protocol/HostServices.ts";
import { parseObject } from "../base/parseObject.ts";

type Send = (request: HttpRequest, options?: HttpOptions) => Promise<HttpResponse>;

/** Why a service gave nothing that the program can use. */
export class ServiceFailure extends Error {
  override readonly name = "ServiceFailure";

  constructor(
    readonly kind: "unreachable" | "late" | "refused" | "unreadable",
    message: string,
    /** Of a refusal. */
    readonly status = 0,
    /** What the service wrote to it. */
    readonly reply = "",
  ) {
    super(message);
  }
}

/**
 * The one door to other servers, which the page itself may not ask. They may be broken, or others than they seem: an
 * answer counts only when it is a success, no larger than what was asked for can be, and of its kind.
 */
export class WebServices {
  constructor(
    private readonly send: Send,
    /** Whether the build has the secret that a request's `bearer` would name. */
    readonly hasBearer: (name: BearerService) => boolean = () => false,
  ) {}

  async bytes(request: HttpRequest, options: HttpOptions = {}): Promise<Uint8Array> {
    const { status, bytes } = await this.send(request, options).catch((error: Error) => {
      options.signal?.throwIfAborted();
      throw new ServiceFailure(kindOf(error), error.message);
    });
    if (status >= 200 && status <= 299) return bytes;
    throw new ServiceFailure("refused", `HTTP ${status}`, status, new TextDecoder().decode(bytes));
  }

  /** A document that isn't a page for people: networks with a login show theirs in place of every other. */
  async text(request: HttpRequest, options?: HttpOptions): Promise<string> {
    const bytes = await this.bytes(request, options);
    try {
      const text = new TextDecoder("utf-8", { fatal: true }).decode(bytes);
      if (!isWebPage(text)) return text;
    } catch {
      // Not even a text.
    }
    throw new ServiceFailure("unreadable", "The answer is no such document");
  }

  async json(request: HttpRequest, options?: HttpOptions): Promise<Readonly<Record<string, unknown>>> {
    const headers = { accept: "application/json", ...request.headers };
    const value = parseObject(await this.text({ ...request, headers }, options));
    if (value) return value;
    throw new ServiceFailure("unreadable", "The answer is no object");
  }
}

/** The host's errors cross the socket as texts. */
function kindOf({ message }: Error): ServiceFailure["kind"] {
  if (message.startsWith("No answer from")) return "late";
  return message.startsWith("The answer is larger than") ? "unreadable" : "unreachable";
}

function isWebPage(text: string): boolean {
  return /^\s*<(?:!doctype\s+html|html|head|body)\b/i.test(text);
}
