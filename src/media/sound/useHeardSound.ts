import { useEffect } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { VoicePlayer } from "./VoicePlayer.ts";

/** Tells whoever sent a voice note that it is heard; of one that vanishes then, once it is over or left. */
export function useHeardSound(
  { isVanishing, isOutgoing, chatId, id }: ChatMessage,
  player: VoicePlayer,
): void {
  const { td } = useAccount();
  const { ghostMode } = useModels();
  const isHeard = useSelector(player, ({ isPlaying, position }) => isPlaying || position > 0);
  useEffect(() => {
    if (!isHeard) return;
    const tell = () => void td.ask({ "@type": "openMessageContent", chat_id: chatId, message_id: id });
    if (isVanishing) return tell;
    if (!isOutgoing && !ghostMode.suppressReadReceipts) tell();
  }, [td, ghostMode, isHeard, isVanishing, isOutgoing, chatId, id]);
}
