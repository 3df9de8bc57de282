import type { ReactNode } from "react";
import { classNames } from "../../base/classNames.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { groupText } from "../../l10n/groupText.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { useMe, usePeople } from "../../people/usePeople.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import text from "../../theme/text.module.css";
import { useTheme } from "../../theme/useTheme.ts";
import styles from "./QRCodeView.module.css";
import { RoundQrCode } from "./RoundQrCode.tsx";
import { type CodeLink, useGroupLink, useOwnLink } from "./useCodeLink.ts";

/** A link to scan: to the signed-in user, or to a group or channel. */
export function QRCodeView({ name, chatId }: Pages["qrCode"]["input"]) {
  return chatId === undefined ? <OwnCode name={name} /> : <GroupCode name={name} chatId={chatId} />;
}

function OwnCode({ name }: { name: string }) {
  const me = useMe();
  const link = useOwnLink(me);
  return (
    <CodePage
      title="qrCodeMineTitle"
      caption="qrCodeScanToAddFriend"
      name={me?.name ?? name}
      username={me?.username}
      photo={me?.photo}
      link={link}
    />
  );
}

function GroupCode({ name, chatId }: { name: string; chatId: number }) {
  const chat = usePeople(chatId, (people) => people.chat(chatId));
  const isChannel = usePeople(chatId, (people) => people.isChannel(chatId));
  const link = useGroupLink(chatId);
  const isRound = useTheme((theme) => theme.circularGroupAvatars);
  return (
    <CodePage
      title={groupText("qrCodeGroupTitle", isChannel)}
      caption={groupText("qrCodeScanToJoinGroup", isChannel)}
      missing={groupText("qrCodeNoGroupQrCode", isChannel)}
      name={chat?.name || name}
      photo={chat?.photo}
      isSquare={!isRound}
      link={link}
    />
  );
}

interface CodePageProps {
  title: TextKey;
  caption: TextKey;
  /** Instead of a code that doesn't exist. */
  missing?: TextKey;
  name: string;
  username?: string;
  photo?: TdFileRef;
  isSquare?: boolean;
  link: CodeLink;
}

function CodePage({ title, caption, missing, name, username, photo, isSquare, link }: CodePageProps) {
  const { l10n } = useL10n();
  const avatar = (size: number) => <PhotoAvatar title={name} photo={photo} size={size} isSquare={isSquare} />;
  let code: ReactNode = <ProgressRing size={28} />;
  if (link.url) {
    code = (
      <>
        <RoundQrCode content={link.url} size={224} label={l10n(title)} />
        <span className={styles.middle} data-square={isSquare || undefined}>
          {avatar(42)}
        </span>
      </>
    );
  } else if (link.hasFailed) code = <LoadFailure onRetry={link.reload} />;
  else if (link.url === "" && missing) code = l10n(missing);
  return (
    <SettingsPage title={title}>
      <div className={styles.card}>
        <SettingsCard>
          <div className={styles.owner}>
            {avatar(52)}
            <div className={text.lines}>
              <h2 dir="auto" className={classNames(text.title, text.oneLine, styles.name)}>
                {name}
              </h2>
              {username && <span className={classNames(text.footnote, text.oneLine)}>@{username}</span>}
            </div>
          </div>
          <div className={classNames(styles.code, text.callout)} data-theme={link.url ? "light" : undefined}>
            {code}
          </div>
          {link.url !== "" && !link.hasFailed && (
            <p className={classNames(styles.caption, text.footnote)}>{l10n(caption)}</p>
          )}
        </SettingsCard>
      </div>
    </SettingsPage>
  );
}
