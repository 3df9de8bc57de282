import { useState } from "react";
import { useSelector } from "../base/useSelector.ts";
import { showActionSheet } from "../components/overlay/showActionSheet.tsx";
import { showFailure } from "../components/overlay/showFailure.ts";
import { showToast } from "../components/overlay/showToast.ts";
import { InsetDivider } from "../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../components/settings/SettingsCard.tsx";
import { SettingsRow } from "../components/settings/SettingsRow.tsx";
import { SettingsSwitchRow } from "../components/settings/SettingsSwitchRow.tsx";
import { pinErrorNotice } from "../l10n/pinErrorNotice.ts";
import { useL10n } from "../l10n/useL10n.ts";
import { useAccount } from "../models/useAccount.ts";
import { TDParse } from "../records/TDParse.ts";
import type { ChatInfoViewModel } from "./model/ChatInfoViewModel.ts";

const day = 86_400;
const times = [
  { value: 0, label: "chatInfoAutoDeleteOff" },
  { value: day, label: "chatInfoAutoDeleteOneDay" },
  { value: 7 * day, label: "chatInfoAutoDeleteSevenDays" },
  { value: 30 * day, label: "chatInfoAutoDeleteOneMonth" },
] as const;

/** How the user has the chat: each change holds at once, and is taken back with the reason when Telegram refuses. */
export function SwitchesCard({ model }: { model: ChatInfoViewModel }) {
  const { switches } = useAccount().chats;
  const { chatId } = model;
  const isPinned = useSelector(model, (chat) => chat.isPinned);
  const isMuted = useSelector(model, (chat) => chat.isMuted);
  const isSavedMessages = useSelector(model, (chat) => chat.summary?.isSavedMessages);
  const isArchived = useSelector(model, (chat) => chat.isArchived);
  // A switch doesn't vanish under the finger that used it.
  const [wasArchiveUsed, setArchiveUsed] = useState(false);

  const pin = (value: boolean) =>
    void switches.setPinned(chatId, value).catch((error) => showToast(pinErrorNotice(error)));
  const mute = (value: boolean) => void switches.setMuted(chatId, value).catch(showFailure);
  const archive = (value: boolean) => {
    setArchiveUsed(true);
    void switches.setArchived(chatId, value).catch(showFailure);
  };
  return (
    <SettingsCard>
      <SettingsSwitchRow title="chatInfoPinChat" value={isPinned} onChange={pin} />
      <InsetDivider />
      <SettingsSwitchRow
        title="topicChatMuteMessagesToggle"
        value={isMuted}
        onChange={mute}
        // Telegram always refuses it there.
        disabled={isSavedMessages}
      />
      <InsetDivider />
      {(isMuted || isArchived || wasArchiveUsed) && (
        <>
          <SettingsSwitchRow title="chatInfoMoveToGroupAssistant" value={isArchived} onChange={archive} />
          <InsetDivider />
        </>
      )}
      <AutoDeleteRow model={model} />
    </SettingsCard>
  );
}

function AutoDeleteRow({ model }: { model: ChatInfoViewModel }) {
  // Durations are texts of the language.
  useL10n();
  const present = useSelector(model, (chat) => chat.messageAutoDeleteTime);
  const canSet = useSelector(model, (chat) => chat.canSetAutoDelete);
  const choose = async () => {
    const options = times.map((time) => ({ ...time, isSelected: time.value === present }));
    const seconds = await showActionSheet<number>(options, "chatInfoAutoDeleteMessages");
    if (seconds !== undefined) model.setAutoDeleteTime(seconds);
  };
  return (
    <SettingsRow
      title="chatInfoAutoDeleteMessages"
      value={TDParse.formatDuration(present)}
      chevron={canSet}
      onTap={canSet ? () => void choose() : undefined}
      disabled={!canSet}
    />
  );
}
