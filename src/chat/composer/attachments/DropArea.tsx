import { useEffect, useRef, useState } from "react";
import { classNames } from "../../../base/classNames.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import text from "../../../theme/text.module.css";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import { useAllowed } from "../useAllowed.ts";
import { Attachments } from "./Attachments.ts";
import styles from "./DropArea.module.css";
import { takeFiles } from "./files/takeFiles.ts";

/** Takes files that are dropped anywhere on the conversation around it. */
export function DropArea({ vm }: { vm: ChatViewModel }) {
  const canTake = useAllowed(vm)("photo", "video", "document");
  return canTake && <OpenDropArea vm={vm} />;
}

function OpenDropArea({ vm }: { vm: ChatViewModel }) {
  const { l10n } = useL10n();
  const area = useRef<HTMLDivElement>(null);
  const [isOver, setOver] = useState(false);
  useEffect(() => {
    const conversation = area.current!.parentElement!;
    const end = new AbortController();
    const listen = (type: "dragleave" | "dragover" | "drop", listener: (event: DragEvent) => void) =>
      conversation.addEventListener(type, listener, { signal: end.signal });
    listen("dragover", (event) => {
      if (!event.dataTransfer?.types.includes("Files")) return;
      event.preventDefault();
      setOver(true);
    });
    listen("dragleave", ({ relatedTarget }) => setOver(conversation.contains(relatedTarget as Node | null)));
    listen("drop", (event) => {
      setOver(false);
      // The text field has taken them, or something else is dropped.
      if (event.defaultPrevented || !event.dataTransfer?.types.includes("Files")) return;
      event.preventDefault();
      void new Attachments(vm).send(takeFiles(event.dataTransfer));
    });
    return () => end.abort();
  }, [vm]);
  return (
    <div ref={area} className={classNames(styles.area, text.title)} hidden={!isOver}>
      <AppIcon icon="fileSolid" size={40} />
      {l10n("composerDropToSend")}
    </div>
  );
}
