import { administration } from "./administration.ts";
import { bots } from "./bots.ts";
import { calls } from "./calls.ts";
import { chatLists } from "./chatLists.ts";
import { checklists } from "./checklists.ts";
import { contacts } from "./contacts.ts";
import { devices } from "./devices.ts";
import { editing } from "./editing.ts";
import { files } from "./files.ts";
import { groups } from "./groups.ts";
import { history } from "./history.ts";
import { invitations } from "./invitations.ts";
import { languages } from "./languages.ts";
import { links } from "./links.ts";
import type { Methods } from "./Methods.ts";
import { members } from "./members.ts";
import { messageDetails } from "./messageDetails.ts";
import { ownProfile } from "./ownProfile.ts";
import { people } from "./people.ts";
import { polls } from "./polls.ts";
import { portraits } from "./portraits.ts";
import { privacy } from "./privacy.ts";
import { reading } from "./reading.ts";
import { scheduled } from "./scheduled.ts";
import { secretChats } from "./secretChats.ts";
import { senders } from "./senders.ts";
import { sending } from "./sending.ts";
import { settings } from "./settings.ts";
import { stickers } from "./stickers.ts";
import { stories } from "./stories.ts";
import { threads } from "./threads.ts";
import { topics } from "./topics.ts";
import { updates } from "./updates.ts";

const tables: readonly Methods[] = [
  administration,
  bots,
  calls,
  chatLists,
  checklists,
  contacts,
  devices,
  editing,
  files,
  groups,
  history,
  languages,
  links,
  messageDetails,
  ownProfile,
  invitations,
  members,
  people,
  polls,
  portraits,
  privacy,
  reading,
  scheduled,
  secretChats,
  senders,
  sending,
  settings,
  stickers,
  stories,
  threads,
  topics,
  updates,
];

// One would silently take the place of the other.
const names = tables.flatMap(Object.keys);
const twice = names.filter((name, index) => names.indexOf(name) !== index);
if (twice.length > 0) throw new Error(`Two tables answer ${twice.join(" and ")}`);

export const allMethods: Methods = Object.assign({}, ...tables);
