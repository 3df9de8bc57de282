/** The browser's own menu would save any picture, also those that mustn't leave their chat. */
export function refusePictureMenus(): void {
  document.addEventListener("contextmenu", (event) => {
    if ((event.target as Element).closest("canvas, img, video")) event.preventDefault();
  });
}
