import { IconButton } from "../components/controls/IconButton.tsx";
import { copyText } from "../components/copyText.ts";
import { TDImage } from "../components/pictures/TDImage.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import { usePageBack } from "../navigation/usePage.ts";
import { telegramLink } from "../tdlib/telegramLink.ts";
import styles from "./ProfileCover.module.css";
import type { Profile } from "./useProfile.ts";

/** The user's photo, blurred, with the ways out of the page over it. */
export function ProfileCover({ profile, showsBack = true }: { profile: Profile; showsBack?: boolean }) {
  const { person, userId } = profile;
  const { l10n } = useL10n();
  const back = usePageBack();
  const share = () => {
    const link = person?.username ? telegramLink(person.username) : `tg://user?id=${userId}`;
    void copyText(link, "profileDetailCardLinkCopied");
  };
  return (
    <div className={styles.cover}>
      {person?.photo && <TDImage image={person.photo} className={styles.picture} />}
      <div className={styles.buttons}>
        {showsBack && back && <CoverButton icon="back" label={l10n("commonBack")} onTap={back} />}
        <CoverButton icon="share" label={l10n("profileDetailCopyLink")} onTap={() => void share()} />
      </div>
    </div>
  );
}

function CoverButton(props: { icon: "back" | "share"; label: string; onTap: () => void }) {
  return <IconButton {...props} target={40} color="#fff" className={styles.button} />;
}
