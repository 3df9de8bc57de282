import { useSelector } from "../../../base/useSelector.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import type { AppIconName } from "../../../components/icons/AppIcon.tsx";
import type { AnyKey } from "../../../l10n/AppLocalizations.ts";
import { useTelegramText } from "../../../l10n/useTelegramText.ts";
import type { ComposerPanel } from "../panels/ComposerPanels.ts";
import type { PanelActions } from "../panels/PanelActions.ts";
import styles from "./ChatInputBar.module.css";
import type { ChatInputBarState } from "./ChatInputBarState.ts";

/** The ways to say something without writing. */
export function IconStrip({ state, actions }: { state: ChatInputBarState; actions: PanelActions }) {
  const text = useTelegramText();
  const open = useSelector(state.panels, (panels) => panels.open);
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
  const toggle = (panel: ComposerPanel) => () => state.toggle(panel);
  const toggleVoice = async () => {
    // Said before somebody has spoken for minutes.
    if (open === "voice" || (await actions.allows("voiceNote"))) state.toggle("voice");
  };
  return (
    <div className={styles.icons}>
      {button("microphone", "sharedMediaVoice", () => void toggleVoice(), "voice")}
      {button("photo", "composerImage", () => void state.attachments.pickPhotos())}
      {button("camera", "composerCamera", () => void state.attachments.takePhoto())}
      {button("sticker", "messageActionSticker", toggle("sticker"), "sticker")}
      {button("smileySolid", "composerEmoji", toggle("emoji"), "emoji")}
      {button(open === "none" ? "plusCircle" : "closeCircle", "momentsMore", toggle("function"), "function")}
    </div>
  );
}
