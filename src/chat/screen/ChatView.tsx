import {
  type CSSProperties,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from "react";
import { flushSync } from "react-dom";
import { useSelector } from "../../base/useSelector.ts";
import { isFocusLost } from "../../components/overlay/focus.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { useClosePage, useNavigator, usePageBack } from "../../navigation/usePage.ts";
import { useLogicalSize } from "../../theme/root/LogicalScreen.ts";
import { useTheme, useThemeController } from "../../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../../theme/wallpaper/ChatWallpaperLayer.tsx";
import { ComposerArea } from "../composer/area/ComposerArea.tsx";
import { composerAreaKind } from "../composer/area/composerAreaKind.ts";
import { JoinScreenBody } from "../composer/area/JoinScreenBody.tsx";
import { RestrictedChatOverlay } from "../composer/area/RestrictedChatOverlay.tsx";
import { UnsentText } from "../composer/area/UnsentText.tsx";
import { DropArea } from "../composer/attachments/DropArea.tsx";
import { conversationKey } from "../model/conversationKey.ts";
import { SelectionActionBar } from "../selection/SelectionActionBar.tsx";
import { SelectionHeader } from "../selection/SelectionHeader.tsx";
import { turnPages } from "../transcript/turnPages.ts";
import { ArrivalReader } from "./ArrivalReader.tsx";
import { type ChatScreen, ChatScreenContext } from "./ChatScreen.ts";
import styles from "./ChatView.module.css";
import { ChatHeader } from "./header/ChatHeader.tsx";
import { OutcomeReader } from "./OutcomeReader.tsx";
import { openChatMemory } from "./state/OpenChatMemory.ts";
import { isWriting, type OpenedChat, openChatScreen } from "./state/openChatScreen.ts";
import { TranscriptLayer } from "./TranscriptLayer.tsx";
import { useKeyboardInset } from "./useKeyboardInset.ts";
import { VoiceScope } from "./VoiceScope.tsx";

type ChatViewProps = Pages["chat"]["input"];

/** Milliseconds in which what is there has been drawn, unless that takes up the program. */
const afterDrawing = 100;

/** One conversation. */
export function ChatView(props: ChatViewProps) {
  const { td } = useAccount();
  const [successor, setSuccessor] = useState<{ of: string; chatId: number; wasWriting: boolean }>();
  const given = conversationKey(props.chatId, props.topicId);
  const elsewhere = { topicId: undefined, messageId: undefined, seedMessage: undefined };
  const shown = successor?.of === given ? { ...props, ...elsewhere, chatId: successor.chatId } : props;
  return (
    <OpenChat
      key={`${conversationKey(shown.chatId, shown.topicId)} ${shown.messageId}`}
      {...shown}
      wasWriting={shown !== props && successor!.wasWriting}
      onSuccessor={(chatId, wasWriting) => {
        setSuccessor({ of: given, chatId, wasWriting });
        openChatMemory(td).noteMoved(props, chatId);
      }}
    />
  );
}

interface OpenChatProps extends ChatViewProps {
  /** The user was writing in the conversation that led here. */
  wasWriting: boolean;
  /** The conversation ended here and goes on elsewhere. */
  onSuccessor: (chatId: number, wasWriting: boolean) => void;
}

function OpenChat(props: OpenChatProps) {
  const account = useAccount();
  const models = useModels();
  const theme = useThemeController();
  const wallpaperId = useTheme((look) => look.chatWallpaperId);
  const [opened] = useState(() => openChatScreen(props, theme.openChatsAtLatest, account, models));
  const [isStarted, setIsStarted] = useState(opened.isStarted);
  useLayoutEffect(() => {
    // TDLib looks for the messages while the screen is being built.
    void opened.start().then(() => flushSync(() => setIsStarted(true)));
    return () => opened.end();
  }, [opened]);
  return (
    isStarted && (
      <ChatWallpaperLayer wallpaperId={wallpaperId}>
        <ChatScreenView {...props} opened={opened} />
      </ChatWallpaperLayer>
    )
  );
}

function ChatScreenView({
  opened,
  wasWriting,
  onSuccessor,
  ...props
}: OpenChatProps & { opened: OpenedChat }) {
  const { onClose } = props;
  const account = useAccount();
  const navigator = useNavigator();
  const isPage = usePageBack() !== null;
  const closePage = useClosePage();
  const { model, state } = opened;
  const screen = useMemo<ChatScreen>(() => {
    // The user wants to leave, whatever is open below.
    const close = onClose ?? (isPage ? () => closePage() : () => void navigator.back());
    return { model, state, close };
  }, [model, state, onClose, isPage, closePage, navigator]);
  const frame = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (opened.wasWriting || wasWriting)
      frame.current!.querySelector<HTMLElement>("[contenteditable=true]")?.focus();
  }, [opened, wasWriting]);

  const foot = useSelector(model, composerAreaKind);
  useLayoutEffect(() => {
    // The field had the keyboard and is gone: one may only read here. Page keys scroll the messages then.
    if (isFocusLost())
      frame.current!.querySelector<HTMLElement>("section[tabindex]")?.focus({ preventScroll: true });
  }, [foot]);

  const successorId = useSelector(model, (chat) => chat.successorId);
  const lead = useEffectEvent((chatId: number) => {
    model.moveWriting(chatId);
    onSuccessor(chatId, frame.current!.contains(document.activeElement) && isWriting());
  });
  useEffect(() => {
    if (successorId !== undefined) lead(successorId);
  }, [successorId]);

  const scale = useLogicalSize(({ height }) => window.innerHeight / height);
  const inset = useKeyboardInset(state.keyboardChanged);
  const isClosed = useSelector(
    model,
    (chat) => !chat.isMember && chat.canJoin && chat.isInitialLoadDone && chat.messages.length === 0,
  );
  const isThere = useSelector(state, (screen) => screen.hasOpened) || isClosed;
  useEffect(() => {
    if (!isThere) return;
    const { td } = account;
    const timer = setTimeout(() => openChatMemory(td).noteDrawn(model.chatId, model.topicId), afterDrawing);
    return () => clearTimeout(timer);
  }, [isThere, account, model]);
  const covered = `${inset / scale}px`;
  const isSelecting = useSelector(state.selection, (selection) => selection.isActive);
  return (
    <ChatScreenContext value={screen}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the keys are those of the field within */}
      <div
        ref={frame}
        onKeyDown={turnPages}
        className={styles.screen}
        data-keeps-swipe={isSelecting || undefined}
        style={{ paddingBottom: covered, "--keyboard-inset": covered } as CSSProperties}
      >
        {isSelecting ? <SelectionHeader /> : <ChatHeader {...props} />}
        {isClosed ? (
          <>
            <JoinScreenBody vm={model} />
            <UnsentText vm={model} />
          </>
        ) : (
          <>
            <VoiceScope model={model}>
              <TranscriptLayer />
            </VoiceScope>
            <ArrivalReader />
            <OutcomeReader />
            {isSelecting && <SelectionActionBar />}
            {/* It keeps what is being written. */}
            <div className={styles.composer} hidden={isSelecting}>
              <ComposerArea vm={model} />
            </div>
          </>
        )}
        {foot === "input" && <DropArea vm={model} />}
        <RestrictedChatOverlay vm={model} onClose={screen.close} />
      </div>
    </ChatScreenContext>
  );
}
