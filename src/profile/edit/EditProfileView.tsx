/*
 * Shows the signed-in user's details as rows, each of which starts the edit that belongs to it.
 * Values come from the settings in ownProfile through useKeptSettings, and taps go to
 * useProfileEdits, which works on the same settings; the rows hold no draft of their own. The
 * photo goes its own way through useAvatarChange. Until the user is known, a small stand-by with a
 * ring or a retry takes the place of the rows.
 */
import type { ReactNode } from "react";
import { classNames } from "../../base/classNames.ts";
import { useLoaded } from "../../base/useLoaded.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { AvatarClip } from "../../components/pictures/AvatarClip.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { UnknownSettings } from "../../components/settings/UnknownSettings.tsx";
import { useKeptSettings } from "../../components/settings/useKeptSettings.ts";
import { WaitingMark } from "../../components/settings/WaitingMark.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Person } from "../../people/Person.ts";
import { useMe } from "../../people/usePeople.ts";
import { fileAddress } from "../../platform/fileAddress.ts";
import { TDParse } from "../../records/TDParse.ts";
import { cssColor } from "../../theme/colors/argb.ts";
import { accentColors } from "../../theme/colors/nameColor.ts";
import text from "../../theme/text.module.css";
import { birthdayText } from "../birthdayText.ts";
import { useNewsOf } from "../useNewsOf.ts";
import styles from "./EditProfileView.module.css";
import { ownProfile } from "./ownProfile.ts";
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
  // The answer itself isn't used. The rows appear when useMe has somebody, so the ring stays even
  // after a success until then; the request is here to have a failure to show and something to try
  // again.
  const { hasFailed, error, reload } = useLoaded(() => td.query({ "@type": "getMe" }));
  if (hasFailed) return <LoadFailure error={error} onRetry={() => void reload()} />;
  return <ProgressRing size={24} />;
}

/**
 * Rows differ in what they show before their setting is known. The name falls back to the one in
 * me, the username stays blank, and the colours show as the default. Birthday and bio wait for
 * each other and are drawn only when both are known.
 */
function Rows({ me }: { me: Person }) {
  const { l10n } = useL10n();
  useNewsOf(me.id);
  const profile = ownProfile(useAccount());
  const edits = useProfileEdits(profile);
  // One hook for each setting, so that a change on its way marks its own row and leaves the others
  // alone.
  const name = useKeptSettings(profile.name);
  const username = useKeptSettings(profile.username);
  const bio = useKeptSettings(profile.bio);
  const birthday = useKeptSettings(profile.birthday);
  const nameColor = useKeptSettings(profile.nameColor);
  const profileColor = useKeptSettings(profile.profileColor);
  // A date of null means that no birthday is set, and birthdayText takes undefined for that. The
  // empty text it gives back is what makes the row faded and asks for a tap. It is also empty
  // while the birthday is unknown, but then the row isn't drawn.
  const birthdate = birthdayText(birthday.shown?.date ?? undefined);
  return (
    <>
      <AvatarButton me={me} />
      <Row
        label="editProfileName"
        value={name.shown?.text ?? me.name}
        isWaiting={name.isWaiting}
        onTap={edits.name}
      />
      <Row
        label="editProfileUsername"
        value={
          username.shown &&
          (username.shown.text ? `@${username.shown.text}` : l10n("editProfileUsernameUnsetHandle"))
        }
        isWaiting={username.isWaiting}
        onTap={edits.username}
      />
      <Row label="editProfilePhone" value={TDParse.formatPhone(me.phone) || l10n("editProfileNotBound")} />
      {birthday.shown && bio.shown ? (
        <>
          <Row
            label="profileDetailBirthday"
            value={birthdate || l10n("editProfileTapToSet")}
            isFaded={birthdate === ""}
            isWaiting={birthday.isWaiting}
            onTap={edits.birthday}
          />
          <Row
            label="editProfileBio"
            value={bio.shown.text || l10n("editProfileTapToFillBio")}
            isFaded={!bio.shown.text}
            isWaiting={bio.isWaiting}
            onTap={edits.bio}
          />
        </>
      ) : (
        // Whoever can't see them yet would write over them.
        <SettingsCard>
          <div className={styles.loading}>
            <UnknownSettings settings={[profile.birthday, profile.bio]} />
          </div>
        </SettingsCard>
      )}
      <Row
        label="editProfileNameColor"
        value={<Dot id={nameColor.shown?.id} />}
        isWaiting={nameColor.isWaiting}
        onTap={edits.nameColor}
      />
      <Row
        label="editProfileProfileColor"
        value={<Dot id={profileColor.shown?.id} />}
        isWaiting={profileColor.isWaiting}
        onTap={edits.profileColor}
      />
    </>
  );
}

