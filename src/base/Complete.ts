/** Names every field of T, also those that may be undefined: a forgotten one doesn't compile. */
export type Complete<T> = { [K in keyof Required<T>]: T[K] };
