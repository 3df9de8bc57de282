import { Reader } from "../../base/Reader.ts";

const isOn = Reader.someOf({ isOn: Reader.flag });
const flags = Reader.record(Reader.flag);
const text = Reader.someOf({ text: Reader.text });

/**
 * What each kind of choice holds while it waits. One with anything else in it was stored by a newer version, and sending
 * only what is known of it might tell Telegram the opposite. `resumeChoices` knows how the next run goes on with each.
 */
export const choiceReaders = {
  archived: isOn,
  muted: isOn,
  pinned: isOn,
  autoDelete: Reader.someOf({ time: Reader.number }),
  chatAutoDelete: Reader.someOf({ seconds: Reader.number }),
  contact: Reader.someOf({ contact: Reader.object }),
  folder: Reader.someOf({ isMember: Reader.flag }),
  inactivity: Reader.someOf({ days: Reader.number }),
  joining: flags,
  liked: Reader.someOf({ isLiked: Reader.flag }),
  member: flags,
  messagePins: flags,
  newFolder: flags,
  notifications: Reader.someOf({
    isMuted: Reader.flag,
    show_preview: Reader.flag,
    sound_id: Reader.text,
  }),
  permissions: flags,
  privacy: Reader.someOf({
    visibility: Reader.oneOf("everyone", "contacts", "nobody"),
    exceptions: Reader.list(Reader.object),
  }),
  profile: Reader.object,
  reactions: Reader.record(Reader.list(Reader.text)),
  status: Reader.someOf({ id: Reader.text }),
  ticked: flags,
  title: text,
  topicMuted: Reader.someOf({ isMuted: Reader.flag }),
  topicPinned: Reader.someOf({ isPinned: Reader.flag }),
  username: text,
} satisfies Record<string, Reader<object>>;

export type ChoiceKind = keyof typeof choiceReaders;
