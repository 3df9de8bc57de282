import type { ReactNode } from "react";
import { classNames } from "../base/classNames.ts";
import { useLoaded } from "../base/useLoaded.ts";
import { shallowEqual, useSelector } from "../base/useSelector.ts";
import { Choices } from "../components/controls/Choices.tsx";
import { TextField } from "../components/controls/TextField.tsx";
import { copyText } from "../components/copyText.ts";
import { HeaderAction } from "../components/HeaderAction.tsx";
import { AppIcon } from "../components/icons/AppIcon.tsx";
import { newMembers } from "../components/overlay/newMembers.ts";
import { showFailure } from "../components/overlay/showFailure.ts";
import { showToast } from "../components/overlay/showToast.ts";
import { Pressable } from "../components/pressable/Pressable.tsx";
import { InsetDivider } from "../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../components/settings/SettingsPage.tsx";
import { dotted } from "../l10n/dotted.ts";
import type { TextKey } from "../l10n/texts/defineTexts.ts";
import { useL10n } from "../l10n/useL10n.ts";
import { useAccount } from "../models/useAccount.ts";
import { useLeaving } from "../navigation/useLeaving.ts";
import { useLatestNavigator, usePageModel } from "../navigation/usePage.ts";
import { unfinishedMembers } from "../people/unfinishedMembers.ts";
import { unfinishedText } from "../tdlib/choices/unfinishedText.ts";
import { telegramLink } from "../tdlib/telegramLink.ts";
import text from "../theme/text.module.css";
import { ChannelAddress } from "./ChannelAddress.ts";
import styles from "./creation.module.css";
import type { CreatedChat } from "./NewChat.ts";
import { openNewChat } from "./openNewChat.ts";

/** A new channel: who finds it, and then its first subscribers. Going back leads into the channel. */
export function ChannelAddressView({ channel }: { channel: CreatedChat }) {
  const { l10n } = useL10n();
  const account = useAccount();
  const navigator = useLatestNavigator();
  const address = usePageModel("address", () => new ChannelAddress(account, channel.chatId));
  const { isPublic, isSaving } = useSelector(
    address,
    ({ isPublic, isSaving }) => ({ isPublic, isSaving }),
    shallowEqual,
  );
  // Who is led elsewhere finds it where they would look for it next: among the channel's settings.
  const kept = unfinishedText(
    account.td,
    `username/${channel.chatId}/${account.people.group(channel.chatId)?.id}`,
  );
  const open = () => openNewChat(navigator(), channel);
  useLeaving({
    isBusy: false,
    isWritten: () => !address.isSaving && address.isWritten,
    onLeave: () => {
      if (!address.isSaving) kept.keep(undefined);
      open();
    },
  });

  const members = unfinishedMembers(account.td, channel.chatId);
  const invite = async (userIds: readonly number[]) => {
    const adding = newMembers(account, channel.chatId);
    adding.choose(Object.fromEntries(userIds.map((id) => [id, true]))).catch(showFailure);
    members.keep(undefined);
    open();
  };
  const finish = async () => {
    if (!address.canSave) {
      showToast(address.state?.text ?? "createChannelUsernameUnavailable");
      return;
    }
    try {
      await address.save();
    } catch (error) {
      showFailure(error);
      return;
    }
    kept.keep(undefined);
    if (address.isDisposed) return;
    void navigator().push("contactPicker", {
      title: "createChannelInviteSubscribers",
      doneLabel: "addMembersDone",
      kept: members,
      onSubmit: invite,
      onSkip: () => {
        members.keep(undefined);
        open();
      },
    });
  };
  return (
    <SettingsPage
      title="createChannelSettings"
      trailing={<HeaderAction label="addMembersDone" isBusy={isSaving} onTap={() => void finish()} />}
    >
      <SettingsCard>
        <Choices role="radiogroup" aria-label={l10n("createChannelSettings")}>
          <Choice
            label="createChannelPublic"
            isChosen={isPublic}
            disabled={isSaving}
            onTap={() => address.choose(true)}
          />
          <InsetDivider inset={50} />
          <Choice
            label="createChannelPrivate"
            isChosen={!isPublic}
            disabled={isSaving}
            onTap={() => address.choose(false)}
          />
        </Choices>
      </SettingsCard>
      <Hint text={isPublic ? "createChannelPublicHint" : "createChannelPrivateHint"} />
      {isPublic ? (
        <UsernameSection
          address={address}
          onWrite={(name) => kept.keep(name)}
          onSubmit={() => void finish()}
        />
      ) : (
        <InviteLinkSection address={address} />
      )}
    </SettingsPage>
  );
}

interface ChoiceProps {
  label: TextKey;
  isChosen: boolean;
  disabled: boolean;
  onTap: () => void;
}

function Choice({ label, isChosen, disabled, onTap }: ChoiceProps) {
  const { l10n } = useL10n();
  return (
    <Pressable
      role="radio"
      aria-checked={isChosen}
      className={classNames(styles.choice, text.body)}
      disabled={disabled}
      // The form that had the keyboard is gone.
      autoFocus={isChosen}
      onTap={onTap}
    >
      <AppIcon
        icon={isChosen ? "selectedCircle" : "emptyCircle"}
        size={22}
        color={isChosen ? "var(--brand)" : "var(--color-tertiary-label)"}
      />
      {l10n(label)}
    </Pressable>
  );
}

function Hint({ text: key }: { text: TextKey }) {
  const { l10n } = useL10n();
  return <p className={classNames(styles.note, text.footnote)}>{l10n(key)}</p>;
}

function Section({ label, children }: { label: TextKey; children: ReactNode }) {
  const { l10n } = useL10n();
  return (
    <section>
      <h2 className={classNames(styles.caption, text.footnote)}>{l10n(label)}</h2>
      <SettingsCard>{children}</SettingsCard>
    </section>
  );
}

interface UsernameSectionProps {
  address: ChannelAddress;
  onWrite: (username: string) => void;
  onSubmit: () => void;
}

function UsernameSection({ address, onWrite, onSubmit }: UsernameSectionProps) {
  const { l10n } = useL10n();
  const { username, state, isSaving } = useSelector(
    address,
    ({ username, state, isSaving }) => ({ username, state, isSaving }),
    shallowEqual,
  );
  return (
    <Section label="createChannelUsername">
      <div className={styles.username}>
        <span className={text.body}>{telegramLink("").replace("https://", "")}</span>
        <TextField
          value={username}
          placeholder="createChannelUsernameHint"
          autoCapitalize="off"
          autoCorrect="off"
          spellCheck={false}
          readOnly={isSaving}
          onChange={(value) => {
            address.setUsername(value);
            onWrite(value);
          }}
          onSubmit={onSubmit}
        />
      </div>
      {state && (
        <p className={classNames(styles.state, text.footnote)} data-kind={state.kind} role="status">
          {l10n(state.text)}
        </p>
      )}
    </Section>
  );
}

function InviteLinkSection({ address }: { address: ChannelAddress }) {
  const { l10n } = useL10n();
  const { value: link, isLoading, hasFailed, reload } = useLoaded(() => address.loadInviteLink());
  return (
    <Section label="createChannelInviteLink">
      <Pressable
        className={classNames(styles.link, text.body)}
        disabled={isLoading}
        onTap={() => void (link ? copyText(link, "createChannelCopied") : reload())}
      >
        {link ?? (hasFailed && !isLoading ? dotted(l10n("loadFailed"), l10n("commonTryAgain")) : "…")}
      </Pressable>
    </Section>
  );
}
