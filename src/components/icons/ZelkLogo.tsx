import { appIconPictures } from "./appIconPictures.ts";

/** The program's icon, as the splash, the login screen and the about screen show it. */
export function ZelkLogo() {
  return (
    <img
      src={appIconPictures.default}
      width={72}
      height={72}
      alt="Zelk"
      draggable={false}
      style={{ display: "block", borderRadius: 26, boxShadow: "var(--elevation)" }}
    />
  );
}
