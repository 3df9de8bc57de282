import { useEffect, useMemo, useState } from "react";
import { classNames } from "../../../base/classNames.ts";
import { reportError } from "../../../base/reportError.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { useTypingAnywhere } from "../../../components/controls/useTypingAnywhere.ts";
import { FrostedSurface } from "../../../components/frosted/FrostedSurface.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useModels } from "../../../models/useModels.ts";
import { appNavigator } from "../../../navigation/Navigator.ts";
import { useLogicalSize } from "../../../theme/root/LogicalScreen.ts";
import { usesTabletSplit } from "../../../theme/root/usesTabletSplit.ts";
import { useTheme } from "../../../theme/useTheme.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import { SlowModeWait } from "../../slowMode/SlowModeWait.tsx";
import { useSlowModeWait } from "../../slowMode/useSlowModeWait.ts";
import { BotMenuButton } from "../bot/BotMenuButton.tsx";
import { ReplyKeyboard } from "../bot/ReplyKeyboard.tsx";
import { ComposerField } from "../field/ComposerField.tsx";
import { showRichTextComposer } from "../longPosts/showRichTextComposer.tsx";
import { PanelActions } from "../panels/PanelActions.ts";
import { WaitingForms } from "../panels/WaitingForms.tsx";
import { useAllowed } from "../useAllowed.ts";
import { KeptVoicesView } from "../voice/KeptVoicesView.tsx";
import { BottomPanel } from "./BottomPanel.tsx";
import styles from "./ChatInputBar.module.css";
import { ChatInputBarState } from "./ChatInputBarState.ts";
import { ComposerBanner } from "./ComposerBanner.tsx";
import { IconStrip } from "./IconStrip.tsx";
import { SenderChooser } from "./SenderChooser.tsx";
import { useChosenAgain } from "./useChosenAgain.ts";

/** Where the user writes. It borrows the model of the conversation, which stays the caller's. */
export function ChatInputBar({ vm }: { vm: ChatViewModel }) {
  const { calls } = useModels();
  const [state] = useState(() => new ChatInputBarState(vm));
  useEffect(() => state.connect(), [state]);
  const actions = useMemo(() => {
    const writeRichText = () => showRichTextComposer(state).catch(reportError);
    // Over all panes: what is being written there stays when the window goes over to another layout.
    return new PanelActions(vm, appNavigator, state.attachments, writeRichText, calls);
  }, [vm, state, calls]);
  const isBesideList = useLogicalSize(usesTabletSplit);
  useEffect(() => {
    // Who chose a chat there means to write, unless they write or walk by keyboard somewhere else.
    // The transcript, which takes the keys while it opens, can't be walked to.
    const isElsewhere = document.activeElement?.matches(':focus-visible:not([tabindex="-1"])');
    if (isBesideList && !isElsewhere) state.focusWithoutKeyboard();
  }, [state]);
  useChosenAgain(
    (pane) => pane.contains(state.editor?.view.dom ?? null),
    () => state.focusWithoutKeyboard(),
  );
  useTypingAnywhere(() => state.editor?.view.contentDOM);
  const hasKeyboard = useSelector(vm, (model) => model.activeReplyKeyboard !== undefined);
  const hasPanel = useSelector(state.panels, ({ open }) => open !== "none");
  return (
    <FrostedSurface
      blur="thick"
      cornerRadius={hasPanel || hasKeyboard ? 28 : 30}
      border
      shadow
      className={styles.bar}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: keeps the keyboard in the field */}
      <div
        onMouseDown={(event) => {
          if (!state.editor?.view.dom.contains(event.target as Node)) event.preventDefault();
        }}
        onKeyDown={(event) => {
          // Back leaves the chat, which keeps what is being answered or edited.
          const isMeant = event.key === "Escape" && !hasPanel;
          if (isMeant && state.endBanner()) event.preventDefault();
        }}
      >
        <KeptVoicesView vm={vm} />
        <ResumedForms vm={vm} actions={actions} />
        <ComposerBanner state={state} />
        <Excess state={state} />
        <div className={styles.row}>
          <BotMenuButton vm={vm} className={styles.round} />
          {/* biome-ignore lint/a11y/noStaticElementInteractions: enlarges the field's own target */}
          {/* biome-ignore lint/a11y/useKeyWithClickEvents: enlarges the field's own target */}
          <div
            className={styles.field}
            onClick={() => {
              state.panels.close();
              state.editor?.focus();
            }}
          >
            <SenderChooser identities={vm.identities} className={styles.sender} />
            <Field state={state} />
          </div>
          <SendButtons state={state} />
        </div>
        <IconStrip state={state} />
        <ReplyKeyboard vm={vm} />
        <BottomPanel state={state} actions={actions} />
      </div>
    </FrostedSurface>
  );
}

