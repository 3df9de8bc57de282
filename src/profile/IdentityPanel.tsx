import { useState } from "react";
import { classNames } from "../base/classNames.ts";
import { IconButton } from "../components/controls/IconButton.tsx";
import { FrostedSurface } from "../components/frosted/FrostedSurface.tsx";
import { AppIcon } from "../components/icons/AppIcon.tsx";
import { PhotoAvatar } from "../components/pictures/PhotoAvatar.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import { usePageTitleId } from "../navigation/usePage.ts";
import { TDParse } from "../records/TDParse.ts";
import { CustomEmojiInText } from "../stickers/emoji/CustomEmojiInText.tsx";
import text from "../theme/text.module.css";
import { bioOf } from "./bioOf.ts";
import styles from "./IdentityPanel.module.css";
import type { Profile } from "./useProfile.ts";

/** Who the user is, in a few lines. */
export function IdentityPanel({ profile: { person, info, name, userId } }: { profile: Profile }) {
  const { l10n } = useL10n();
  const [isPhoneHidden, setPhoneHidden] = useState(false);
  const phone = TDParse.formatPhone(person?.phone);
  const status = person ? TDParse.userStatus(person.user) : "";
  const bio = bioOf(info);
  return (
    <FrostedSurface
      blur="thick"
      // A photo of any brightness lies behind it.
      tint="rgb(from var(--color-glass-tint-thick) r g b / 0.86)"
      cornerRadius={22}
      border
      shadow
      className={styles.panel}
    >
      <PhotoAvatar title={name} photo={person?.photo} size={76} />
      <div className={classNames(text.lines, styles.lines, text.footnote)}>
        <h1 id={usePageTitleId()} className={classNames(styles.name, text.title)}>
          <span dir="auto">{name || "?"}</span>
          {person && person.emojiStatusId !== 0n && (
            <CustomEmojiInText id={person.emojiStatusId} className={styles.status} />
          )}
        </h1>
        {phone !== "" && (
          <span className={styles.phone}>
            {!isPhoneHidden && <span>{phone}</span>}
            <IconButton
              icon={isPhoneHidden ? "eyeOff" : "eye"}
              label={l10n("editProfilePhone")}
              aria-pressed={!isPhoneHidden}
              size={16}
              target={24}
              className={styles.eye}
              onTap={() => setPhoneHidden(!isPhoneHidden)}
            />
          </span>
        )}
        {userId > 0 && <span className={styles.id}>ID: {person?.username ?? userId}</span>}
        {status !== "" && (
          <span className={classNames(styles.presence, person?.isOnline && styles.online)}>{status}</span>
        )}
      </div>
      {bio !== "" && (
        <p className={classNames(styles.bio, text.callout)}>
          <span dir="auto" className={classNames(text.twoLines, text.toRead)}>
            {bio}
          </span>
          <AppIcon icon="quote" size={16} color="var(--color-tertiary-label)" />
        </p>
      )}
    </FrostedSurface>
  );
}
