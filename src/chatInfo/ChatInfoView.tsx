import { Fragment } from "react";
import { classNames } from "../base/classNames.ts";
import { AppIcon, type AppIconName } from "../components/icons/AppIcon.tsx";
import { showAdaptiveSheet } from "../components/overlay/showAdaptiveSheet.tsx";
import { PhotoAvatar } from "../components/pictures/PhotoAvatar.tsx";
import { InsetDivider } from "../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../components/settings/SettingsRow.tsx";
import type { AnyKey } from "../l10n/AppLocalizations.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import { useIsDecoy } from "../models/useIsDecoy.ts";
import { PageContent } from "../navigation/NavigatorView.tsx";
import { type Pages, pageRef } from "../navigation/Pages.ts";
import { pageView } from "../navigation/pageViews.ts";
import { useNavigator } from "../navigation/usePage.ts";
import { usePeople } from "../people/usePeople.ts";
import text from "../theme/text.module.css";
import styles from "./ChatInfoView.module.css";

interface Entry {
  readonly title: AnyKey;
  readonly icon: AppIconName;
  readonly open: () => void;
}

/** What belongs to a chat beside its messages. */
export function ChatInfoView({ chatId, title }: Pages["chatInfo"]["input"]) {
  const navigator = useNavigator();
  const isDecoy = useIsDecoy();
  const photo = usePeople(chatId, (people) => people.chat(chatId)?.photo);
  const chat = { chatId, title };
  const openMedia = (initialTab: number, titleKey: AnyKey) => () =>
    void navigator.push("sharedMedia", { ...chat, initialTab, titleKey, hideTabs: true });
  const openScheduled = () =>
    void showAdaptiveSheet(() => <PageContent page={pageRef("scheduledMessages", { chatId })} />, {
      isTall: true,
      label: AppStrings.t("composerScheduledMessages"),
    });
  const media: readonly Entry[] = [
    { title: "chatInfoAlbum", icon: "photos", open: openMedia(0, "chatInfoGroupAlbum") },
    { title: "sharedMediaVideos", icon: "video", open: openMedia(4, "chatInfoGroupVideos") },
    { title: "topicPostContentFile", icon: "file", open: openMedia(1, "topicPostContentFile") },
  ];
  const cards: readonly (readonly Entry[])[] = [
    [
      { title: "chatInfoSearchHistory", icon: "search", open: () => void navigator.push("chatSearch", chat) },
      {
        title: "chatInfoPinnedHighlights",
        icon: "pin",
        open: () => void navigator.push("pinnedMessages", chat),
      },
      { title: "composerScheduledMessages", icon: "scheduled", open: openScheduled },
    ],
    pageView("sharedMedia") ? media : [],
  ];
  return (
    <SettingsPage title="chatInfoTitle">
      <div className={styles.head}>
        <PhotoAvatar title={title} photo={photo} size={88} />
        <h2 dir="auto" className={classNames(text.title, styles.name)}>
          {title}
        </h2>
      </div>
      {!isDecoy &&
        cards
          .filter((entries) => entries.length > 0)
          .map((entries) => (
            <SettingsCard key={entries[0]!.title}>
              {entries.map(({ title: label, icon, open }, index) => (
                <Fragment key={label}>
                  {index > 0 && <InsetDivider inset={52} />}
                  <SettingsRow
                    title={label}
                    leading={<AppIcon icon={icon} size={22} color="var(--brand)" />}
                    onTap={open}
                  />
                </Fragment>
              ))}
            </SettingsCard>
          ))}
    </SettingsPage>
  );
}
