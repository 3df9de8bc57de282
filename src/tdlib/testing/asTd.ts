/** What TDLib might send, for tests: only the fields that matter to them, and also broken ones. */
export const asTd = <T>(object: object): T => object as T;
