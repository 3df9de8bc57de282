/** What became of a picture that was to go to the user's gallery. */
export type GalleryAnswer = "saved" | "missing" | "accessDenied" | "notEnoughSpace" | "unsupportedFormat";
