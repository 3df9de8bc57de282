import { useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { chatDisplayTitle } from "../../chats/model/chatDisplayTitle.ts";
import { AppIcon, type AppIconName } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import { PageContent } from "../../navigation/NavigatorView.tsx";
import { pageRef } from "../../navigation/Pages.ts";
import { pageView } from "../../navigation/pageViews.ts";
import { remember } from "../../platform/remember.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import styles from "./ForumSplitDetailPane.module.css";

type Mode = { readonly name: "chat" } | { readonly name: "channel"; readonly topicId?: number };

/** One forum, as the stream of its messages or by topics. */
export function ForumSplitDetailPane({ chat }: { chat: ChatSummary }) {
  const { preferences } = useModels().platform;
  const [mode, setMode] = useState<Mode>({ name: "chat" });
  const show = (next: Mode) => {
    remember(preferences, "topicGroup.displayMode", next.name);
    setMode(next);
  };
  const showTopics = (topicId?: number) => show({ name: "channel", topicId });
  const showChat = () => show({ name: "chat" });
  if (mode.name === "channel") {
    const { topicId } = mode;
    const input = { chat, topicId, showsBack: false, onShowChat: showChat };
    return (
      <div className={styles.topics}>
        {/* The topics' page has a way back to the messages itself, once there is one. */}
        {!pageView("topicChat") && (
          <ModeSwitch isChat={false} onShowChat={showChat} onShowTopics={() => showTopics()} />
        )}
        <div className={styles.page}>
          <PageContent key={`${chat.chatId}:${topicId ?? 0}`} page={pageRef("topicChat", input)} />
        </div>
      </div>
    );
  }
  const page = pageRef("chat", {
    chatId: chat.chatId,
    title: chatDisplayTitle(chat),
    seedMessage: chat.lastMessage,
    showsBack: false,
    headerHeight: 60,
    headerAccessory: <ModeSwitch isChat onShowChat={showChat} onShowTopics={() => showTopics()} />,
    onOpenTopicMode: showTopics,
  });
  return <PageContent page={page} />;
}

interface ModeSwitchProps {
  isChat: boolean;
  onShowChat: () => void;
  onShowTopics: () => void;
}

function ModeSwitch({ isChat, onShowChat, onShowTopics }: ModeSwitchProps) {
  return (
    <div className={styles.switch}>
      <ModeButton icon="chatSolid" label="tabMessages" isSelected={isChat} onTap={onShowChat} />
      <ModeButton icon="topics" label="topicChatAllTopics" isSelected={!isChat} onTap={onShowTopics} />
    </div>
  );
}

interface ModeButtonProps {
  icon: AppIconName;
  label: string;
  isSelected: boolean;
  onTap: () => void;
}

function ModeButton({ icon, label, isSelected, onTap }: ModeButtonProps) {
  const { l10n } = useL10n();
  return (
    <Pressable
      className={classNames(styles.mode, isSelected && styles.selected)}
      aria-pressed={isSelected}
      onTap={onTap}
    >
      <AppIcon icon={icon} size={17} />
      {l10n(label)}
    </Pressable>
  );
}
