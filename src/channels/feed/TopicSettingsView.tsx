import { useEffect, useState } from "react";
import { useIsShown } from "../../base/useIsShown.ts";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { ChatInfoViewModel } from "../../chatInfo/model/ChatInfoViewModel.ts";
import { copyText } from "../../components/copyText.ts";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { useDialogAction } from "../../components/overlay/useDialogAction.ts";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { SettingsSwitchRow } from "../../components/settings/SettingsSwitchRow.tsx";
import { formatNumber } from "../../l10n/formats.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { useClosePage, useNavigator } from "../../navigation/usePage.ts";

type TopicSettingsProps = Pages["topicChatSettings"]["input"];

/** What the user can set of a forum as a whole; true once they left it. */
export function TopicSettingsView(props: TopicSettingsProps) {
  return (
    <SettingsPage title="topicChatChannelSettings">
      <Settings {...props} />
    </SettingsPage>
  );
}

function Settings({ chatId, title }: TopicSettingsProps) {
  const account = useAccount();
  const { switches } = account.chats;
  const [model] = useState(() => new ChatInfoViewModel(chatId, title, account));
  useEffect(() => {
    model.connect();
    return () => model.dispose();
  }, [model]);
  const { isMuted, isPinned, hasFailed } = useSelector(
    model,
    (chat) => ({ isMuted: chat.isMuted, isPinned: chat.isPinned, hasFailed: chat.hasFailed }),
    shallowEqual,
  );
  const failed = (what: TextKey) => (error: unknown) => showFailure(error, what);
  return (
    <>
      {hasFailed && <LoadFailure error={model.error} onRetry={() => void model.load()} />}
      <MemberCard model={model} />
      <SettingsCard>
        <SettingsSwitchRow
          title="topicChatMuteMessagesToggle"
          value={isMuted}
          onChange={(value) => void switches.setMuted(chatId, value).catch(failed("topicChatMuteFailed"))}
        />
        <InsetDivider />
        <SettingsSwitchRow
          title="topicChatPinToggle"
          value={isPinned}
          onChange={(value) =>
            void switches.setPinned(chatId, value).catch(failed("topicChatSetPinnedFailed"))
          }
        />
      </SettingsCard>
      <LeavingCard model={model} />
    </>
  );
}

function MemberCard({ model }: { model: ChatInfoViewModel }) {
  const { t } = useL10n();
  const navigator = useNavigator();
  const { chatId } = model;
  const chat = useSelector(
    model,
    () => ({
      title: model.title,
      count: model.memberCount,
      canSee: model.canSeeMembers,
      canInvite: model.ownRights.canInviteUsers,
      username: model.username,
      number: model.group?.id,
    }),
    shallowEqual,
  );
  const copyNumber = () => copyText(String(chat.number), "topicPostContentCopied");
  return (
    <SettingsCard>
      <SettingsRow
        title="topicChatChannelMembers"
        value={chat.count > 0 ? formatNumber(chat.count) : undefined}
        chevron={chat.canSee}
        disabled={!chat.canSee}
        onTap={() => void navigator.push("chatMembers", { chatId })}
      />
      {(chat.canInvite || chat.username) && (
        <>
          <InsetDivider />
          <SettingsRow
            title="topicChatInvite"
            onTap={() =>
              chat.canInvite
                ? void navigator.push("addMembers", { chatId })
                : void navigator.push("qrCode", { name: chat.title, chatId })
            }
          />
        </>
      )}
      {chat.number !== undefined && (
        <>
          <InsetDivider />
          <SettingsRow
            title={t("topicChatChannelNumber", { value1: String(chat.number) })}
            chevron={false}
            onTap={() => void copyNumber()}
          />
        </>
      )}
    </SettingsCard>
  );
}

function LeavingCard({ model }: { model: ChatInfoViewModel }) {
  const { partings } = useAccount().chats;
  const close = useClosePage();
  const isShown = useIsShown();
  const summary = useSelector(model, (chat) => chat.summary);
  const isMember = useSelector(model, (chat) => chat.ownRights.isMember);
  const { isBusy, run } = useDialogAction<void>(
    async () => {
      if (!summary) return false;
      const question = await partings.leavingQuestion(summary);
      const isSure =
        isShown.current &&
        (await confirmDialog({ ...question, confirmText: "topicChatLeave", destructive: true }));
      if (!isSure || !isShown.current) return false;
      try {
        await partings.leave(model.chatId);
        return true;
      } catch (error) {
        showFailure(error, "topicChatLeaveChannelFailed");
        return false;
      }
    },
    () => close(true),
  );
  if (!summary || !isMember) return null;
  return (
    <SettingsCard>
      <SettingsRow
        title="topicChatLeaveChannel"
        chevron={false}
        isDestructive
        disabled={isBusy}
        onTap={() => run()}
      />
    </SettingsCard>
  );
}
