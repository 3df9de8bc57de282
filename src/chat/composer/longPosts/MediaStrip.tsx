import { useState } from "react";
import { useSelector } from "../../../base/useSelector.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { labelled } from "../../../l10n/labelled.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { PickedFile } from "../attachments/files/PickedFile.ts";
import styles from "./MediaStrip.module.css";
import type { PickedMedia } from "./PickedMedia.ts";

/** The chosen pictures and videos, and the way to more of them. */
export function MediaStrip({ media }: { media: PickedMedia }) {
  const { l10n } = useL10n();
  const items = useSelector(media, (model) => model.items);
  const pick = () => void media.pick();
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: who is writing goes on after the file was chosen
    <div className={styles.frame} onMouseDown={(event) => event.preventDefault()}>
      {items.length === 0 ? (
        <Pressable className={styles.first} onTap={pick}>
          <AppIcon icon="photo" size={20} />
          {l10n(media.label)}
        </Pressable>
      ) : (
        <ul className={styles.strip}>
          {items.map((item) => (
            <li key={item.key} className={styles.tile}>
              <Preview file={item} />
              <IconButton
                icon="close"
                label={labelled(l10n("chatInfoRemove"), item.name)}
                size={12}
                target={22}
                className={styles.remove}
                onTap={() => media.remove(item)}
              />
            </li>
          ))}
          {media.canAdd && (
            <li>
              <Pressable className={styles.add} label={l10n(media.label)} onTap={pick}>
                <AppIcon icon="plus" size={24} />
              </Pressable>
            </li>
          )}
        </ul>
      )}
    </div>
  );
}

function Preview({ file }: { file: PickedFile }) {
  const kind = useSelector(file, (model) => model.kind);
  const [hasFailed, setHasFailed] = useState(false);
  const fail = () => setHasFailed(true);
  const { address } = file;
  if (kind === "document" || hasFailed)
    return (
      <span className={styles.unseen}>
        <AppIcon icon={kind === "document" ? "fileSolid" : kind === "video" ? "video" : "photo"} size={28} />
      </span>
    );
  if (kind !== "video") return <img className={styles.picture} src={address} alt="" onError={fail} />;
  return (
    <>
      <video className={styles.picture} src={address} muted preload="metadata" onError={fail} />
      <AppIcon icon="playSolid" size={24} color="#fff" className={styles.play} />
    </>
  );
}
