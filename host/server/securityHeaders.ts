/** What the program's own page may load and run; each exception has a feature behind it. */
export function pagePolicy(port: number, frameSource: string): string {
  return [
    "default-src 'none'",
    // Animated stickers are drawn by WebAssembly. The digest is that of the script in `index.html`.
    "script-src 'self' 'wasm-unsafe-eval' 'sha256-xXDJbGIMDTGVswfSJtYlxQgdW2AOWI2K+ktSoCYeyZU='",
    // Formulas and the message editor place their parts with inline styles.
    "style-src 'self' 'unsafe-inline'",
    "img-src 'self' data: blob:",
    "media-src 'self' blob:",
    "font-src 'self' data:",
    `connect-src 'self' ws://127.0.0.1:${port} data: blob:`,
    "worker-src 'self' blob:",
    "manifest-src 'self'",
    // Mini apps. A link of theirs to another program would otherwise end in an error page.
    `frame-src ${frameSource} tg: mailto: tel:`,
    "base-uri 'none'",
    "form-action 'none'",
    "frame-ancestors 'none'",
  ].join("; ");
}

/** Calls, voice messages and photos need them; no frame gets them, whatever it was given otherwise. */
export const pagePermissions = "microphone=(self), camera=(self), display-capture=()";

export const commonHeaders = {
  // Deleted pictures would live on in the browser's folder. While it runs it still keeps what it shows.
  "cache-control": "no-store",
  "x-content-type-options": "nosniff",
  "referrer-policy": "no-referrer",
  "cross-origin-resource-policy": "same-origin",
};

/** A received document must never run in the program's own origin, even when it is opened by itself. */
export const receivedFileHeaders = {
  ...commonHeaders,
  "content-security-policy": "default-src 'none'; style-src 'unsafe-inline'; sandbox",
};
