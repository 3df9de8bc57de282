import type { ReactNode } from "react";
import { classNames } from "../../base/classNames.ts";
import { useLoaded } from "../../base/useLoaded.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Person } from "../../people/Person.ts";
import { useMe, usePeople } from "../../people/usePeople.ts";
import { TDParse } from "../../records/TDParse.ts";
import { accentColors } from "../../theme/colors/nameColor.ts";
import text from "../../theme/text.module.css";
import { birthdayText } from "../birthdayText.ts";
import { useLoadedProfile } from "../useProfile.ts";
import styles from "./EditProfileView.module.css";
import { useAvatarChange } from "./useAvatarChange.tsx";
import { useProfileEdits } from "./useProfileEdits.ts";

/** The signed-in user's own profile, to be changed row by row. */
export function EditProfileView() {
  const me = useMe();
  return <SettingsPage title="editProfileTitle">{me ? <Rows me={me} /> : <Missing />}</SettingsPage>;
}

/** TDLib tells who the user is by itself, mostly long before this page. */
function Missing() {
  const { td } = useAccount();
  const { hasFailed, reload } = useLoaded(() => td.query({ "@type": "getMe" }));
  if (hasFailed) return <LoadFailure onRetry={() => void reload()} />;
  return <ProgressRing size={24} />;
}

function Rows({ me }: { me: Person }) {
  const { l10n } = useL10n();
  const info = usePeople(me.id, (people) => people.userInfo(me.id));
  const { hasFailed, error, reload } = useLoadedProfile(me.id);
  const edit = useProfileEdits(me);
  const { isBusy, change } = useAvatarChange();
  const { accent_color_id, profile_accent_color_id } = me.user;
  const username = me.user.usernames?.editable_username;
  const bio = info?.bio?.text;
  const birthday = birthdayText(info?.birthdate);
  return (
    <>
      <Pressable className={styles.avatar} aria-busy={isBusy || undefined} onTap={change}>
        <PhotoAvatar title={me.name} photo={me.photo} size={88} />
        <span className={classNames(text.body, styles.change)}>
          {isBusy ? <ProgressRing size={20} /> : l10n("editProfileChangeAvatar")}
        </span>
      </Pressable>
      <Row label="loginFirstName" value={me.name} {...edit("name")} />
      <Row
        label="editProfileUsername"
        value={username ? `@${username}` : l10n("editProfileUsernameUnsetHandle")}
        {...edit("username")}
      />
      <Row
        label="editProfilePhone"
        value={TDParse.formatPhone(me.phone) || l10n("editProfileNotBound")}
        isOneLine
      />
      {info ? (
        <>
          <Row
            label="profileDetailBirthday"
            value={birthday || l10n("editProfileTapToSet")}
            isFaded={birthday === ""}
            {...edit("birthday")}
          />
          <Row
            label="editProfileBio"
            value={bio || l10n("editProfileTapToFillBio")}
            isFaded={!bio}
            {...edit("bio")}
          />
        </>
      ) : (
        // Whoever can't see them yet would write over them.
        <SettingsCard>
          {hasFailed ? (
            <LoadFailure error={error} onRetry={() => void reload()} />
          ) : (
            <div className={styles.loading}>
              <ProgressRing />
            </div>
          )}
        </SettingsCard>
      )}
      <Row label="editProfileNameColor" value={<Dot id={accent_color_id} />} {...edit("nameColor")} />
      <Row
        label="editProfileProfileColor"
        value={<Dot id={profile_accent_color_id} />}
        {...edit("profileColor")}
      />
    </>
  );
}

interface RowProps {
  label: string;
  value: ReactNode;
  isFaded?: boolean;
  isOneLine?: boolean;
  isSaving?: boolean;
  /** Without it the row can only be read. */
  onTap?: () => void;
}

function Row({ label, value, isFaded, isOneLine, isSaving, onTap }: RowProps) {
  const { l10n } = useL10n();
  const content = (
    <>
      <span className={styles.label}>{l10n(label)}</span>
      <span className={styles.value}>
        <span
          dir="auto"
          className={classNames(isFaded && styles.faded, isOneLine ? text.oneLine : text.twoLines)}
        >
          {value}
        </span>
      </span>
      {isSaving && <ProgressRing size={17} />}
      {onTap && !isSaving && <AppIcon className={styles.chevron} icon="chevronRight" size={17} />}
    </>
  );
  const className = classNames(text.body, styles.row);
  return (
    <SettingsCard>
      {onTap ? (
        <Pressable className={className} aria-busy={isSaving} onTap={isSaving ? undefined : onTap}>
          {content}
        </Pressable>
      ) : (
        <div className={className}>{content}</div>
      )}
    </SettingsCard>
  );
}

/** Telegram has more colours than the program offers; those show as the default. */
function Dot({ id }: { id: number }) {
  const { l10n } = useL10n();
  const color = accentColors[id];
  if (!color) return <span className={styles.faded}>{l10n("editProfileDefault")}</span>;
  return <span className={styles.dot} style={{ background: color }} />;
}
