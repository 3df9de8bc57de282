/** A video as Telegram takes it for a profile, or why there is none. */
export type ConvertedAvatar = { readonly path: string } | { readonly failure: "noConverter" | "unreadable" };
