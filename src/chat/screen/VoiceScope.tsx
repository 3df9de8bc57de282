import { type ReactNode, useEffect, useMemo } from "react";
import { VoicePlayers, VoicePlayersContext } from "../../media/sound/VoicePlayers.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { ChatViewModel } from "../model/ChatViewModel.ts";

/** A voice note plays on while the reader scrolls, and ends with its message or the conversation. */
export function VoiceScope({ model, children }: { model: ChatViewModel; children: ReactNode }) {
  const { files } = useAccount();
  const players = useMemo(() => new VoicePlayers(files, model), [files, model]);
  useEffect(() => () => players.dispose(), [players]);
  return <VoicePlayersContext value={players}>{children}</VoicePlayersContext>;
}
