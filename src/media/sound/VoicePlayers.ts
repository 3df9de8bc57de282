import { createContext, useContext, useEffect, useState } from "react";
import type { Disposable } from "../../base/Disposable.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { TdFileCenter } from "../../tdlib/files/TdFileCenter.ts";
import { VoicePlayer } from "./VoicePlayer.ts";

/** The messages that the sounds belong to, by any id that they had. */
interface Messages {
  message(id: number): unknown;
  /** Stays the same while the message gets other ids. */
  rowKey(id: number): number;
}

const none: Messages = { message: () => undefined, rowKey: (id) => id };

/** A player for each message with a sound. It plays on while its message is sent, or only out of sight. */
export class VoicePlayers implements Disposable {
  private readonly players = new Map<number, VoicePlayer>();

  constructor(
    private readonly files: TdFileCenter,
    private readonly messages = none,
  ) {}

  of(messageId: number): VoicePlayer {
    const key = this.messages.rowKey(messageId);
    const player = this.players.get(key) ?? new VoicePlayer(this.files);
    this.players.set(key, player);
    return player;
  }

  /** The message isn't drawn any more. */
  leave(messageId: number): void {
    if (this.messages.message(messageId)) return;
    const key = this.messages.rowKey(messageId);
    this.players.get(key)?.dispose();
    this.players.delete(key);
  }

  dispose(): void {
    for (const player of this.players.values()) player.dispose();
    this.players.clear();
  }
}

export const VoicePlayersContext = createContext<VoicePlayers | null>(null);

/** The message's own player. */
export function useVoicePlayer({ id, voice }: ChatMessage): VoicePlayer {
  const { files } = useAccount();
  const [alone] = useState(() => new VoicePlayers(files));
  const players = useContext(VoicePlayersContext) ?? alone;
  useEffect(() => () => players.leave(id), [players, id]);
  const player = players.of(id);
  const fileId = voice?.file?.id;
  useEffect(() => {
    // What was sent is the same sound under another id.
    if (player.currentFileId !== undefined) player.currentFileId = fileId;
  }, [player, fileId]);
  return player;
}
