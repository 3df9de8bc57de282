import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { MessageMusic } from "../../records/MessageMedia.ts";
import { isTdObject, TdJson } from "../../tdlib/TdJson.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";

/** What the music player keeps of a message with music. */
export interface MusicTrack extends Pick<ChatMessage, "id" | "chatId" | "date" | "senderName"> {
  /** Without a file until a stored track's message was found again. */
  readonly music: MessageMusic;
  /** TDLib's ids in the run that stored the track: by now they may belong to other files. */
  readonly storedIds?: { readonly file: number; readonly cover: number | null };
}

/** A message or a track. */
export type TrackSource = Omit<MusicTrack, "music"> & Pick<ChatMessage, "music">;

export const MusicTrack = {
  /** Undefined when there is nothing to play. */
  of(message: TrackSource): MusicTrack | undefined {
    const { id, chatId, date, senderName, music, storedIds } = message;
    if (!music?.file && !storedIds) return undefined;
    return music && { id, chatId, date, senderName, music, storedIds };
  },

  /** The same file, or the same message. */
  isSame(a: MusicTrack, b: MusicTrack): boolean {
    const [fileA, fileB] = [a.music.file?.id, b.music.file?.id];
    if (fileA !== undefined && fileA === fileB) return true;
    return a.id !== 0 && a.id === b.id && a.chatId === b.chatId;
  },

  /** Each track once, where it first stands. */
  unique(tracks: readonly MusicTrack[]): MusicTrack[] {
    // A channel may hold thousands.
    const seen = new Set<string>();
    return tracks.filter(({ id, chatId, music: { file } }) => {
      const names = [...(file ? [`file ${file.id}`] : []), ...(id === 0 ? [] : [`${chatId} ${id}`])];
      const isNew = !names.some((name) => seen.has(name));
      for (const name of names) seen.add(name);
      return isNew;
    });
  },

  toJson({ id, chatId, date, senderName, music, storedIds }: MusicTrack): string {
    return JSON.stringify({
      message_id: id,
      chat_id: chatId ?? null,
      date,
      source_title: senderName ?? null,
      file_id: music.file?.id ?? storedIds?.file,
      cover_id: music.file ? (music.cover?.id ?? null) : (storedIds?.cover ?? null),
      title: music.title,
      performer: music.performer ?? null,
      duration: music.duration,
    });
  },

  /** Undefined when the text isn't a track. */
  fromJson(text: string, untitled: string): MusicTrack | undefined {
    const stored = parse(text);
    const file = TdJson.integer(stored, "file_id") ?? 0;
    const texts = [stored?.title, stored?.performer, stored?.source_title];
    if (!stored || file <= 0 || !texts.every((value) => value == null || typeof value === "string"))
      return undefined;
    const [title, performer, senderName] = texts.map(
      (value) => (value as string | null)?.trim() || undefined,
    );
    return {
      id: TdJson.integer(stored, "message_id") ?? 0,
      chatId: TdJson.integer(stored, "chat_id"),
      date: TdJson.integer(stored, "date") ?? 0,
      senderName,
      music: { title: title ?? untitled, performer, duration: TdJson.integer(stored, "duration") ?? 0 },
      storedIds: { file, cover: TdJson.integer(stored, "cover_id") ?? null },
    };
  },
};

function parse(text: string): TdObject | undefined {
  try {
    const value: unknown = JSON.parse(text);
    return isTdObject(value) ? value : undefined;
  } catch {
    return undefined;
  }
}
