/** Makes a font's file usable under a family name; resolves when text can be drawn with it. */
export type RegisterFont = (family: string, bytes: Uint8Array, face?: FontFaceDescriptors) => Promise<void>;

export const registerFont: RegisterFont = async (family, bytes, face) => {
  const font = new FontFace(family, bytes as Uint8Array<ArrayBuffer>, face);
  await font.load();
  document.fonts.add(font);
};
