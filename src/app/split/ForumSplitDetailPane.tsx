import { useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { chatDisplayTitle } from "../../chats/model/chatDisplayTitle.ts";
import { AppIcon, type AppIconName } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import { PageContent } from "../../navigation/NavigatorView.tsx";
import { pageRef } from "../../navigation/Pages.ts";
import { TopicGroupDisplayPreference } from "../../navigation/TopicGroupDisplayPreference.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import styles from "./ForumSplitDetailPane.module.css";

type Mode = { readonly name: "chat" } | { readonly name: "channel"; readonly topicId?: number };

/** One forum, as the stream of its messages or by topics. */
export function ForumSplitDetailPane({ chat }: { chat: ChatSummary }) {
  const { preferences } = useModels().platform;
  const navigator = useNavigator();
  const [mode, setMode] = useState<Mode>({ name: "chat" });
  const show = (next: Mode) => {
    TopicGroupDisplayPreference.set(preferences, next.name);
    setMode(next);
  };
  const showTopics = (topicId?: number) => show({ name: "channel", topicId });
  const showChat = () => show({ name: "chat" });
  if (mode.name === "channel") {
    const { topicId } = mode;
    const input = { chat, topicId, showsBack: false, onShowChat: showChat };
    return <PageContent key={`${chat.chatId}:${topicId ?? 0}`} page={pageRef("topicChat", input)} />;
  }
  const openTopics = () => void navigator.push("forumTopics", { chats: [], selected: chat });
  const page = pageRef("chat", {
    chatId: chat.chatId,
    title: chatDisplayTitle(chat),
    seedMessage: chat.lastMessage,
    showsBack: false,
    headerHeight: 60,
    headerAccessory: (
      <ModeSwitch onShowChat={showChat} onOpenTopics={openTopics} onShowTopics={() => showTopics()} />
    ),
    onOpenTopicMode: showTopics,
  });
  return <PageContent page={page} />;
}

interface ModeSwitchProps {
  onShowChat: () => void;
  /** The list of topics, each of which is a conversation of its own. */
  onOpenTopics: () => void;
  onShowTopics: () => void;
}

function ModeSwitch({ onShowChat, onOpenTopics, onShowTopics }: ModeSwitchProps) {
  return (
    <div className={styles.switch}>
      <ModeButton icon="chatSolid" label="tabMessages" isSelected onTap={onShowChat} />
      <ModeButton icon="listBullets" label="eventLogSettingTopics" isSelected={false} onTap={onOpenTopics} />
      <ModeButton icon="topics" label="topicChatAllTopics" isSelected={false} onTap={onShowTopics} />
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
