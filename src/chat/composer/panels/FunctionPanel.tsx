import { FrostedSurface } from "../../../components/frosted/FrostedSurface.tsx";
import { IconGrid } from "../../../components/IconGrid.tsx";
import { AppIcon, type AppIconName } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import type { AnyKey } from "../../../l10n/AppLocalizations.ts";
import { useTelegramText } from "../../../l10n/useTelegramText.ts";
import type { PanelActions } from "./PanelActions.ts";
import styles from "./panels.module.css";

interface Entry {
  readonly icon: AppIconName;
  readonly label: AnyKey;
  readonly run: (actions: PanelActions) => unknown;
}

const entries: readonly Entry[] = [
  { icon: "phoneSolid", label: "composerVoiceCall", run: (actions) => actions.call(false) },
  { icon: "videoSolid", label: "composerVideoCall", run: (actions) => actions.call(true) },
  { icon: "mapPinSolid", label: "composerLocation", run: (actions) => actions.sendLocation() },
  { icon: "fileSolid", label: "topicPostContentFile", run: (actions) => actions.attachments.pickFiles() },
  { icon: "poll", label: "composerPoll", run: (actions) => actions.createPoll() },
  { icon: "musicNotes", label: "composerAudio", run: (actions) => actions.pickAudio() },
  { icon: "article", label: "composerRichText", run: (actions) => actions.writeRichText() },
  { icon: "listChecks", label: "composerChecklist", run: (actions) => actions.createChecklist() },
];

interface FunctionPanelProps {
  actions: PanelActions;
  /** An entry was chosen, and is about to do its work. */
  onChoose: () => void;
}

/** What else can be sent. */
export function FunctionPanel({ actions, onChoose }: FunctionPanelProps) {
  const text = useTelegramText();
  return (
    <div className={styles.functions}>
      <IconGrid columns={5}>
        {entries.map(({ icon, label, run }) => (
          <Pressable
            key={label}
            className={styles.function}
            onTap={() => {
              onChoose();
              void run(actions);
            }}
          >
            <FrostedSurface
              blur="thin"
              cornerRadius={16}
              width={48}
              height={48}
              border
              className={styles.tile}
            >
              <AppIcon icon={icon} size={22} />
            </FrostedSurface>
            <span className={styles.name}>{text(label)}</span>
          </Pressable>
        ))}
      </IconGrid>
    </div>
  );
}