function AvatarButton({ me }: { me: Person }) {
  const { l10n } = useL10n();
  // Only a still file can be shown by the img below, so a moving one leaves the present photo in
  // place. While isBusy is set, the ring replaces the words under the photo.
  const { isBusy, isWaiting, file, change } = useAvatarChange();
  return (
    <Pressable className={styles.avatar} aria-busy={isBusy || undefined} onTap={change}>
      {file?.kind === "still" ? (
        <AvatarClip size={88}>
          <img className={styles.photo} src={fileAddress(file.path)} alt="" draggable={false} />
        </AvatarClip>
      ) : (
        <PhotoAvatar title={me.name} photo={me.photo} size={88} />
      )}
      <span className={classNames(text.body, styles.change)}>
        {isBusy ? <ProgressRing size={20} /> : l10n("editProfileChangeAvatar")}
        {isWaiting && <WaitingMark />}
      </span>
    </Pressable>
  );
}

/**
 * What a row needs in order to be drawn; it keeps no state.
 */
interface RowProps {
  /**
   * The key of a text, which the row looks up itself. The value, in contrast, has to come
   * translated.
   */
  label: string;
  /**
   * A node and not just a string, since the colour rows pass a Dot.
   */
  value: ReactNode;
  /**
   * For words that stand in for a missing value, such as the invitation to set a birthday.
   */
  isFaded?: boolean;
  isWaiting?: boolean;
  /** Without it the row can only be read. */
  onTap?: () => unknown;
}

/**
 * The presence of onTap decides both the chevron and the element around the content: a Pressable
 * with it, a plain div without. The phone number is the row that has none.
 */
function Row({ label, value, isFaded, isWaiting, onTap }: RowProps) {
  const { l10n } = useL10n();
  // Built once for both kinds of row, so that they can't come to look different.
  const content = (
    <>
      <span className={styles.label}>{l10n(label)}</span>
      <span className={styles.value}>
        <span dir="auto" className={classNames(isFaded && styles.faded, text.twoLines, text.toRead)}>
          {value}
        </span>
      </span>
      {isWaiting && <WaitingMark />}
      {onTap && <AppIcon className={styles.chevron} icon="chevronRight" size={17} />}
    </>
  );
  const className = classNames(text.body, styles.row);
  return (
    <SettingsCard>
      {onTap ? (
        <Pressable className={className} onTap={onTap}>
          {content}
        </Pressable>
      ) : (
        <div className={className}>{content}</div>
      )}
    </SettingsCard>
  );
}

/** Telegram has more colours than the program offers; those show as the default. */
function Dot({ id = -1 }: { id: number | undefined }) {
  const { l10n } = useL10n();
  // An id of -1 and one past the end of the list both find undefined here, so a single check
  // covers the default, a colour that isn't loaded yet and one that isn't offered. The parameter's
  // own default turns a missing id into -1.
  const chosen = accentColors[id];
  if (!chosen) return <span className={styles.faded}>{l10n("editProfileDefault")}</span>;
  return (
    <span
      className={styles.dot}
      style={{ background: cssColor(chosen.color) }}
      role="img"
      aria-label={l10n(chosen.name)}
    />
  );
}
