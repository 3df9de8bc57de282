/*
 * Lets the user join a chat or ask to be let in, with a label that follows the model's join state.
 * A tap calls `vm.joinChat()` and shows a ring until that settles. Whether a request is waiting is
 * read from the model, while `isJoining` covers just the running call.
 */
import { useState } from "react";
import { classNames } from "../../../base/classNames.ts";
import { shallowEqual, useSelector } from "../../../base/useSelector.ts";
import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { showFailure } from "../../../components/overlay/showFailure.ts";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useTelegramText } from "../../../l10n/useTelegramText.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import styles from "./ComposerArea.module.css";

interface JoinButtonProps {
  vm: ChatViewModel;
  /** Says of a request what it waits for. */
  isDetailed?: boolean;
}

export function JoinButton({ vm, isDetailed = false }: JoinButtonProps) {
  const text = useTelegramText();
  // The selector builds a new object at each call, so the fields have to be compared; by identity
  // each result would look like a change.
  const { joinRequestSent, joinByRequest, isChannel } = useSelector(
    vm,
    ({ joinRequestSent, joinByRequest, isChannel }) => ({ joinRequestSent, joinByRequest, isChannel }),
    shallowEqual,
  );
  // A sent request is tested first, or a chat that takes requests would go on offering to send
  // one.
  const label = () => {
    if (joinRequestSent) return isDetailed ? "chatJoinRequestPending" : "chatJoinRequestSent";
    if (joinByRequest) return "chatRequestToJoin";
    return isChannel ? "chatJoinChannel" : "chatJoinGroup";
  };
  const [isJoining, setJoining] = useState(false);
  // The reset comes after the catch and runs in either case, so a failed attempt can be repeated.
  const join = () => {
    setJoining(true);
    void vm
      .joinChat()
      .catch((error) => showFailure(error, "chatDeleteActionsFailed"))
      .finally(() => setJoining(false));
  };
  // During the call the handler is taken away, so a second tap can't join twice, and the label
  // stays while the ring replaces the text.
  return (
    <Pressable
      className={classNames(styles.button, joinRequestSent && styles.waiting)}
      label={text(label())}
      disabled={joinRequestSent}
      aria-busy={isJoining}
      onTap={isJoining ? undefined : join}
    >
      {isJoining ? <ProgressRing color="currentColor" /> : text(label())}
    </Pressable>
  );
}
