import { useEffect, useRef } from "react";
import { classNames } from "../../base/classNames.ts";
import { useIsShown } from "../../base/useIsShown.ts";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { MediaStrip } from "../../chat/composer/longPosts/MediaStrip.tsx";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { HeaderAction } from "../../components/HeaderAction.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { ChatAvatar } from "../../components/pictures/ChatAvatar.tsx";
import { chooseSetting } from "../../components/settings/chooseSetting.tsx";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { SettingsSwitchRow } from "../../components/settings/SettingsSwitchRow.tsx";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { useClosePage, usePageModel, usePageState } from "../../navigation/usePage.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import text from "../../theme/text.module.css";
import { useChannels } from "../useChannels.ts";
import styles from "./NewPostView.module.css";

/** Publishes a post in one of the user's channels. */
export function NewPostView({ channelIds }: Pages["newPost"]["input"]) {
  const account = useAccount();
  const { newPost } = account;
  const close = useClosePage();
  const isShown = useIsShown();
  usePageModel("choices", () => ({ dispose: () => newPost.forgetEmpty() }));
  const { channels, isComplete } = useChannels(channelIds);
  const own = channels.filter(({ canPublish }) => canPublish);
  const chosen = useSelector(newPost, (post) => post.channelId);
  const { isBusy, isEmpty } = useSelector(
    newPost,
    (post) => ({ isBusy: post.isBusy, isEmpty: post.isEmpty }),
    shallowEqual,
  );
  // They stand in the order of their news; the post stays with the one that it began for.
  const [begunFor, setBegunFor] = usePageState<number | undefined>("channel", undefined);
  const wanted = own.find(({ chatId }) => chatId === (chosen ?? begunFor));
  // Where the chosen one isn't among them, others would read the post.
  const channel = wanted ?? (chosen === undefined ? own[0] : undefined);
  const channelId = channel?.chatId;
  useEffect(() => {
    if (begunFor === undefined && channelId !== undefined) setBegunFor(channelId);
    // Whoever is called away finds it addressed as it was.
    if (chosen === undefined && !isEmpty && channelId !== undefined) newPost.change({ channelId });
  }, [channelId, begunFor, chosen, isEmpty, newPost]);
  const publish = async () => {
    if (!channel) return;
    const leave = () => isShown.current && close();
    try {
      if (await newPost.publish(channel.chatId, account, leave))
        showToast(AppStrings.t("momentsPostedTo", { value1: channel.title }), account.td);
    } catch (error) {
      showFailure(error, "momentsPostFailed");
    }
  };
  return (
    <SettingsPage
      title="momentsCreatePostTitle"
      trailing={
        own.length > 0 && (
          <HeaderAction
            label="momentsPostAction"
            isBusy={isBusy}
            disabled={isEmpty || !channel}
            onTap={() => void publish()}
          />
        )
      }
    >
      {own.length > 0 ? (
        <PostForm channel={channel} channels={own} />
      ) : (
        <div className={styles.state}>
          {isComplete ? <EmptyState icon="moments" title="momentsNoPostableChannels" /> : <ProgressRing />}
        </div>
      )}
    </SettingsPage>
  );
}

interface PostFormProps {
  /** Undefined while it has to be chosen anew. */
  channel: ChatSummary | undefined;
  channels: readonly ChatSummary[];
}

function PostForm({ channel, channels }: PostFormProps) {
  const { l10n } = useL10n();
  const { newPost } = useAccount();
  const written = useSelector(newPost, (post) => post.text);
  const notifies = useSelector(newPost, (post) => post.notifiesSubscribers);
  const isBusy = useSelector(newPost, (post) => post.isBusy);
  const field = useRef<HTMLTextAreaElement>(null);
  useEffect(() => field.current?.focus({ preventScroll: true }), []);
  const canChoose = channels.length > 1 || !channel;
  const chooseChannel = async () => {
    const options = channels.map((chat) => ({
      id: chat.chatId,
      label: chat.title,
      leading: <ChatAvatar chat={chat} size={32} />,
    }));
    const channelId = await chooseSetting("momentsSelectChannel", options, channel?.chatId);
    if (channelId !== undefined) newPost.change({ channelId });
  };
  return (
    <>
      <SettingsCard>
        <div inert={isBusy}>
          <textarea
            autoComplete="off"
            dir="auto"
            ref={field}
            className={classNames(styles.text, text.bodyLarge)}
            rows={6}
            value={written}
            placeholder={l10n("momentsShareSomethingPlaceholder")}
            aria-label={l10n("momentsShareSomethingPlaceholder")}
            onChange={(event) => newPost.change({ text: event.target.value })}
          />
          <div className={styles.photos}>
            <MediaStrip media={newPost.photos} />
          </div>
        </div>
      </SettingsCard>
      <SettingsCard>
        <SettingsRow
          title="momentsPublishTo"
          value={channel?.title ?? l10n("momentsSelectChannel")}
          disabled={isBusy}
          chevron={canChoose}
          onTap={canChoose ? () => void chooseChannel() : undefined}
        />
        <InsetDivider inset={16} />
        <SettingsSwitchRow
          title="momentsNotifySubscribers"
          value={notifies}
          disabled={isBusy}
          onChange={(notifies) => newPost.change({ isSilent: !notifies })}
        />
      </SettingsCard>
    </>
  );
}
