import { createContext, useContext, useEffect, useState } from "react";
import type { Disposable } from "../../base/Disposable.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { TdFileCenter } from "../../tdlib/files/TdFileCenter.ts";
import { VoicePlayer } from "./VoicePlayer.ts";

/** A player for each message with a sound. It plays on while its message is only out of sight. */
export class VoicePlayers implements Disposable {
  private readonly players = new Map<number, VoicePlayer>();

  constructor(
    private readonly files: TdFileCenter,
    private readonly isThere: (messageId: number) => boolean = () => false,
  ) {}

  of(messageId: number): VoicePlayer {
    const player = this.players.get(messageId) ?? new VoicePlayer(this.files);
    this.players.set(messageId, player);
    return player;
  }

  /** The message isn't drawn any more. */
  leave(messageId: number): void {
    if (this.isThere(messageId)) return;
    this.players.get(messageId)?.dispose();
    this.players.delete(messageId);
  }

  dispose(): void {
    for (const player of this.players.values()) player.dispose();
    this.players.clear();
  }
}

export const VoicePlayersContext = createContext<VoicePlayers | null>(null);

/** The message's own player. */
export function useVoicePlayer(messageId: number): VoicePlayer {
  const { files } = useAccount();
  const [alone] = useState(() => new VoicePlayers(files));
  const players = useContext(VoicePlayersContext) ?? alone;
  useEffect(() => () => players.leave(messageId), [players, messageId]);
  return players.of(messageId);
}