/** What waited for its user when the chat was opened comes first. */
function ResumedForms({ vm, actions }: { vm: ChatViewModel; actions: PanelActions }) {
  const [isResumed, setIsResumed] = useState(false);
  useEffect(() => {
    void actions
      .resume()
      .catch(reportError)
      .then(() => setIsResumed(true));
  }, [actions]);
  return isResumed && <WaitingForms vm={vm} actions={actions} />;
}

function useCanWrite(vm: ChatViewModel): boolean {
  const isEditing = useSelector(vm, (model) => model.editing !== undefined);
  return useAllowed(vm)("text") || isEditing;
}

function Field({ state }: { state: ChatInputBarState }) {
  const { l10n } = useL10n();
  const hint = useSelector(state.vm, (model) => model.inputPlaceholder);
  const sendsWithEnter = useTheme((theme) => theme.enterToSend);
  if (!useCanWrite(state.vm)) return <span className={styles.silent}>{l10n("composerNoTexts")}</span>;
  return (
    <ComposerField
      controller={state.controller}
      hint={hint}
      fileTaker={state.attachments}
      onSubmit={sendsWithEnter ? () => void state.send() : undefined}
      onFocus={() => state.makeRoomForKeyboard()}
      onEditor={(editor) => {
        state.editor = editor;
      }}
    />
  );
}

/** Says while there is time that Telegram won't take the text. */
function Excess({ state }: { state: ChatInputBarState }) {
  const { t } = useL10n();
  const excess = useSelector(state, (model) => model.excess);
  return (
    <div aria-live="polite">
      {excess > 0 && <div className={styles.excess}>{t("composerTooLong", { value1: excess })}</div>}
    </div>
  );
}

function SendButtons({ state }: { state: ChatInputBarState }) {
  const { l10n } = useL10n();
  const isReady = useSelector(state, (model) => model.isReady);
  // An edit may begin and end without another text.
  useSelector(state.vm, () => state.isReady);
  const canSchedule = useSelector(state.vm, (model) => model.canSchedule);
  const stars = useSelector(state.vm, (model) => model.paidMessageStarCount);
  const isTooLong = useSelector(state, (model) => model.excess > 0);
  const isEditing = useSelector(state.vm, (model) => model.editing !== undefined);
  const slowModeWait = useSlowModeWait(state.vm.chatId);
  const wait = isEditing ? 0 : slowModeWait;
  const canWrite = useCanWrite(state.vm);
  if (!canWrite || (!isReady && wait === 0)) return null;
  const schedule = isReady && canSchedule ? () => void state.schedule() : undefined;
  return (
    <>
      {schedule && (
        <Pressable
          className={styles.round}
          label={l10n("composerScheduleSend")}
          disabled={isTooLong}
          onTap={schedule}
        >
          <AppIcon icon="clock" size={18} />
        </Pressable>
      )}
      {wait > 0 ? (
        <SlowModeWait seconds={wait} />
      ) : (
        <Pressable
          className={classNames(styles.round, styles.send, stars > 0 && styles.paid)}
          label={l10n("composerSend")}
          disabled={isTooLong}
          onTap={() => void state.send()}
          onLongPress={schedule}
          onSecondaryTap={schedule}
        >
          <AppIcon icon="sendSolid" size={stars > 0 ? 14 : 17} />
          {stars > 0 && `x${stars}`}
        </Pressable>
      )}
    </>
  );
}
