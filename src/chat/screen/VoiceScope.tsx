import { type ReactNode, useLayoutEffect, useMemo } from "react";
import { VoicesContext, voicePlayersOf } from "../../media/sound/VoicePlayers.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { ChatViewModel } from "../model/ChatViewModel.ts";
import { conversationKey } from "../model/conversationKey.ts";

/** A voice note plays on while the reader scrolls, and ends with its message or the conversation. */
export function VoiceScope({ model, children }: { model: ChatViewModel; children: ReactNode }) {
  const players = voicePlayersOf(useAccount(), conversationKey(model.chatId, model.topicId));
  useLayoutEffect(() => players.open(model), [players, model]);
  const voices = useMemo(() => ({ players, messages: model }), [players, model]);
  return <VoicesContext value={voices}>{children}</VoicesContext>;
}
