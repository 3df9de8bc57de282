/**
 * The socket between the page and TDLib carries lines of text, many in one message:
 *
 *   page → library   "3 {…}"                  a request for client 3
 *                    "#7 {"call":"execute",…}" a call that gets an answer
 *   library → page   "{…}"                    an object from TDLib
 *                    "#7 {"result":…}"         the answer, in its place among the objects
 *
 * JSON text never holds a line break, so neither side needs to encode a text twice.
 */

export interface TdCalls {
  execute(request: string): string | null;
  exportSessionString(binlogPath: string, apiId: number, userId: number): string;
  importSessionString(sessionString: string, binlogPath: string): void;
}

export type TdCallName = keyof TdCalls;

export interface TdCallMessage {
  readonly call: TdCallName;
  readonly args: readonly unknown[];
}

export type TdCallAnswer = { readonly result: unknown } | { readonly error: string };

/** Whether somebody waits for a line that the library sent: it names its question at its end. */
export const isAnswer = (line: string): boolean =>
  line.startsWith("#") || line.includes('"@extra":', line.length - 100);

const closedState = '"authorizationStateClosed"';

/** The client whose database this text reports as closed; undefined for every other text. */
export function closedClientId(text: string): number | undefined {
  // Such an update is short, so long texts needn't be searched.
  if (text.length > 200 || !text.includes(closedState)) return undefined;
  const update = JSON.parse(text);
  const isClosed =
    update["@type"] === "updateAuthorizationState" &&
    update.authorization_state?.["@type"] === "authorizationStateClosed";
  return isClosed ? update["@client_id"] : undefined;
}
