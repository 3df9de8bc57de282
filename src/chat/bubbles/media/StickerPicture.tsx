import { TDImage } from "../../../components/pictures/TDImage.tsx";
import type { ChatMessage } from "../../../tdlib/records/ChatMessage.ts";
import styles from "./media.module.css";

/** What a sticker shows, filling its place: its still picture, or its emoji. */
export function StickerPicture({ message }: { message: ChatMessage }) {
  if (message.image) return <TDImage image={message.image} fit="contain" style={{ background: "none" }} />;
  return <span className={styles.stickerEmoji}>{/\p{Extended_Pictographic}/u.exec(message.text)?.[0]}</span>;
}
