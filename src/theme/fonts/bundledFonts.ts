import "./bundledFonts.css";

// Else the first texts would wait for it.
document.fonts.load('1em "Roboto Variable"').catch(() => {});

// A long list of slices, for which the first picture needn't wait.
void import("./eastAsianFonts.css");
