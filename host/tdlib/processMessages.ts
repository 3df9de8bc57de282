import type { IncomingHttpHeaders } from "node:http";

/** What the host tells TDLib's process: the page's socket comes with "socket", and is answered at "attach". */
export type ToLibraryProcess =
  { readonly socket: true } | { readonly attach: SocketUpgrade } | { readonly end: true };

/** What is left of a request to open a socket once the host has let it in. */
export interface SocketUpgrade {
  readonly method?: string;
  readonly headers: IncomingHttpHeaders;
  /** What already came over the socket, as Base64. */
  readonly head: string;
}

export type FromLibraryProcess =
  { readonly ready: { readonly hasSessionStrings: boolean } } | { readonly failed: string };

/** How the host starts that process. */
export interface LibraryProcessOptions {
  readonly support: string;
  readonly lockFile: string;
  /** Options of the simulator, which then takes the library's place. */
  readonly simulator?: Readonly<Record<string, unknown>>;
}
