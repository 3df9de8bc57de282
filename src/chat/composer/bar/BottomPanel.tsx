import { useSelector } from "../../../base/useSelector.ts";
import { useBackHandler } from "../../../navigation/usePage.ts";
import { EmojiPanel } from "../panels/EmojiPanel.tsx";
import { FunctionPanel } from "../panels/FunctionPanel.tsx";
import type { PanelActions } from "../panels/PanelActions.ts";
import { StickerPanel } from "../panels/StickerPanel.tsx";
import { VoicePanel } from "../voice/VoicePanel.tsx";
import styles from "./ChatInputBar.module.css";
import type { ChatInputBarState } from "./ChatInputBarState.ts";

interface BottomPanelProps {
  state: ChatInputBarState;
  actions: PanelActions;
}

/** What is open below the input field. */
export function BottomPanel(props: BottomPanelProps) {
  const isOpen = useSelector(props.state.panels, ({ open }) => open !== "none");
  return isOpen && <OpenPanel {...props} />;
}

function OpenPanel({ state, actions }: BottomPanelProps) {
  const { panels } = state;
  const open = useSelector(panels, (model) => model.open);
  useBackHandler(() => {
    state.leavePanel();
    return true;
  });
  const leaveIf = async (isDone: Promise<boolean>) => {
    if (await isDone) state.leavePanel();
  };
  return (
    <div className={styles.panel}>
      {open === "emoji" && <EmojiPanel panels={panels} controller={state.controller} />}
      {open === "sticker" && (
        <StickerPanel panels={panels} onPick={(sticker) => void leaveIf(actions.sendSticker(sticker))} />
      )}
      {open === "function" && (
        <FunctionPanel vm={state.vm} actions={actions} onChoose={() => state.leavePanel()} />
      )}
      {open === "voice" && (
        <VoicePanel
          onRecorded={(note) => void leaveIf(actions.sendVoice(note))}
          onInterrupted={(note) => void actions.voices.add(note)}
        />
      )}
    </div>
  );
}
