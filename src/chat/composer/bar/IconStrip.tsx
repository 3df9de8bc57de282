import { useSelector } from "../../../base/useSelector.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import type { AppIconName } from "../../../components/icons/AppIcon.tsx";
import type { AnyKey } from "../../../l10n/AppLocalizations.ts";
import { useTelegramText } from "../../../l10n/useTelegramText.ts";
import type { ComposerPanel } from "../panels/ComposerPanels.ts";
import { useFunctions } from "../panels/FunctionPanel.tsx";
import { useAllowed } from "../useAllowed.ts";
import styles from "./ChatInputBar.module.css";
import type { ChatInputBarState } from "./ChatInputBarState.ts";

/** The ways to say something without writing. */
export function IconStrip({ state }: { state: ChatInputBarState }) {
  const text = useTelegramText();
  const open = useSelector(state.panels, (panels) => panels.open);
  const canSend = useAllowed(state.vm);
  const hasMore = useFunctions(state.vm).length > 0 || open !== "none";
  const button = (icon: AppIconName, label: AnyKey, onTap: () => void, panel?: ComposerPanel) => (
    <div className={styles.iconCell}>
      <IconButton
        icon={icon}
        label={text(label)}
        size={24}
        target={40}
        color={panel === open ? "var(--brand)" : "var(--color-secondary-label)"}
        aria-expanded={panel && panel === open}
        onTap={onTap}
      />
    </div>
  );
  const attach = (way: "pickPhotos" | "takePhoto") => () => {
    state.leavePanel();
    void state.attachments[way]();
  };
  const toggle = (panel: ComposerPanel) => () => state.toggle(panel);
  return (
    <div className={styles.icons}>
      {canSend("voiceNote") && button("microphone", "sharedMediaVoice", toggle("voice"), "voice")}
      {canSend("photo", "video") && button("photo", "composerImage", attach("pickPhotos"))}
      {canSend("photo") && button("camera", "composerCamera", attach("takePhoto"))}
      {canSend("sticker") && button("sticker", "messageActionSticker", toggle("sticker"), "sticker")}
      {canSend("text") && button("smileySolid", "composerEmoji", toggle("emoji"), "emoji")}
      {hasMore &&
        button(open === "none" ? "plusCircle" : "closeCircle", "momentsMore", toggle("function"), "function")}
    </div>
  );
}
