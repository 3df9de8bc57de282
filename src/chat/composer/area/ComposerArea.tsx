/*
 * Shows what belongs at the foot of a chat, with any unsent text above it. `composerAreaKind`
 * reduces the model to one word, and `Bar` turns that word into the input bar, a start, join or
 * mute button, or a notice. Both parts read the same view model through selectors, and the buttons
 * act on it directly. `Bar` also has failed sends reported for as long as it is mounted.
 */
import { memo, useEffect } from "react";
import { useSelector } from "../../../base/useSelector.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { showFailure } from "../../../components/overlay/showFailure.ts";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useToggle } from "../../../components/pressable/useToggle.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import { tellSendFailures } from "../../tellSendFailures.ts";
import { ChatInputBar } from "../bar/ChatInputBar.tsx";
import styles from "./ComposerArea.module.css";
import { composerAreaKind } from "./composerAreaKind.ts";
import { JoinButton } from "./JoinButton.tsx";
import { UnsentText } from "./UnsentText.tsx";

/** The foot of a conversation: the input bar, or what the user can do instead of writing. */
export const ComposerArea = memo(function ComposerArea({ vm }: { vm: ChatViewModel }) {
  return (
    <>
      <UnsentText vm={vm} />
      <Bar vm={vm} />
    </>
  );
});

function Bar({ vm }: { vm: ChatViewModel }) {
  const { l10n } = useL10n();
  const kind = useSelector(vm, composerAreaKind);
  // Read for every kind though only the notice uses it, because a hook can't be called inside a
  // branch of the switch.
  const notice = useSelector(vm, (model) => model.composerNotice);
  // Sits above the switch, so the subscription outlives a change from one kind to another. It is
  // disposed when the view model changes or the bar goes, which keeps one failure from being told
  // twice.
  useEffect(() => {
    const subscription = tellSendFailures(vm);
    return () => subscription.dispose();
  }, [vm]);

  switch (kind) {
    case "input":
      return <ChatInputBar vm={vm} />;
    case "botStart":
      return (
        <div className={styles.bar}>
          <Pressable className={styles.button} onTap={() => vm.sendBotStart()}>
            {l10n("startButton")}
          </Pressable>
        </div>
      );
    case "join":
      return (
        <div className={styles.bar}>
          <JoinButton vm={vm} />
        </div>
      );
    case "mute":
      return <MuteBar vm={vm} />;
    case "notice":
      // An empty notice gets the general text as well, not only a missing one.
      return <div className={styles.notice}>{l10n(notice || "chatCannotSendMessages")}</div>;
  }
}

function MuteBar({ vm }: { vm: ChatViewModel }) {
  const { l10n } = useL10n();
  const isMuted = useSelector(vm, (model) => model.isMuted);
  const toggle = useToggle(
    isMuted,
    () => void vm.toggleMute().catch((error) => showFailure(error, "chatDeleteActionsFailed")),
  );
  // Icon, text and `data-deed` name what a tap will do, not the present state: a muted chat shows
  // the bell and "chatUnmute".
  return (
    <Pressable className={styles.mute} data-deed={isMuted ? "unmute" : "mute"} onTap={toggle}>
      <AppIcon icon={isMuted ? "bell" : "bellOff"} size={18} />
      {l10n(isMuted ? "chatUnmute" : "chatMute")}
    </Pressable>
  );
}
