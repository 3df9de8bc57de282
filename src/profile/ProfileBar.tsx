import { useRef, useState } from "react";
import { useSelector } from "../base/useSelector.ts";
import { Button } from "../components/controls/Button.tsx";
import { FrostedBar } from "../components/frosted/FrostedBar.tsx";
import { showPopupMenu } from "../components/overlay/popup/showPopupMenu.tsx";
import { showFailure } from "../components/overlay/showFailure.ts";
import { useL10n } from "../l10n/useL10n.ts";
import { useAccount } from "../models/useAccount.ts";
import { useModels } from "../models/useModels.ts";
import { newContact, showNotAdded } from "./newContact.ts";
import styles from "./ProfileBar.module.css";
import type { Profile } from "./useProfile.ts";

interface ProfileBarProps {
  profile: Profile;
  onOpenChat: (title: string) => void;
}

/** What people come to a profile for. */
export function ProfileBar({ profile, onOpenChat }: ProfileBarProps) {
  const { l10n } = useL10n();
  const { isMe, isSomebody, name } = profile;
  return (
    <FrostedBar className={styles.bar}>
      <div className={styles.buttons}>
        {isSomebody && <SecondButton profile={profile} />}
        <Button kind="primary" onTap={() => onOpenChat(isMe ? l10n("savedMessagesTitle") : name)}>
          {l10n("profileDetailSendMessage")}
        </Button>
      </div>
    </FrostedBar>
  );
}

/** The next thing to do with somebody, if there is one. */
function SecondButton({ profile }: { profile: Profile }) {
  const { person, info, userId } = profile;
  if (info?.block_list?.["@type"] === "blockListMain") return <UnblockButton userId={userId} />;
  if (!person?.isContact) return <AddButton profile={profile} />;
  const canBeCalled = info ? info.can_be_called && !info.has_private_calls : true;
  return canBeCalled && <CallButton profile={profile} />;
}

function AddButton({ profile: { userId, person, name } }: { profile: Profile }) {
  const { l10n } = useL10n();
  const choice = newContact(useAccount().td, userId);
  const isBusy = useSelector(choice, ({ value }) => value.contact !== undefined);
  const add = () => {
    const contact = {
      "@type": "importedContact",
      phone_number: person?.phone,
      first_name: person?.user.first_name.trim() || name.trim() || String(userId),
      last_name: person?.user.last_name.trim(),
    } as const;
    void choice.choose({ contact }).catch(showNotAdded);
  };
  return (
    <Button className={styles.second} busy={isBusy} onTap={add}>
      {l10n("profileDetailAddFriend")}
    </Button>
  );
}

/** Takes no second tap before Telegram has answered the first. */
function UnblockButton({ userId }: { userId: number }) {
  const { l10n } = useL10n();
  const { blocked } = useAccount();
  const [isBusy, setBusy] = useState(false);
  const unblock = async () => {
    setBusy(true);
    await blocked.choose({ "@type": "messageSenderUser", user_id: userId }, false).catch(showFailure);
    setBusy(false);
  };
  return (
    <Button className={styles.second} busy={isBusy} onTap={() => void unblock()}>
      {l10n("privacyUnblock")}
    </Button>
  );
}

function CallButton({ profile: { userId, info } }: { profile: Profile }) {
  const { l10n } = useL10n();
  const { calls } = useModels();
  const button = useRef<HTMLButtonElement>(null);
  const call = async () => {
    const voice = { value: { isVideo: false }, label: "composerVoiceCall", icon: "phone" } as const;
    const video = { value: { isVideo: true }, label: "composerVideoCall", icon: "video" } as const;
    const kinds = info && !info.supports_video_calls ? [voice] : [voice, video];
    const chosen = await showPopupMenu<{ isVideo: boolean }>(button.current!, kinds);
    if (chosen) void calls.startCall(userId, chosen);
  };
  return (
    <Button ref={button} className={styles.second} aria-haspopup="menu" onTap={() => void call()}>
      {l10n("profileDetailAudioVideoCall")}
    </Button>
  );
}
