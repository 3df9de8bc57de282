/*
 * Lays out sample avatars and pictures in two rows, one for each state worth comparing. The photo
 * id picks the state: samplePictures.ts has a drawing ready for ids below 9000, leaves 9000 and
 * 9001 pending with progress, and answers 9999 with nothing.
 */
import { classNames } from "../../base/classNames.ts";
import text from "../../theme/text.module.css";
import { PhotoAvatar } from "../pictures/PhotoAvatar.tsx";
import { TDImage } from "../pictures/TDImage.tsx";
import styles from "./Gallery.module.css";
import { Section } from "./Section.tsx";
import { samplePhoto } from "./samplePictures.ts";

/**
 * Carries no miniThumb, unlike the samplePhoto(9999) that Noor's avatar gets for the same id.
 */
const missing = { id: 9999 };

/**
 * The first item of a pair serves as React key, label and caption at once, so it must stay unique.
 * The const assertion keeps "contain" a literal type instead of a plain string.
 */
const images = [
  ["full", { image: samplePhoto(1001) }],
  ["mini", { image: samplePhoto(9999) }],
  ["loading", { image: samplePhoto(9000), showProgress: true }],
  ["waiting", { image: samplePhoto(9001), showProgress: true }],
  ["nothing", {}],
  ["contain", { image: samplePhoto(1002), fit: "contain" }],
] as const;

export function PictureSamples() {
  return (
    <>
      <Section title="Avatars">
        <div className={styles.row}>
          <PhotoAvatar title="Ada" photo={{ id: 3 }} isOnline />
          <PhotoAvatar title="Travel club" photo={{ id: 8 }} isSquare />
          <PhotoAvatar title="Noor" photo={samplePhoto(9999)} />
          {[" anna ", "Борис", "李雷", "👩‍🚀 Space", "", "Émile", "Zoë"].map((title) => (
            <PhotoAvatar key={title} title={title} photo={missing} isOnline={title === "Zoë"} />
          ))}
          <PhotoAvatar title="Group" isSquare />
          <PhotoAvatar title="Small" size={34} />
          <PhotoAvatar title="Large" size={72} isOnline />
        </div>
      </Section>
      <Section title="Pictures">
        <div className={styles.row}>
          {images.map(([name, props]) => (
            <div key={name} className={classNames(styles.tile, text.caption)}>
              <TDImage {...props} cornerRadius={12} label={name} style={{ width: 148, height: 100 }} />
              {name}
            </div>
          ))}
        </div>
      </Section>
    </>
  );
}
