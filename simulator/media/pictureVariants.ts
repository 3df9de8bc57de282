/** How many pictures there are of each scene and as a square, and how many faces. */
export const pictureVariants = { photo: 6, square: 2, face: 48 } as const;
