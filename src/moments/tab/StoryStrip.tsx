/*
 * Shows an account's stories as one settings row with a strip of posters below it. Mounting asks
 * the store to load; chats then appear as its rows change, even before loading is complete. A tap
 * on the row or on a poster hands a chat id to `onOpen`.
 */
import { useEffect } from "react";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { listed } from "../../l10n/listed.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { usePeople } from "../../people/usePeople.ts";
import text from "../../theme/text.module.css";
import type { StoryRow } from "../stories/StoryStore.ts";
import styles from "./StoryStrip.module.css";

/** Who has stories; those with something new have a ring. */
export function StoryStrip({ onOpen }: { onOpen: (chatId: number) => void }) {
  const { l10n } = useL10n();
  const { stories } = useAccount();
  // The store returns the same array until a chat's stories change, so a mere change of `state`
  // doesn't count as new rows.
  const rows = useSelector(stories, (store) => store.rows);
  const state = useSelector(stories, (store) => store.state);
  // Mounting again costs nothing while the store is loading or complete, because `load` returns at
  // once. After a failure it tries again. Errors end up in the store's state, so the promise needs
  // no handler.
  useEffect(() => void stories.load(), [stories]);
  // The topmost chat with something unseen, else simply the topmost. With `unreadId` undefined, 12
  // and 7 in three rows, the second one opens. Without rows it is undefined, which disables the
  // settings row.
  const first = rows.find(({ unreadId }) => unreadId !== undefined) ?? rows[0];
  // An empty list means that there are none only once loading is complete; before that, chats may
  // still arrive.
  const isEmpty = rows.length === 0 && state === "complete";
  return (
    <>
      <SettingsRow
        title="momentsStories"
        value={isEmpty ? "storiesNone" : ""}
        leading={<AppIcon icon="storyRing" size={22} color="var(--brand)" />}
        chevron={first !== undefined}
        disabled={!first}
        onTap={() => first && onOpen(first.chatId)}
      />
      {rows.length > 0 && (
        <ul
          className={styles.strip}
          aria-label={l10n("momentsStories")}
          // Stories that were seen go to the end, with whoever comes back from them.
          onFocus={({ target }) => target.scrollIntoView({ block: "nearest", inline: "nearest" })}
        >
          {rows.map((row) => (
            <Poster key={row.chatId} row={row} onOpen={onOpen} />
          ))}
        </ul>
      )}
      {state === "failed" && <LoadFailure error={stories.error} onRetry={() => void stories.load()} />}
    </>
  );
}

function Poster({ row, onOpen }: { row: StoryRow; onOpen: (chatId: number) => void }) {
  const { l10n } = useL10n();
  const { chatId, unreadId } = row;
  // Decides both the ring and the spoken label, so that screen readers learn of new stories too.
  const isNew = unreadId !== undefined;
  const chat = usePeople(chatId, (people) => people.chat(chatId));
  // An empty name falls back as well as a missing chat, hence `||` and not `??`.
  const name = chat?.name || l10n("momentsUnknown");
  return (
    <li>
      <Pressable
        className={styles.poster}
        label={listed(name, isNew && l10n("storyNew"))}
        tooltip={name}
        onTap={() => onOpen(chatId)}
      >
        <span className={styles.ring} data-new={isNew || undefined}>
          <PhotoAvatar title={name} photo={chat?.photo} size={54} />
        </span>
        <span dir="auto" className={classNames(text.caption, text.oneLine, styles.name)}>
          {name}
        </span>
      </Pressable>
    </li>
  );
}
