/** TDLib says so of what it had yet to upload, once the data directory lies elsewhere: it remembers whole paths. */
export const fileNotFound = "Need full local (or generate, or inactive remote) location for upload";
