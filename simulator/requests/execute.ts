import type * as td from "../../protocol/generated/td.ts";
import type { Received } from "../core/requests.ts";
import { type Json, readRequest } from "../core/schema.ts";
import { findEntities } from "../text/findEntities.ts";

type Handlers = {
  [K in td.$SyncFunctionName]?: (
    request: Received<td.$FunctionInputByName[K]>,
  ) => td.$FunctionResultByName[K];
};

/** TDLib's synchronous requests; they are accepted as ordinary ones too. */
export const synchronous: Handlers = {
  getTextEntities: ({ text }) => ({ "@type": "textEntities", entities: findEntities(text) }),
  setLogVerbosityLevel: () => ({ "@type": "ok" }),
};

export function execute(text: string, fault: (text: string) => void): string {
  const request: Json = JSON.parse(text);
  const read = readRequest(request, { fault });
  const handler = synchronous[String(request["@type"]) as td.$SyncFunctionName];
  // The field is added only if the request had one, and its value goes back unchanged, with errors
  // too.
  const extra = request["@extra"] === undefined ? {} : { "@extra": request["@extra"] };
  if (!handler) {
    // The gap is reported through `fault`, while the caller still gets a regular error object
    // instead of an exception.
    fault(`The simulator can't execute "${request["@type"]}" synchronously`);
    const message = "Function can't be executed synchronously";
    return JSON.stringify({ "@type": "error", code: 400, message, ...extra });
  }
  return JSON.stringify({ ...handler(read as never), ...extra });
}
