import blue from "./appIcons/blue.svg";
import standard from "./appIcons/default.svg?inline";
import pixel from "./appIcons/pixel.svg";
import purple from "./appIcons/purple.svg";
import white from "./appIcons/white.svg";

/** Addresses of the program's icon in its variants. They fill the square: whoever shows one rounds its corners. */
export const appIconPictures = { default: standard, white, blue, purple, pixel };

export type AppIconPicture = keyof typeof appIconPictures;
