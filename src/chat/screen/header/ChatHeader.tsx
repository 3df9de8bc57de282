/*
 * Draws the bar above a conversation: back, the topic's icon, the title with its status, and the
 * buttons that lead to the summary, the info page, the topic's menu and the list of topics. The
 * chat's model feeds all of it through selectors, while the frame given by the caller sets the
 * height, the border and what a mode change does. Whether a topic is open decides what the "more"
 * button does, and whether the chat is a forum decides if the title can be tapped.
 */
import { memo, type ReactNode, useRef } from "react";
import { classNames } from "../../../base/classNames.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { FrostedBar } from "../../../components/frosted/FrostedBar.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { ChatName } from "../../../components/labels/ChatName.tsx";
import { DesktopClickable } from "../../../components/pressable/DesktopClickable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useAccount } from "../../../models/useAccount.ts";
import type { ChatFrame } from "../../../navigation/Pages.ts";
import { useNavigator, usePageTitleId } from "../../../navigation/usePage.ts";
import page from "../../../theme/page.module.css";
import text from "../../../theme/text.module.css";
import { TopicIcon } from "../../TopicIcon.tsx";
import { useChatScreen } from "../ChatScreen.ts";
import styles from "./ChatHeader.module.css";
import { showSummaryEntryMenu } from "./showSummaryEntryMenu.ts";
import { showTopicMenu } from "./showTopicMenu.ts";
import { showTopicSelector } from "./showTopicSelector.tsx";
import { useOpenTopicMode } from "./useOpenTopicMode.ts";

/** Whose conversation it is, what is going on there, and the ways to what belongs to it. */
export const ChatHeader = memo(function ChatHeader(frame: ChatFrame) {
  const { l10n } = useL10n();
  const { model, close } = useChatScreen();
  const navigator = useNavigator();
  const account = useAccount();
  // A frame may bring its own way to show topics; without one the hook pushes a page. The title's
  // selector and the topics button both go through this function.
  const openTopicMode = useOpenTopicMode(frame.onOpenTopicMode);
  const hasTopics = useSelector(model, (chat) => chat.isForum);
  const isSecret = useSelector(model, (chat) => chat.isSecret);
  // The info page answers, once it is left, whether the chat was deleted. If it was, the screens
  // above the root have nothing to show any more, so they are popped before the frame's owner is
  // told to close. Otherwise the conversation stays as it was.
  const openInfo = async () => {
    const isDeleted = await navigator.push("chatInfo", { chatId: model.chatId, title: model.title });
    if (!isDeleted) return;
    navigator.popToRoot();
    frame.onClose?.();
  };
  const more = useRef<HTMLButtonElement>(null);
  // The menu opens only from a tap on the button that holds this ref, so the element is there by
  // then.
  const openMenu = () => showTopicMenu(more.current!, model, account, navigator, () => void openInfo());
  // Loading the topics can outlast this screen. The check lets the selector give up once the model
  // was disposed, instead of opening a sheet over another page.
  const chooseTopic = (open: (topicId?: number) => void) =>
    showTopicSelector(account.topics.of(model.chatId), () => !model.isDisposed, open);
  // The defaults stand in only for what is undefined: a frame that passes false for the back
  // button or the border keeps its false.
  const { showsBack = true, headerHeight = 48, showHeaderBorder = true, headerAccessory } = frame;
  return (
    <FrostedBar className={classNames(page.top, showHeaderBorder && styles.bordered)}>
      <header>
        <div className={styles.content} style={{ minHeight: headerHeight }}>
          {showsBack && <IconButton icon="back" label={l10n("commonBack")} onTap={close} />}
          <OwnTopicIcon />
          <Title onTap={hasTopics ? () => void chooseTopic(openTopicMode) : undefined} />
          {/* A topic's menu has it, and more room for the name. What is secret goes to no service. */}
          {model.topicId === undefined && !isSecret && (
            <IconButton
              icon="sparkle"
              label={l10n("summarySheetTitle")}
              onTap={() => void showSummaryEntryMenu(model.chatId, model.title, account.people)}
            />
          )}
          <IconButton
            ref={more}
            icon="more"
            label={l10n(model.topicId === undefined ? "chatInfoTitle" : "topicChatTopicTitle")}
            onTap={() => void (model.topicId === undefined ? openInfo() : openMenu())}
          />
          {hasTopics && (
            <IconButton
              icon="topics"
              label={l10n("topicChatAllTopics")}
              onTap={() => openTopicMode(model.topicId)}
            />
          )}
        </div>
        {headerAccessory && <div className={styles.accessory}>{headerAccessory}</div>}
      </header>
    </FrostedBar>
  );
});

/**
 * With a selector of its own, a change of the topic redraws this icon and not the whole header.
 * Without a topic nothing is drawn.
 */
function OwnTopicIcon() {
  const topic = useSelector(useChatScreen().model, (chat) => chat.topic);
  return topic && <TopicIcon topic={topic} size={24} />;
}

function Title({ onTap }: { onTap?: () => void }) {
  const { model } = useChatScreen();
  const title = useSelector(model, (chat) => chat.headerTitle);
  const status = useSelector(model, (chat) => chat.subtitle);
  // Below, false becomes undefined so that React leaves the attribute out; it would write
  // data-active="false", which a bare [data-active] selector matches as well.
  const isActive = useSelector(model, (chat) => chat.hasActiveChatAction);
  // People begin and end typing all the time: the name doesn't move up and down with them.
  const hasRoom = useRef(false);
  // This only ever turns true. A status that goes from "" to some text and back to "" first has no
  // line, then a filled one, then an empty one that stays until the title is unmounted.
  hasRoom.current ||= status !== "";
  // Built before the two returns, since usePageTitleId is a hook and has to run on every render,
  // whether the title can be tapped or not.
  const lines: ReactNode = (
    <>
      <h1 id={usePageTitleId()} className={styles.name}>
        <ChatName chatId={model.chatId} name={title} />
        {onTap && <AppIcon icon="chevronDown" size={12} />}
      </h1>
      {hasRoom.current && (
        <span className={`${text.caption} ${styles.status}`} data-active={isActive || undefined}>
          {status}
        </span>
      )}
    </>
  );
  // Outside a forum there is nothing to choose, so the title is no button.
  if (!onTap) return <div className={styles.title}>{lines}</div>;
  return (
    <DesktopClickable className={styles.title} cornerRadius={8} onTap={onTap}>
      {lines}
    </DesktopClickable>
  );
}
