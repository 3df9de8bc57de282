/** What text fonts are shown by. */
export const textSample = "Aa 123 中文 日本語 한국어";

/** The same for those of code. */
export const codeSample = "final count = 123;";
