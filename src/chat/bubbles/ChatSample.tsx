import { useState } from "react";
import { presentTime } from "../../base/presentTime.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import { useTheme } from "../../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../../theme/wallpaper/ChatWallpaperLayer.tsx";
import type { BubbleInteractions } from "./BubbleInteractions.ts";
import styles from "./ChatSample.module.css";
import { MessageBubble } from "./MessageBubble.tsx";

/** Nothing reaches a sample that could set anything off. */
const noInteractions = {} as BubbleInteractions;

/** Two messages as the look now shows them. */
export function ChatSample() {
  const { l10n } = useL10n();
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  const [date] = useState(() => Math.floor(presentTime() / 1000));
  const question = ChatMessage.create({
    id: 1,
    date,
    text: l10n("appearanceSampleQuestion"),
    senderName: "Mika",
    senderId: 1,
    senderRole: "admin",
    senderTitle: "VIP",
    senderIsPremium: true,
    senderAccentColorId: 2,
  });
  const answer = ChatMessage.create({
    id: 2,
    date,
    text: l10n("appearanceSampleAnswer"),
    isOutgoing: true,
    isEdited: true,
  });
  return (
    <div inert className={styles.sample}>
      <ChatWallpaperLayer wallpaperId={wallpaperId}>
        <div className={styles.messages}>
          {[question, answer].map((message) => (
            <MessageBubble
              key={message.id}
              message={message}
              chatTitle="Zelk"
              isGroup
              isChannel={false}
              meName={l10n("chatMeLabel")}
              isRead
              interactions={noInteractions}
            />
          ))}
        </div>
      </ChatWallpaperLayer>
    </div>
  );
}
