import "./bundledFonts.css";

// A long list of slices, for which the first picture needn't wait.
void import("./eastAsianFonts.css");
