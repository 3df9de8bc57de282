/*
 * Offers the other things that can be sent, and calls, as a grid of tiles. A fixed list ties each
 * icon and label to a method of PanelActions, and useFunctions leaves of it what suits the
 * conversation. A tap first tells the owner of the panel and then starts the action, so nothing
 * about the choice is stored here.
 */
import { useSelector } from "../../../base/useSelector.ts";
import { FrostedSurface } from "../../../components/frosted/FrostedSurface.tsx";
import { IconGrid } from "../../../components/IconGrid.tsx";
import { AppIcon, type AppIconName } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import type { AnyKey } from "../../../l10n/AppLocalizations.ts";
import { useTelegramText } from "../../../l10n/useTelegramText.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import type { PostedKind } from "../../model/header/PostingRights.ts";
import { useAllowed } from "../useAllowed.ts";
import type { PanelActions } from "./PanelActions.ts";
import styles from "./panels.module.css";

interface Entry {
  readonly icon: AppIconName;
  /**
   * Also the React key of the tile, so no two entries may share one.
   */
  readonly label: AnyKey;
  /** Only where the chat takes them. */
  readonly kind?: PostedKind;
  /** Only where there is somebody to talk to. */
  readonly isCall?: boolean;
  /**
   * Whatever it returns is dropped by the panel, so an action has to report its own failures.
   */
  readonly run: (actions: PanelActions) => unknown;
}

/**
 * The tiles appear in this order. Location and rich text go by the right to send text, and have no
 * kind of their own here.
 */
const entries: readonly Entry[] = [
  { icon: "phoneSolid", isCall: true, label: "composerVoiceCall", run: (actions) => actions.call(false) },
  { icon: "videoSolid", isCall: true, label: "composerVideoCall", run: (actions) => actions.call(true) },
  { icon: "mapPinSolid", kind: "text", label: "composerLocation", run: (actions) => actions.sendLocation() },
  {
    icon: "fileSolid",
    kind: "document",
    label: "topicPostContentFile",
    run: (actions) => actions.attachments.pickFiles(),
  },
  { icon: "poll", kind: "poll", label: "composerPoll", run: (actions) => actions.createPoll() },
  { icon: "musicNotes", kind: "audio", label: "composerAudio", run: (actions) => actions.pickAudio() },
  { icon: "article", kind: "text", label: "composerRichText", run: (actions) => actions.writeRichText() },
  {
    icon: "listChecks",
    kind: "checklist",
    label: "composerChecklist",
    run: (actions) => actions.createChecklist(),
  },
];

/** What the chat takes of it. */
export function useFunctions(vm: ChatViewModel): readonly Entry[] {
  const canSend = useAllowed(vm);
  // A group has no peerUserId, and neither the user's own chat nor a bot can be called.
  const canCall = useSelector(
    vm,
    ({ peerUserId, meUserId, isBot }) => peerUserId !== undefined && peerUserId !== meUserId && !isBot,
  );
  // For a call only canCall counts, and kind isn't looked at. An entry with neither mark would be
  // offered everywhere. In a group that takes nothing but text, location and rich text are what
  // remains.
  return entries.filter(({ kind, isCall }) => (isCall ? canCall : !kind || canSend(kind)));
}

interface FunctionPanelProps {
  vm: ChatViewModel;
  actions: PanelActions;
  /** An entry was chosen, and is about to do its work. */
  onChoose: () => void;
}

/** What else can be sent. */
export function FunctionPanel({ vm, actions, onChoose }: FunctionPanelProps) {
  const text = useTelegramText();
  const offered = useFunctions(vm);
  return (
    <div className={styles.functions}>
      <IconGrid columns={5}>
        {offered.map(({ icon, label, run }) => (
          <Pressable
            key={label}
            className={styles.function}
            onTap={() => {
              // Comes before the action, so the owner can react, for instance by closing the
              // panel, before a page opens or a file dialog appears. The tap doesn't wait for the
              // action to end.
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
