import type { ReactNode } from "react";
import { classNames } from "../base/classNames.ts";
import { useL10n } from "../l10n/useL10n.ts";
import { useModels } from "../models/useModels.ts";
import { useMe } from "../people/usePeople.ts";
import page from "../theme/page.module.css";
import text from "../theme/text.module.css";
import { FrostedBar } from "./frosted/FrostedBar.tsx";
import { PhotoAvatar } from "./pictures/PhotoAvatar.tsx";
import { Pressable } from "./pressable/Pressable.tsx";
import styles from "./TabHeader.module.css";

/** The header of a tab's first page: the user's picture leads to their profile. */
export function TabHeader({ title, trailing }: { title: string; trailing?: ReactNode }) {
  const { l10n } = useL10n();
  const { drawer } = useModels();
  const me = useMe();
  const name = me?.name || l10n("chatMeLabel");
  return (
    <FrostedBar className={page.top}>
      <div className={styles.header}>
        <Pressable className={styles.avatar} label={name} onTap={() => drawer.open()}>
          <PhotoAvatar title={name} photo={me?.photo} size={40} />
        </Pressable>
        <h1 className={classNames(styles.title, text.oneLine, text.title)}>{l10n(title)}</h1>
        {trailing}
      </div>
    </FrostedBar>
  );
}
