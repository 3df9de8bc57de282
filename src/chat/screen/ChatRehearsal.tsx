import { useState } from "react";
import { ChatSample } from "../bubbles/ChatSample.tsx";
import { ComposerField } from "../composer/field/ComposerField.tsx";
import { EmojiTextEditingController } from "../composer/text/EmojiTextEditingController.ts";
import { TranscriptList } from "../transcript/TranscriptList.tsx";
import styles from "./ChatView.module.css";

const rows = [{ id: "sample", record: null, estimate: () => 150 }];
const render = () => <ChatSample />;

/** A chat with what takes longest to build for the first time: some messages, and the field. */
export function ChatRehearsal() {
  const [controller] = useState(() => new EmojiTextEditingController());
  return (
    <div className={styles.screen}>
      <TranscriptList rows={rows} render={render} />
      <ComposerField controller={controller} hint="" />
    </div>
  );
}
