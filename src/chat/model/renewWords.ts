import type { draftMessage, formattedText } from "../../../protocol/generated/td.ts";
import type { PictureEdits } from "../../imageEditor/PictureEdits.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { readStored } from "../../platform/readStored.ts";
import { remember } from "../../platform/remember.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import type { TextEdit } from "./outbox/edits/TextEdit.ts";
import type { OutboxEntry, OutboxPart } from "./outbox/OutboxEntry.ts";
import { draftOf, joined } from "./sending/composedText.ts";
import type { FormContents, KeptAnswer, MediaContent } from "./writing/FormContents.ts";
import { formReaders } from "./writing/formReaders.ts";

interface OldPart extends OutboxPart {
  readonly isTakenBack?: boolean;
}

interface OldEntry extends OutboxEntry {
  readonly parts: OldPart[];
  readonly edited?: Omit<TextEdit, "content" | "date">;
  readonly passedBy?: readonly number[];
}

interface OldOutbox {
  readonly entries: readonly OldEntry[];
  readonly edits?: readonly TextEdit[];
  readonly arrived?: readonly number[];
}

interface OldDrawing {
  readonly place?: number;
  readonly index?: number;
  readonly edits: PictureEdits;
}

type OldMedia = Omit<MediaContent, "drawing" | "id"> & {
  readonly id?: string;
  readonly drawing?: OldDrawing;
};

/** What takes the place of something, by its key; undefined when it is as it should be. */
type Renewal = Renewed | undefined;
type Renewed = Readonly<Record<string, object>>;

/** Fails for what is no such form. */
const form = <K extends keyof FormContents>(kind: K, place: string, content: FormContents[K]): Renewed => ({
  [`unfinishedForm.${kind}.${place}`]: formReaders[kind](content),
});

/**
 * How older versions stored what the user wrote and Telegram doesn't have, by the beginning of its key. Each gets the rest
 * of the key, which names the place, and what was stored.
 */
const renewals: Readonly<Record<string, (place: string, old: never, all: Preferences) => Renewal>> = {
  "outbox.": (place, old: OldOutbox) =>
    old.edits && old.arrived ? undefined : { [`outbox.${place}`]: renewedOutbox(old) },

  "unfinishedForm.media.": (place, old: OldMedia | readonly OldMedia[]) => {
    const all = [old].flat() as readonly OldMedia[];
    const isNew = Array.isArray(old) && all.every(({ drawing }) => drawing?.place === undefined);
    return isNew ? undefined : form("media", place, all.map(renewedMedia));
  },

  "unsentPost.": (place, { text }: { text: string }) => form("post", place, { text, entities: [] }),

  "unsentReplies.": (place, old: Readonly<Record<string, string>>) =>
    Object.assign(
      {},
      ...Object.entries(old).map(([id, text]) => form("comment", `${place}.${id}`, { text, entities: [] })),
    ),

  "unsentEdits.": (place, { typed }: { typed: readonly { messageId: number; text: formattedText }[] }) =>
    Object.assign(
      {},
      ...typed.map(({ messageId, text: { text, entities = [] } }, time) =>
        form("edit", `${place}.${messageId}`, { text: { text, entities }, time }),
      ),
    ),

  "answer.": (place, old: KeptAnswer) => form("answer", place, old),

  "strandedDraft.": renewedMessage,
  "strandedText.": renewedMessage,
};

/** Brings the words that an older version left into the shape in which they are read. What is there already is newer. */
export function renewWords({ preferences }: Pick<TdAccount, "preferences">): void {
  for (const key of preferences.keys()) {
    const start = Object.keys(renewals).find((start) => key.startsWith(start));
    if (!start) continue;
    const place = key.slice(start.length);
    const renewed = readStored(preferences, key, (old) => renewals[start]!(place, old as never, preferences));
    if (!renewed) continue;
    for (const [newKey, value] of Object.entries(renewed))
      if (newKey === key || !preferences.containsKey(newKey))
        remember(preferences, newKey, TdJson.encode(value as never));
    if (!(key in renewed)) remember(preferences, key, undefined);
  }
}

/** Edits stood among the rest, later what had arrived stood in each entry that it had passed by. */
function renewedOutbox({ entries, edits, arrived }: OldOutbox) {
  return {
    arrived: arrived ?? [...new Set(entries.flatMap(({ passedBy = [] }) => passedBy))],
    entries: entries
      .filter(({ edited }) => !edited)
      .map(({ passedBy: _, ...entry }) => ({ ...entry, parts: entry.parts.map(asTakenBack(entry)) })),
    edits:
      edits ??
      entries.flatMap(({ edited, parts, date }) =>
        edited ? parts.map(({ content }) => ({ ...edited, known: edited.known ?? [], content, date })) : [],
      ),
  };
}

const asTakenBack =
  ({ date }: OldEntry) =>
  ({ isTakenBack, ...part }: OldPart): OutboxPart =>
    isTakenBack ? { ...part, takenBackAt: date } : part;

/** There was only one for each chat. */
function renewedMedia({ drawing, ...media }: OldMedia): MediaContent {
  const { edits, place = 0, index = place } = drawing ?? {};
  return { ...media, id: media.id ?? crypto.randomUUID(), drawing: edits && { index, edits } };
}

interface StrandedDraft {
  readonly draft_message?: draftMessage;
  /** What Telegram had before. */
  readonly base?: string;
}

/** A text for an unknown draft was kept beside it, to go behind. */
function renewedMessage(place: string, _: object, all: Preferences): Renewal {
  const [draft, addition] = ["strandedDraft", "strandedText"].map((kind) =>
    readStored(all, `${kind}.${place}`, (old) => old as StrandedDraft),
  );
  const text = joined(draftOf(draft?.draft_message), draftOf(addition?.draft_message));
  const earlier = draft?.base === undefined ? [] : [draft.base];
  // Who emptied the field left what there was before.
  if (text.text === "" && earlier.length === 0) throw new TypeError("There is no text");
  return form("message", place, { text, earlier });
}
