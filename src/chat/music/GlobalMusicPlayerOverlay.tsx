/** The music player's controls over every page. Draws nothing as long as there is no player. */
export function GlobalMusicPlayerOverlay() {
  return null;
}
