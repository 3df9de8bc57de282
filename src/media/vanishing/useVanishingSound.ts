import { useEffect } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { VoicePlayer } from "../sound/VoicePlayer.ts";

/** Tells Telegram that a voice note which vanishes was heard, once it is over or left. */
export function useVanishingSound({ isVanishing, chatId, id }: ChatMessage, player: VoicePlayer): void {
  const { td } = useAccount();
  const isHeard = useSelector(player, ({ isPlaying, position }) => isPlaying || position > 0);
  useEffect(() => {
    if (!isVanishing || !isHeard) return;
    return () => void td.ask({ "@type": "openMessageContent", chat_id: chatId, message_id: id });
  }, [td, isVanishing, isHeard, chatId, id]);
}
