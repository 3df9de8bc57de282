import { classNames } from "../../base/classNames.ts";
import text from "../../theme/text.module.css";
import { IconGrid } from "../IconGrid.tsx";
import { AppIcon, type AppIconName } from "../icons/AppIcon.tsx";
import { type AppIconPicture, appIconPictures } from "../icons/appIconPictures.ts";
import * as glyphs from "../icons/glyphs.ts";
import { ZelkLogo } from "../icons/ZelkLogo.tsx";
import { ZelkWordmark } from "../icons/ZelkWordmark.tsx";
import styles from "./Gallery.module.css";
import { Section } from "./Section.tsx";

export function IconSamples() {
  return (
    <>
      <Section title="The program's own">
        <div className={styles.row}>
          <ZelkLogo />
          <ZelkWordmark />
          <ZelkWordmark size={22} color="var(--brand)" />
        </div>
        <div className={styles.row}>
          {(Object.keys(appIconPictures) as AppIconPicture[]).map((name) => (
            <img
              key={name}
              src={appIconPictures[name]}
              alt={name}
              width={56}
              height={56}
              style={{ borderRadius: 16 }}
            />
          ))}
          <img src={appIconPictures.default} alt="small" width={24} height={24} style={{ borderRadius: 7 }} />
        </div>
      </Section>
      <Section title="Icons">
        <IconGrid columns={5}>
          {(Object.keys(glyphs) as AppIconName[]).map((name) => (
            <div key={name} className={classNames(styles.tile, text.tiny)}>
              <AppIcon icon={name} size={24} color="var(--color-label)" />
              {name}
            </div>
          ))}
        </IconGrid>
      </Section>
    </>
  );
}
