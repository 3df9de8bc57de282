import { createContext, type RefObject, useContext, useEffect, useState } from "react";
import { ChangeNotifier, type Listenable } from "../../base/ChangeNotifier.ts";
import { useSelector } from "../../base/useSelector.ts";
import { watchOnScreen } from "../../components/watchOnScreen.ts";
import type { Account } from "../../models/Account.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import { mediaKeys } from "./mediaKeys.ts";
import { VoicePlayer } from "./VoicePlayer.ts";

interface Silence {
  /** Nobody is told what the user hears. */
  readonly suppressReadReceipts: boolean;
}

/** Until the conversation is drawn again in another layout. */
const changeMs = 200;

/** The players of a conversation's voice notes. Whoever sent one is told that it is heard. */
export class VoicePlayers extends ChangeNotifier {
  /** The last one that was heard, if its message is out of sight. */
  unseen: VoicePlayer | undefined;
  private readonly players = new Map<number, VoicePlayer>();
  private viewCount = 0;
  private ending: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly account: Pick<Account, "files" | "td">) {
    super();
  }

  /** The key is that of the message's row. */
  of(key: number, message: ChatMessage, silence: Silence): VoicePlayer {
    const player = this.players.get(key) ?? this.make(message, silence);
    this.players.set(key, player);
    // It is about to be drawn.
    if (this.ending !== undefined) this.endSoon();
    return player;
  }

  end(key: number): void {
    this.players.get(key)?.dispose();
    this.players.delete(key);
  }

  /** The message of the one that plays comes into sight, or leaves it. */
  see(player: VoicePlayer, isSeen: boolean): void {
    this.unseen = isSeen ? undefined : player;
    this.notifyListeners();
  }

  /** The conversation is open; gives what to do when it isn't any more. */
  open(messages: Messages & Listenable): () => void {
    this.viewCount += 1;
    // Also of a message that was scrolled out of sight.
    const following = messages.addListener(() => {
      for (const key of this.players.keys()) if (!isVoice(messages, key)) this.end(key);
    });
    return () => {
      following.dispose();
      this.viewCount -= 1;
      this.endSoon();
    };
  }

  /** It may be opened again. */
  close(): void {
    for (const player of this.players.values()) player.dispose();
    this.players.clear();
    this.unseen = undefined;
  }

  override dispose(): void {
    super.dispose();
    this.close();
  }

  private endSoon(): void {
    clearTimeout(this.ending);
    this.ending = setTimeout(() => {
      this.ending = undefined;
      if (this.viewCount === 0) this.close();
    }, changeMs);
  }

  private make({ id, chatId, isOutgoing, isSeenOnce, secondsOpen }: ChatMessage, silence: Silence) {
    const { files, td } = this.account;
    const player = new VoicePlayer(files, { isHeardOnce: isSeenOnce });
    if (isOutgoing) return player;
    const tell = () => void td.ask({ "@type": "openMessageContent", chat_id: chatId, message_id: id });
    if (isSeenOnce) {
      // Telegram takes it away as soon as it hears of it. Whoever locked the program has left nothing.
      player.onOver = () => !mediaKeys.isPrivate && tell();
    } else {
      player.onBegun = () => (secondsOpen || !silence.suppressReadReceipts) && tell();
    }
    return player;
  }
}

export const voicePlayersOf = perAccount(
  (account: Account, _conversation: string) => new VoicePlayers(account),
);

/** The messages that the sounds belong to, by any id that they had. */
interface Messages {
  message(id: number): Pick<ChatMessage, "voice"> | undefined;
  wasDeleted(id: number): boolean;
  /** Stays the same while the message gets other ids. */
  rowKey(id: number): number;
}

/** Also when the message isn't loaded any more. */
function isVoice(messages: Messages, id: number): boolean {
  const left = messages.message(id);
  return left ? left.voice !== undefined : !messages.wasDeleted(id);
}

interface Voices {
  readonly players: VoicePlayers;
  readonly messages: Messages;
}

/** Without it each voice note ends with its view. */
export const VoicesContext = createContext<Voices | null>(null);

const none: Messages = { message: () => undefined, wasDeleted: () => true, rowKey: (id) => id };

/** The player of a message, which stands in the view. It plays on while its message is sent, or only out of sight. */
export function useVoicePlayer(message: ChatMessage, view: RefObject<Element | null>): VoicePlayer {
  const account = useAccount();
  const { ghostMode } = useModels();
  const [alone] = useState<Voices>(() => ({ players: new VoicePlayers(account), messages: none }));
  const { players, messages } = useContext(VoicesContext) ?? alone;
  const { id, voice } = message;
  const key = messages.rowKey(id);
  useEffect(
    () => () => {
      if (!isVoice(messages, id)) players.end(key);
    },
    [players, messages, id, key],
  );
  const player = players.of(key, message, ghostMode);
  const fileId = voice?.file?.id;
  useEffect(() => {
    // What was sent is the same sound under another id.
    if (player.currentFileId !== undefined) player.currentFileId = fileId;
  }, [player, fileId]);
  const isPlaying = useSelector(player, (playing) => playing.isPlaying);
  useEffect(() => {
    if (!isPlaying) return;
    players.see(player, true);
    const watching = watchOnScreen(view.current!, (isSeen) => players.see(player, isSeen));
    return () => {
      watching.dispose();
      players.see(player, false);
    };
  }, [players, player, isPlaying, view]);
  return player;
}
