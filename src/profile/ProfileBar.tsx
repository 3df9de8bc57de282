import { useRef, useState } from "react";
import { Button } from "../components/controls/Button.tsx";
import { FrostedBar } from "../components/frosted/FrostedBar.tsx";
import { showPopupMenu } from "../components/overlay/popup/showPopupMenu.tsx";
import { showFailure } from "../components/overlay/showFailure.ts";
import { showToast } from "../components/overlay/showToast.ts";
import type { TextKey } from "../l10n/texts/defineTexts.ts";
import { useL10n } from "../l10n/useL10n.ts";
import { useAccount } from "../models/useAccount.ts";
import { useModels } from "../models/useModels.ts";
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
  const { td } = useAccount();
  const add = async () => {
    await td.query({
      "@type": "addContact",
      user_id: userId,
      contact: {
        "@type": "importedContact",
        phone_number: person?.phone,
        first_name: person?.user.first_name.trim() || name.trim() || String(userId),
        last_name: person?.user.last_name.trim(),
      },
      share_phone_number: false,
    });
    showToast("profileDetailAddFriendDone");
  };
  return <RequestButton label="profileDetailAddFriend" failure="profileDetailAddFriendFailed" run={add} />;
}

function UnblockButton({ userId }: { userId: number }) {
  const { td } = useAccount();
  const sender_id = { "@type": "messageSenderUser", user_id: userId } as const;
  const unblock = () => td.query({ "@type": "setMessageSenderBlockList", sender_id });
  return <RequestButton label="privacyUnblock" failure="topicPostContentActionFailed" run={unblock} />;
}

interface RequestButtonProps {
  label: TextKey;
  /** Said when Telegram refuses. */
  failure: TextKey;
  run: () => Promise<unknown>;
}

/** Takes no second tap before Telegram has answered the first. */
function RequestButton({ label, failure, run }: RequestButtonProps) {
  const { l10n } = useL10n();
  const [isBusy, setBusy] = useState(false);
  const ask = async () => {
    setBusy(true);
    await run().catch((error) => showFailure(error, failure));
    setBusy(false);
  };
  return (
    <Button className={styles.second} busy={isBusy} onTap={() => void ask()}>
      {l10n(label)}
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
